/*
 * Converts players' texts to a form for display and back, checks and splits short texts, and
 * writes digests and maps as text. SanitiseUserStringForDisplay and UnsanitiseString use the same
 * table, DISPLAY_CODES, in opposite directions, so a change to it affects both. Masking happens
 * before the codes are inserted, and only if FilterProfanity has been set.
 */
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/StringBuilder.h"
#include "Platform/Text/DisplayCodes.h"
#include <openssl/evp.h>

namespace qd {

// ---- Texts of players ----

Slot<std::string(std::string_view, char)> StringUtil::FilterProfanity;

std::string StringUtil::SanitiseUserStringForDisplay(std::string_view text, Profanity profanity) {
    std::string shown, filtered;
    // `filtered` owns the masked text that `text` then refers to, so it must live until the loop
    // ends.
    if (profanity == Profanity::MASKED && FilterProfanity) text = filtered = FilterProfanity(text, '*');
    for (const char letter : text) {
        const auto* code = std::ranges::find(DISPLAY_CODES, letter, &std::pair<char, std::string_view>::first);
        if (code == std::end(DISPLAY_CODES)) shown += letter;
        else shown += code->second;
    }
    return shown;
}

std::string StringUtil::UnsanitiseString(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        // The first matching entry wins, so the order of the table would matter if one code began
        // with another.
        const auto* code = std::ranges::find_if(
            DISPLAY_CODES, [&](const auto& entry) { return text.starts_with(entry.second); });
        const bool isCode = code != std::end(DISPLAY_CODES);
        plain += isCode ? code->first : text[0];
        // Moves past the whole code. The letter it stood for isn't scanned again, so it can't
        // become part of another code.
        text.remove_prefix(isCode ? code->second.size() : 1);
    }
    return plain;
}

Regex StringUtil::CreateEmailValidationRegex() {
    // these ranges contain the letters of most scripts
    const std::string letters =
        R"(a-zA-Z\x{80}-\x{2AF}\x{300}-\x{7FF}\x{900}-\x{18AF}\x{1900}-\x{1A1F}\x{1B00}-\x{1B7F}\x{1D00}-\x{1FFF})"
        R"(\x{20D0}-\x{214F}\x{2C00}-\x{2DDF}\x{2F00}-\x{2FDF}\x{2FF0}-\x{2FFF}\x{3040}-\x{319F}\x{31C0}-\x{A4CF}\x{A700}-\x{A71F})"
        R"(\x{A800}-\x{A82F}\x{A840}-\x{A87F}\x{AC00}-\x{D7AF}\x{F900}-\x{FAFF})";
    // The lookaheads reject a dot at the start of either part and two dots in a row before or
    // after the "@". The address must end in a dot and 2 to 63 letters; digits aren't allowed
    // there, since `letters` has none.
    return Regex(R"(\A(?!\.)(?!.*\.\.)[0-9.!#$%&'*+,\-/=?^_{|}~`)" + letters + R"(]+@(?!\.)[0-9.\-)" + letters
        + "]+(?:\\.[" + letters + R"(]{2,63})+\z)");
}

// ---- Lists and parts of texts ----

std::vector<int> StringUtil::StringToIntArray(std::string_view text) {
    std::vector<int> values;
    for (const std::string_view piece : Split(text, ',')) values.push_back(NumberOf<int>(piece));
    return values;
}

std::string StringUtil::IntArrayToString(std::span<const int> values) {
    std::string text;
    // The separator follows the last value too. An empty list gives an empty text.
    for (const int value : values) {
        AppendText(text, value);
        text += ", ";
    }
    return text;
}

std::string_view StringUtil::ExtractStringBetweenChars(std::string_view input, char start, char end) {
    // Both searches find the first occurrence, so "a(b(c)d)e" gives "b(c". The result refers to
    // the input, which must outlive it.
    const size_t first = input.find(start), last = input.find(end);
    if (first == input.npos || last == input.npos) return input;
    if (last <= first)
        throw Error(std::string("'") + end + "' should come after '" + start + "' in \"" + std::string(input) + "\"");
    return input.substr(first + 1, last - first - 1);
}

// Cuts at the last dot only: "a.tar.gz" gives "a.tar". Without a dot, rfind returns npos and the
// whole text is kept.
std::string_view MiscUtils::StripExtension(std::string_view url) { return url.substr(0, url.rfind('.')); }

// ---- MD5 digests and printed maps ----

std::array<uint8_t, 16> StringUtil::ToMd5(std::string_view bytes) {
    std::array<uint8_t, 16> digest{};
    // An MD5 digest always has 16 bytes, which fills the array exactly, so the length isn't
    // requested.
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr))
        throw Error("MD5 isn't available");
    return digest;
}

std::string StringUtil::ToMd5String(std::string_view bytes) {
    const auto digest = ToMd5(bytes);
    std::string digits, text;
    AppendByteArrayAsHex(digits, {reinterpret_cast<const char*>(digest.data()), digest.size()});
    // AppendByteArrayAsHex writes lower case, hence the second text.
    AppendUpper(text, digits);
    return text;
}

void StringUtil::DictionaryToText(std::string& builder, const ValueMap* values, int offset) {
    if (!values) return;
    for (const auto& [key, value] : values->Items) {
        // `offset` must not be negative, since it is cast to an unsigned count of spaces.
        builder.append(static_cast<size_t>(offset), ' ') += key;
        if (const auto* inner = value.Object<ValueMap>()) {
            builder += ":\n";
            // Each level adds two spaces. A map that contained itself would never end.
            DictionaryToText(builder, inner, offset + 2);
        } else {
            AppendText(builder += ": ", value);
            builder += '\n';
        }
    }
}

}  // namespace qd
