// Frames, icons and stand-ins of the theme as pixels.
#pragma once
#include "Platform/Images/Image.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

struct PaintedFrame {
    Image Pixels;
    int Corner, Outset;  // of each side, in pixels; the corner includes the outset
};
PaintedFrame PaintFrame(const FrameStyle& style, float pixelsPerUnit);
Image PaintIcon(const IconStyle& style, int side);
Image PaintStandIn(std::string_view name, int side);  // its colour and letters follow from the name

}  // namespace qd
