#include "Lib/Core/Encryption/XorEncryption.h"
#include "Lib/Core/Config.h"
#include "Platform/Base/Text.h"

namespace qd {

std::string XorEncryption::Process(std::string_view input) {
    const std::string& key = Config::Inst().ENCRYPTION_KEY;
    if (key.empty()) return std::string(input);
    // The files are scrambled as UTF-16, not as UTF-8: each character of the key changes one UTF-16 unit of the text.
    std::string text;
    size_t unit = 0;
    auto next = [&] { return static_cast<char32_t>(key[unit++ % key.size()] & 0x7F); };
    while (!input.empty()) {
        const char32_t character = NextCharacter(input), base = character > 0xFFFF ? 0x10000 : 0;
        const char32_t upper = base ? next() << 10 : 0;
        AppendCharacter(text, base + ((character - base) ^ upper ^ next()));
    }
    return text;
}

}  // namespace qd
