// Parameters of pictures, from template files. They don't change after loading.
#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Math/Color.h"
#include "Platform/Math/Shapes.h"
#include <string>
#include <vector>

namespace qd {

// A picture in an atlas.
struct AtlasParams {
    DESCRIBED_RECORD(AtlasParams)
    FIELD(std::string, Name);
    FIELD(std::string, Url);  // the name of the picture
    DESCRIBED_END
};

struct BitmapParams {
    DESCRIBED_RECORD(BitmapParams)
    FIELD(Vector2, HotSpot);
    FIELD(Rect, Area);
    FIELD(std::string, Viewport) = "topoverlay";
    // the sprite is drawn nearer to the player by this depth, which is at most 1; -1: not set
    FIELD(float, Depth) = -1;
    DESCRIBED_END
};

// Moves a sprite that belongs to an entity of a certain type. The type may end in "_*", which stands for all types that
// begin this way.
struct ModuleDisplayOffset {
    DESCRIBED_RECORD(ModuleDisplayOffset)
    FIELD(std::string, moduleType);
    FIELD(Vector2, offset);
    DESCRIBED_END
};
struct FrameBitmapParams {
    DESCRIBED_RECORD(FrameBitmapParams)
    FIELD(float, FrameSpeed) = 15;  // seconds per frame; for a smooth animation, set about 0.07
    FIELD(int, Loops) = -1;         // -1: endless
    FIELD(bool, DisableTimelineCaching) = false;
    FIELD(std::vector<ModuleDisplayOffset>, moduleDisplayOffsets);
    DESCRIBED_END
    // The first offset that fits the type. Upper and lower case don't matter. This is slow, so call it only once per
    // sprite.
    Vector2 GetModuleDisplayOffset(std::string_view parentEntityType) const;
};

// A sprite, which may be animated.
struct DisplayParams : AtlasParams {
    DESCRIBED_PART(DisplayParams, AtlasParams)
    enum class DisplayType { Bitmap, FrameBitmap };
    FIELD(DisplayType, Type) = DisplayType::Bitmap;
    FIELD(qd::BitmapParams, BitmapParams);
    FIELD(qd::FrameBitmapParams, FrameBitmapParams);
    DESCRIBED_END
};

// One of several sprites that are shown together.
struct ContainerElementParams {
    DESCRIBED_RECORD(ContainerElementParams)
    // The sprite's name. If `ContainerParams` sets `CacheAnimationTimeline`, the next sprite with this name continues
    // the animation.
    FIELD(std::string, Url);
    FIELD(Rect, Indent);  // its position relative to the other sprites
    FIELD(float, FrameSpeed) = 0;
    FIELD(int, StartingFrame) = -1;
    FIELD(std::string, Value);
    FIELD(bool, IsMirrored) = false;
    FIELD(bool, Ignore) = false;
    FIELD(bool, DisableOnLowEndDevice) = false;  // not shown on devices with little memory
    FIELD(qd::DisplayParams, DisplayParams);
    DESCRIBED_END
};
struct ContainerParams {
    DESCRIBED_RECORD(ContainerParams)
    FIELD(std::vector<ContainerElementParams>, Elements);
    FIELD(Vector2, HotSpot);
    FIELD(Rect, Area);
    FIELD(std::string, Viewport);  // if empty, the code that shows the sprite chooses the viewport
    FIELD(bool, CacheAnimationTimeline) = false;
    DESCRIBED_END
};

struct TextParamsData {
    DESCRIBED_RECORD(TextParamsData)
    enum class Align { Left, Right, Center };
    FIELD(std::string, Text);  // may contain placeholders for values of the data tree
    FIELD(int, FontSize) = 15;
    FIELD(Align, Alignment) = Align::Left;
    FIELD(std::string, Viewport);
    FIELD(Vector2, AreaOffset);
    FIELD(Vector2, AreaSize);
    FIELD(Color32, Color) = { 255, 255, 255 };
    DESCRIBED_END
};

}  // namespace qd
