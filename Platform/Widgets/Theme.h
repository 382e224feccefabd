// How the interface looks: colours, text styles, frames and icons. Template files refer to them by their names. They
// are read from the files "Theme.json" and "Icons.json".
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

// A frame for buttons, windows and the like, which can have any size without distorted corners. All numbers are units
// of the interface.
struct FrameStyle {
    DESCRIBED_RECORD(FrameStyle)
    // The name of an earlier frame in the file. Its values are used for all fields that this frame doesn't set.
    FIELD(std::string, Like);
    // The size of all corners, or of the top left, top right, bottom right and bottom left one.
    FIELD(std::vector<float>, Corners) = { 0 };
    FIELD(bool, IsRound) = false;  // whether corners are round; otherwise they are cut off
    FIELD(float, Border) = 0;
    FIELD(std::vector<ThemeColor>, Fill);  // one colour, or several from top to bottom
    FIELD(std::vector<ThemeColor>, Edge);  // colours of the border, from top to bottom
    // In a frame of this height, the colours change evenly from top to bottom. In higher or lower frames, they change
    // less evenly, since the corners aren't stretched. 0: the smallest possible height.
    FIELD(float, Height) = 0;
    FIELD(float, Shine) = 0;  // brightness of the light line at its top, from 0 to 1
    FIELD(float, Glow) = 0;   // width of the glow around the frame
    FIELD(ThemeColor, GlowColor);
    FIELD(std::string, Text);  // for buttons: the style of their text
    DESCRIBED_END
    int SmallestSide() const;  // with this size, the corners just fit
};

// An icon that consists of lines and shapes. Coordinates go from 0 to 24, beginning at the top left.
struct IconStyle {
    DESCRIBED_RECORD(IconStyle)
    // the name of another icon, whose values are used for all fields that this one doesn't set
    FIELD(std::string, Like);
    FIELD(std::vector<std::vector<float>>, Lines);    // each is [x, y, x, y, …]
    FIELD(std::vector<std::vector<float>>, Shapes);   // filled; each is [x, y, x, y, …]
    FIELD(std::vector<std::vector<float>>, Circles);  // each is [x, y, radius]
    FIELD(std::vector<std::vector<float>>, Dots);     // filled; each is [x, y, radius]
    FIELD(float, Width) = 2;
    FIELD(ThemeColor, Color) = qd::Color::WHITE;
    DESCRIBED_END
};

class Theme {
public:
    static const Theme& Current();
    static void Forget();  // `Current` then reads the theme again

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
