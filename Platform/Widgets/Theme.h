// The look of the interface: colours, texts, frames and icons from the files "Theme.json" and "Icons.json", by the
// names that content uses.
#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Widgets/TextKinds.h"
#include "Platform/Widgets/ThemeColor.h"
#include <map>
#include <string>
#include <vector>

namespace qd {

struct TextStyle {
    DESCRIBED_RECORD(TextStyle)
    FIELD(int, Size) = 18;
    FIELD(bool, IsBold) = false;
    FIELD(ThemeColor, Color) = qd::Color::WHITE;
    FIELD(TextEffect, Effect) = TextEffect::NONE;
    DESCRIBED_END
};

// A rectangle that is drawn at any size without stretching its corners. All numbers are units of the interface.
struct FrameStyle {
    DESCRIBED_RECORD(FrameStyle)
    // The name of a frame that comes earlier in the file. Its values are used for all that this frame doesn't set.
    FIELD(std::string, Like);
    // One size for all corners, or left top, right top, right bottom, left bottom.
    FIELD(std::vector<float>, Corners) = { 0 };
    FIELD(bool, IsRound) = false;  // true: round corners; false: corners that are cut off
    FIELD(float, Border) = 0;
    FIELD(std::vector<ThemeColor>, Fill);  // one colour, or several from top to bottom
    FIELD(std::vector<ThemeColor>, Edge);  // colours of the border, also from top to bottom
    // The height for which the colours from top to bottom are made; 0: the smallest possible height.
    FIELD(float, Height) = 0;
    FIELD(float, Shine) = 0;  // the brightness of the light line at its top, from 0 to 1
    FIELD(float, Glow) = 0;   // the width of the glow around the frame
    FIELD(ThemeColor, GlowColor);
    FIELD(std::string, Text);  // for buttons: the style of the text on it
    DESCRIBED_END
    int SmallestSide() const;  // the smallest size that has room for both corners
};

// An icon, drawn with lines on a square of 24 by 24, from the left top.
struct IconStyle {
    DESCRIBED_RECORD(IconStyle)
    FIELD(std::string, Like);  // the name of another icon, whose values are used for all that this one doesn't set
    FIELD(std::vector<std::vector<float>>, Lines);    // [x, y, x, y, …]
    FIELD(std::vector<std::vector<float>>, Shapes);   // the same form, for filled shapes
    FIELD(std::vector<std::vector<float>>, Circles);  // [x, y, radius]
    FIELD(std::vector<std::vector<float>>, Dots);     // the same form, for filled circles
    FIELD(float, Width) = 2;
    FIELD(ThemeColor, Color) = qd::Color::WHITE;
    DESCRIBED_END
};

class Theme {
public:
    static const Theme& Current();  // the theme is read at the first call
    static void Forget();           // the next `Current` reads the theme again

    const Color* FindColor(std::string_view name) const { return Find(mColors, name); }
    const TextStyle* FindStyle(std::string_view name) const { return Find(mStyles, name); }
    const FrameStyle* FindFrame(std::string_view name) const { return Find(mFrames, name); }
    const IconStyle* FindIcon(std::string_view name) const { return Find(mIcons, name); }

private:
    template <class T> using Table = std::map<std::string, T, std::less<>>;
    template <class T> static const T* Find(const Table<T>& table, std::string_view name) {
        const auto found = table.find(name);
        return found == table.end() ? nullptr : &found->second;
    }
    void ReadFile(const char* path, void (Theme::*read)(const Json& json, Reading& reading));
    void ReadLook(const Json& json, Reading& reading);
    void ReadIcons(const Json& json, Reading& reading) { ReadTable(mIcons, json, reading); }
    template <class T> static void ReadTable(Table<T>& table, const Json& json, Reading& reading);

    Table<ThemeColor> mColors;
    Table<TextStyle> mStyles;
    Table<FrameStyle> mFrames;
    Table<IconStyle> mIcons;
};

}  // namespace qd
