// Functions for texts that players have written, for lists written as text, and for MD5 digests.
#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Base/Value.h"
#include "Platform/Text/Regex.h"

namespace qd {

namespace StringUtil {
// Replaces the letters of bad words by `mask`. Set by the class that has the lists of bad words. Main thread.
extern Slot<std::string(std::string_view message, char mask)> FilterProfanity;
enum class Profanity { MASKED, KEPT };
std::string SanitiseUserStringForDisplay(std::string_view text, Profanity profanity = Profanity::MASKED);
std::string UnsanitiseString(std::string_view text);

Regex CreateEmailValidationRegex();

std::vector<int> StringToIntArray(std::string_view text);   // reads "1, 2,3"; throws if a part isn't a number
std::string IntArrayToString(std::span<const int> values);  // writes "1, 2, 3, "
// Returns the "b" of "a(b)c", or the whole input if `start` or `end` is missing. Throws if `end` comes before `start`.
std::string_view ExtractStringBetweenChars(std::string_view input, char start, char end);

std::array<uint8_t, 16> ToMd5(std::string_view bytes);
std::string ToMd5String(std::string_view bytes);  // hexadecimal digits in upper case

// Writes a line for each entry. Entries of a map within the map are indented.
void DictionaryToText(std::string& builder, const ValueMap* values, int offset = 0);
}  // namespace StringUtil

namespace MiscUtils {
std::string_view StripExtension(std::string_view url);
}

}  // namespace qd
