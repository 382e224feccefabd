#include "Platform/Base/Base64.h"
#include <array>
#include <cstdint>

namespace qd {

static constexpr std::string_view DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
static constexpr int8_t NO_DIGIT = -1;
static constexpr std::array<int8_t, 256> VALUES = [] {
    std::array<int8_t, 256> values{};
    values.fill(NO_DIGIT);
    for (size_t i = 0; i < DIGITS.size(); ++i) values[static_cast<unsigned char>(DIGITS[i])] = static_cast<int8_t>(i);
    return values;
}();

std::string ToBase64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        uint32_t group = 0;
        for (size_t j = 0; j < 3; ++j)
            group = group << 8 | (i + j < bytes.size() ? static_cast<unsigned char>(bytes[i + j]) : 0u);
        for (size_t j = 0; j < 4; ++j) text += i + j > bytes.size() ? '=' : DIGITS[group >> (18 - 6 * j) & 63];
    }
    return text;
}

bool FromBase64(std::string_view text, std::string& bytes) {
    if (text.size() % 4 != 0) return false;
    size_t padding = text.ends_with('=') ? 1 : 0;
    if (text.ends_with("==")) padding = 2;
    std::string read;
    read.reserve(text.size() / 4 * 3);
    uint32_t group = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const int8_t value = i < text.size() - padding ? VALUES[static_cast<unsigned char>(text[i])] : int8_t(0);
        if (value == NO_DIGIT) return false;
        group = group << 6 | static_cast<uint32_t>(value);
        if (i % 4 == 3)
            for (int shift = 16; shift >= 0; shift -= 8) read += static_cast<char>(group >> shift & 255);
    }
    bytes.assign(read, 0, read.size() - padding);
    return true;
}

}  // namespace qd
