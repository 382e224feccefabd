// What an atlas holds: one file of content for each texture with many pictures. It never changes once it is read.
#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Shapes.h"

namespace qd {

// One frame of a picture.
struct SpriteInfoParams {
    DESCRIBED_RECORD(SpriteInfoParams)
    // from the texture's left, as parts of its width; swapped when mirrored
    FIELD(float, Umin) = 0;
    FIELD(float, Umax) = 0;
    FIELD(float, Vmin) = 0;  // from its top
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
    FIELD(std::vector<SpriteInfoParams>, FrameInfo);  // more than one for an animation
    DESCRIBED_END
};

class AtlasFrameParams : public ZelDataAsset {
    DESCRIBED(AtlasFrameParams, ZelDataAsset)
public:
    FIELD(Vector2, Size);                  // of the texture, in pixels
    FIELD(std::string, Url);               // the texture
    FIELD(std::string, AlphaUrl);          // another texture with the opacity; mostly none
    FIELD(bool, RepeatsSideways) = false;  // its pictures span its width and repeat, for strokes of any length
    FIELD(std::vector<FrameParams>, Frames);
    DESCRIBED_END
};

}  // namespace qd
