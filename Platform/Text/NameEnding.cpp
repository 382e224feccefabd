#include "Platform/Text/NameEnding.h"
#include "Platform/Base/Text.h"

namespace qd {

size_t EndOfName(std::string_view text) {
    constexpr size_t LONGEST_NAME = 32, LONGEST_NUMBER = 3, LONGEST_CODE = 6;
    constexpr std::string_view NAME_ENDS = "\u2069";  // the character that `BidiIsolated` adds to the end of a name
    size_t last = text.size();
    while (text.substr(0, last).ends_with(NAME_ENDS)) last -= NAME_ENDS.size();
    const size_t number = text.substr(0, last).find_last_not_of("0123456789IVX") + 1;
    if (number > 0 && number < last && last - number <= LONGEST_NUMBER) return number;
    constexpr std::string_view SENTENCE_ENDS = ".!?";
    if (last == 0 || Utf16Length(text.substr(0, last)) > LONGEST_NAME
        || SENTENCE_ENDS.find(text[last - 1]) != text.npos)
        return text.size();
    for (int letters = 0; letters < 2 && last > 0; ++letters) {
        // A code such as "&#91;" stands for one character.
        const size_t code = text[last - 1] == ';' ? text.rfind("&#", last) : text.npos;
        if (code != text.npos && last - code <= LONGEST_CODE) last = code;
        else
            while (--last > 0 && (text[last] & 0xC0) == 0x80) {}
    }
    return last > 0 ? last : text.size();
}

}  // namespace qd
