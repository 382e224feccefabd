// Draws frames, icons and replacement pictures of the theme into pixels.
#pragma once
#include "Platform/Images/Image.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

struct PaintedFrame {
    Image Pixels;
    int Corner, Outset;  // sizes on each side, in pixels; the corner includes the outset
};
PaintedFrame PaintFrame(const FrameStyle& style, float pixelsPerUnit);
Image PaintIcon(const IconStyle& style, int side);
Image PaintStandIn(std::string_view name, int side);  // its colour and letters depend on the name

}  // namespace qd
