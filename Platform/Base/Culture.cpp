#include "Platform/Base/Culture.h"
#include "Platform/Base/Text.h"
#include <algorithm>
#include <clocale>
#include <cwctype>

namespace qd {

static constexpr std::string_view FIXED_SPACE = "\u00A0";  // a non-breaking space, so that a number stays on one line
static constexpr Culture CULTURES[] = {
    {"en-US", ",", "."},
    {"fr-FR", FIXED_SPACE, ","},
    {"de-DE", ".", ","},
    {"ja-JP", ",", "."},
    {"it-IT", ".", ","},
    {"es-ES", ".", ","},
    {"pt-BR", ".", ","},
    {"ko-KR", ",", ".", "", "%"},
    {"ru-RU", FIXED_SPACE, ","},
    {"zh-CN", ",", "."},
    {"zh-TW", ",", "."},
    {"tr-TR", ".", ",", "%", "", Culture::Letters::TURKIC},
};

const Culture& FindCulture(std::string_view name) {
    for (const Culture& culture : CULTURES)
        if (std::ranges::equal(culture.Name, name,
                [](char ours, char given) { return ours == given || (ours == '-' && given == '_'); }))
            return culture;
    return INVARIANT_CULTURE;
}

static locale_t UnicodeLocale() {
    static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

// Appends `more` in upper case if `FIRST` is 'a', or in lower case if it is 'A'. `change` converts the letters that
// aren't ASCII. If `turkicTo` isn't 0, the letter `turkicFrom` becomes `turkicTo`, as in Turkish.
template <char FIRST> static void AppendCased(
    std::string& text, std::string_view more, auto change, char turkicFrom, char32_t turkicTo) {
    text.reserve(text.size() + more.size());
    while (!more.empty()) {
        const char letter = more.front();
        if (letter == turkicFrom && turkicTo) {
            AppendCharacter(text, turkicTo);
            more.remove_prefix(1);
        } else if (static_cast<signed char>(letter) >= 0) {
            text += letter >= FIRST && letter < FIRST + 26 ? static_cast<char>(letter ^ 0x20) : letter;
            more.remove_prefix(1);
        } else {
            const char32_t character = NextCharacter(more);
            AppendCharacter(text,
                UnicodeLocale() ? static_cast<char32_t>(change(static_cast<wint_t>(character), UnicodeLocale()))
                                : character);
        }
    }
}

void AppendUpper(std::string& text, std::string_view more, const Culture& culture) {
    AppendCased<'a'>(text, more, towupper_l, 'i', culture.Casing == Culture::Letters::TURKIC ? U'İ' : 0);
}

void AppendLower(std::string& text, std::string_view more, const Culture& culture) {
    AppendCased<'A'>(text, more, towlower_l, 'I', culture.Casing == Culture::Letters::TURKIC ? U'ı' : 0);
}

}  // namespace qd
