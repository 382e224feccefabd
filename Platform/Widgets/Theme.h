// How the interface looks: colours, texts, frames and icons by the names that content uses, from the files "Theme.json"
// and "Icons.json".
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
    // Names a frame above this one in the file, which gives what this one leaves out.
    FIELD(std::string, Like);
    // One size for all corners, or left top, right top, right bottom, left bottom.
    FIELD(std::vector<float>, Corners) = { 0 };
    FIELD(bool, IsRound) = false;  // true: round corners; false: corners that are cut off
    FIELD(float, Border) = 0;
    FIELD(std::vector<ThemeColor>, Fill);  // one colour, or several from top to bottom
    FIELD(std::vector<ThemeColor>, Edge);  // colours of the border, likewise
    // The height at which the colours run evenly from top to bottom; 0 is that of the smallest one.
    FIELD(float, Height) = 0;
    FIELD(float, Shine) = 0;  // how bright the line of light on its top is, from 0 to 1
    FIELD(float, Glow) = 0;   // how far the frame glows beyond its edge
    FIELD(ThemeColor, GlowColor);
    FIELD(std::string, Text);  // the style of what is written on it, for buttons
    DESCRIBED_END
    int SmallestSide() const;  // the least size that has room for both corners
};

// An icon, drawn with lines on a square of 24 by 24, from the left top.
struct IconStyle {
    DESCRIBED_RECORD(IconStyle)
    FIELD(std::string, Like);                         // another icon, which gives what this one leaves out
    FIELD(std::vector<std::vector<float>>, Lines);    // [x, y, x, y, …]
    FIELD(std::vector<std::vector<float>>, Shapes);   // the same, filled
    FIELD(std::vector<std::vector<float>>, Circles);  // [x, y, radius]
    FIELD(std::vector<std::vector<float>>, Dots);     // the same, filled
    FIELD(float, Width) = 2;
    FIELD(ThemeColor, Color) = qd::Color::WHITE;
    DESCRIBED_END
};

class Theme {
public:
    static const Theme& Current();  // read when it is first needed
    static void Forget();           // the next `Current` reads anew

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
