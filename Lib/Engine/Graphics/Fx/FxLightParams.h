#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Math/Color.h"
#include <vector>

namespace qd {

enum class FxLightType { UNKNOWN = -1, DIRECTIONAL, POINT, LINE, SPHERE };
enum class FxLightFalloffType {
    NONE,
    LINEAR,
    QUADRATIC,
    INVERSE_SQUARED_WINDOWED,
    INVERSE_SQUARED_ENGINE,
    INVERSE_SQUARED_ENGINE_NO_RANGE
};

// A step in the animation of a light. Steps named "initializer" run once at the beginning, the others in each frame, in
// the order in which they are listed.
enum class FxLightComponent {
    basic_initializer,            // sets the radius, intensity, range and color
    radius_expand,                // increases the radius by `speed` per second, beginning at `start_time`
    intensity_cache,              // sets the intensity back to its first value, before later steps change it
    intensity_fadeout_end,        // the light becomes dark from `start_time` to `end_time`, and then ends
    intensity_line,               // keeps a line equally bright, however long it is
    intensity_oscillate,          // uses `amplitude`, `frequency` (per second) and `start_phase` (in radians)
    position_object_initializer,  // moves the light to its owner once
    position_object,              // moves the light to its owner in each frame, and ends when the owner does
};
struct FxLightComponentParams {
    DESCRIBED_RECORD(FxLightComponentParams)
    FIELD(FxLightComponent, Name) = FxLightComponent::basic_initializer;
    FIELD(float, radius) = 0;
    FIELD(float, intensity) = 0;
    FIELD(float, range) = 0;
    FIELD(qd::Color, color) = qd::Color::WHITE;
    FIELD(float, start_time) = 0;  // in seconds
    FIELD(float, end_time) = 0;
    FIELD(float, speed) = 0;
    FIELD(float, amplitude) = 0;
    FIELD(float, frequency) = 0;
    FIELD(float, start_phase) = 0;
    FIELD(bool, use_position2) = false;  // the light is a line, and its other end follows the owner, too
    DESCRIBED_END
};

struct FxLightParams {
    DESCRIBED_RECORD(FxLightParams)
    FIELD(FxLightType, LightType) = FxLightType::POINT;
    FIELD(FxLightFalloffType, LightFalloffType) = FxLightFalloffType::LINEAR;
    FIELD(std::vector<FxLightComponentParams>, Components);
    DESCRIBED_END
};

}  // namespace qd
