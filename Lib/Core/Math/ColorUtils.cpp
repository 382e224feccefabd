/*
 * Turns hexadecimal text into a number and the number into a colour, whose bytes are red, green
 * and blue from high to low. The two ways to read text differ in strictness: `ToColor32` throws,
 * while the functions of `ColorUtils` log a warning and fall back to a fixed colour.
 */
#include "Lib/Core/Math/ColorUtils.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/NumberText.h"

namespace qd {

static constexpr Logger colorLog("ColorUtils");

static bool HasHexPrefix(std::string_view text) { return text.starts_with("0x") || text.starts_with("0X"); }

// Succeeds only if the digits fill the whole text. Empty text, trailing characters and numbers
// above 32 bits fail.
static bool ReadHex(std::string_view digits, uint32_t& value) {
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    return error == std::errc() && end == digits.data() + digits.size();
}

// Bits above the lowest 24 are cut off, so 0x12FF8000 gives (255, 128, 0). Short texts aren't
// expanded: "F80" is 0x000F80, which is (0, 15, 128).
static Color32 FromNumber(uint32_t color) {
    return {static_cast<uint8_t>(color >> 16), static_cast<uint8_t>(color >> 8), static_cast<uint8_t>(color)};
}

Color32 Color32Utils::ToColor32(std::string_view hexColorString) {
    std::string_view digits = WithoutPlus(hexColorString);
    if (HasHexPrefix(digits)) digits.remove_prefix(2);
    uint32_t color;
    if (!ReadHex(digits, color))
        throw Error("Expected a colour such as 0xFF8000, got \"" + std::string(hexColorString) + "\"");
    return FromNumber(color);
}

Color ColorUtils::ColourUintToColor(uint32_t color) { return FromNumber(color); }

Vector3 ColorUtils::ColourUintToVec3Color(uint32_t color) {
    return Vector3(static_cast<Vector4>(ColourUintToColor(color)));
}

static bool ReadColour(std::string_view hex, uint32_t& color) {
    // Empty text fails without a warning. The check also has to precede the access to `hex[0]`.
    if (hex.empty()) return false;
    if (hex[0] == '#') hex.remove_prefix(1);
    if (HasHexPrefix(hex)) hex.remove_prefix(2);
    if (ReadHex(Trimmed(hex), color)) return true;
    colorLog.Warn("Failed to parse hex string: ", hex);
    return false;
}

Vector3 ColorUtils::HexToVec3(std::string_view hex) {
    uint32_t color;
    return ReadColour(hex, color) ? ColourUintToVec3Color(color) : Vector3();
}

bool ColorUtils::TryHexToColor(std::string_view hex, Color& colour) {
    uint32_t color;
    const bool isColour = ReadColour(hex, color);
    colour = isColour ? ColourUintToColor(color) : Color::WHITE;
    return isColour;
}

}  // namespace qd
