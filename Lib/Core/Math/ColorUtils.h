#pragma once
#include "Platform/Math/Color.h"

namespace qd {

namespace Color32Utils {
inline constexpr Color32 White{255, 255, 255}, Black{0, 0, 0}, BlackTransparent{0, 0, 0, 0}, Red{255, 0, 0},
    Green{0, 255, 0}, Blue{0, 0, 255}, DarkRed{139, 0, 0}, Grey{128, 128, 128}, DarkGrey{64, 64, 64},
    Yellow{255, 255, 0}, Orange{255, 165, 0}, Pink{255, 192, 203}, Magenta{255, 0, 255}, DeepSkyBlue{0, 191, 255},
    Cyan{0, 255, 255}, DeepPink{255, 20, 147}, SpringGreen{0, 255, 127};

// Accepts "0xFF8000" and "FF8000". Throws for anything else, also for "#FF8000".
Color32 ToColor32(std::string_view hexColorString);
inline Color ToColor(const Color32& color) { return color; }
}  // namespace Color32Utils

// Converts colours from data files and servers, which are written as "#FF8000", "0xFF8000", "FF8000" or as a number.
// The results are opaque.
namespace ColorUtils {
Color ColourUintToColor(uint32_t color);
Vector3 ColourUintToVec3Color(uint32_t color);
Vector3 HexToVec3(std::string_view hex);                  // black, with an error in the log, if the text isn't a colour
bool TryHexToColor(std::string_view hex, Color& colour);  // returns false and sets white if the text isn't a colour
}  // namespace ColorUtils

}  // namespace qd
