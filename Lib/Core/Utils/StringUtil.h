// Text of players made safe to show, lists as text, digests and patterns.
#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Base/Value.h"
#include "Platform/Text/Regex.h"

namespace qd {

namespace StringUtil {
// Masks bad words with the given character. The class that has the lists of words supplies it. Main thread.
extern Slot<std::string(std::string_view message, char mask)> FilterProfanity;
enum class Profanity { MASKED, KEPT };
std::string SanitiseUserStringForDisplay(std::string_view text, Profanity profanity = Profanity::MASKED);
std::string UnsanitiseString(std::string_view text);

Regex CreateEmailValidationRegex();

std::vector<int> StringToIntArray(std::string_view text);   // "1, 2,3"; throws when a piece isn't a number
std::string IntArrayToString(std::span<const int> values);  // "1, 2, 3, "
// The "b" of "a(b)c". Returns the whole input when `start` or `end` is missing. Throws when `end` comes before `start`.
std::string_view ExtractStringBetweenChars(std::string_view input, char start, char end);

std::array<uint8_t, 16> ToMd5(std::string_view bytes);
std::string ToMd5String(std::string_view bytes);  // in capital letters

// Writes a line for each value; the values of a map inside the map are indented. Null writes nothing.
void DictionaryToText(std::string& builder, const ValueMap* values, int offset = 0);
}  // namespace StringUtil

namespace MiscUtils {
std::string_view StripExtension(std::string_view url);  // removes the last "." and what follows
}

}  // namespace qd
