// Describes an atlas: a texture that contains many pictures. Each atlas has a file with this information.
#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Shapes.h"

namespace qd {

// Where a picture is in the atlas. An animated picture has one of these records for each frame.
struct SpriteInfoParams {
    DESCRIBED_RECORD(SpriteInfoParams)
    // The left and the right edge, from 0 to 1 of the texture's width. Swapped if the picture is mirrored.
    FIELD(float, Umin) = 0;
    FIELD(float, Umax) = 0;
    FIELD(float, Vmin) = 0;  // the upper and the lower edge, from 0 at the top of the texture to 1
    FIELD(float, Vmax) = 0;
    // The hot spot: the point of the picture that lies on the sprite's position. In pixels from the upper left corner.
    FIELD(float, HotspotX) = 0;
    FIELD(float, HotspotY) = 0;
    DESCRIBED_END
    float X = 0, Y = 0;           // the hot spot, which is mirrored with the picture
    float Width = 0, Height = 0;  // in pixels

    // The part of the texture, in the form that `SpriteWriter` needs: y counts from the bottom, and the height is
    // negative.
    Rect Uv() const { return {Umin, 1 - Vmin, Umax - Umin, Vmin - Vmax}; }
};

struct FrameParams {
    DESCRIBED_RECORD(FrameParams)
    FIELD(std::string, Key);  // the name of the picture
    FIELD(std::vector<SpriteInfoParams>, FrameInfo);
    DESCRIBED_END
};

class AtlasFrameParams : public ZelDataAsset {
    DESCRIBED(AtlasFrameParams, ZelDataAsset)
public:
    FIELD(Vector2, Size);  // in pixels
    FIELD(std::string, Url);
    FIELD(std::string, AlphaUrl);  // a second texture that contains the opacity; usually empty
    // Each picture is as wide as the texture, so it can be repeated to draw long lines.
    FIELD(bool, RepeatsSideways) = false;
    FIELD(std::vector<FrameParams>, Frames);
    DESCRIBED_END
};

}  // namespace qd
