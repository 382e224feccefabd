// The contents of an atlas, which is a texture with many pictures. Each atlas has a file of content for this. It never
// changes after loading.
#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Shapes.h"

namespace qd {

// One frame of a picture.
struct SpriteInfoParams {
    DESCRIBED_RECORD(SpriteInfoParams)
    // the left and right edge, as parts of the texture's width; swapped when mirrored
    FIELD(float, Umin) = 0;
    FIELD(float, Umax) = 0;
    FIELD(float, Vmin) = 0;  // the upper and lower edge, counted from the top of the texture
    FIELD(float, Vmax) = 0;
    FIELD(float, HotspotX) = 0;  // pixels from the frame's left and top
    FIELD(float, HotspotY) = 0;
    DESCRIBED_END
    float X = 0, Y = 0;           // the hot spot, mirrored with the frame
    float Width = 0, Height = 0;  // pixels

    // The frame's part of the texture as `SpriteWriter` takes it, with the top at the smaller y.
    Rect Uv() const { return {Umin, 1 - Vmin, Umax - Umin, Vmin - Vmax}; }
};

struct FrameParams {
    DESCRIBED_RECORD(FrameParams)
    FIELD(std::string, Key);                          // the picture's name
    FIELD(std::vector<SpriteInfoParams>, FrameInfo);  // more than one frame for an animation
    DESCRIBED_END
};

class AtlasFrameParams : public ZelDataAsset {
    DESCRIBED(AtlasFrameParams, ZelDataAsset)
public:
    FIELD(Vector2, Size);          // the size of the texture in pixels
    FIELD(std::string, Url);       // the texture
    FIELD(std::string, AlphaUrl);  // another texture with the opacity; mostly none
    // the pictures are as wide as the texture and can be repeated, for strokes of any length
    FIELD(bool, RepeatsSideways) = false;
    FIELD(std::vector<FrameParams>, Frames);
    DESCRIBED_END
};

}  // namespace qd
