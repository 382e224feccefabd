// Draws the theme's frames and icons, and tiles that replace missing pictures.
#pragma once
#include "Platform/Images/Image.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

struct PaintedFrame {
    Image Pixels;
    // In pixels. `Corner` is the size of a corner with its glow, which isn't stretched with the frame. `Outset` is the
    // width of the glow around the frame.
    int Corner, Outset;
};
PaintedFrame PaintFrame(const FrameStyle& style, float pixelsPerUnit);
Image PaintIcon(const IconStyle& style, int side);
// a tile whose colour and letters depend on the name of the missing picture
Image PaintStandIn(std::string_view name, int side);

}  // namespace qd
