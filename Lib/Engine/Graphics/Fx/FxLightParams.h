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

// Something that a light does. Those called "initializer" are done once at the beginning, the others in each frame, in
// their order.
enum class FxLightComponent {
    basic_initializer,            // radius, intensity, range, color
    radius_expand,                // by `speed` per second, from `start_time` on
    intensity_cache,              // resets the intensity to its first value, for the components that follow
    intensity_fadeout_end,        // fades the light from `start_time` to `end_time`, and then ends it
    intensity_line,               // equally bright along its whole length, however long the line is
    intensity_oscillate,          // `amplitude`, `frequency` per second, `start_phase` in radians
    position_object_initializer,  // moves the light to its owner
    position_object,              // moves the light to its owner in each frame, and ends it with its owner
};
struct FxLightComponentParams {
    DESCRIBED_RECORD(FxLightComponentParams)
    FIELD(FxLightComponent, Name) = FxLightComponent::basic_initializer;
    FIELD(float, radius) = 0;
    FIELD(float, intensity) = 0;
    FIELD(float, range) = 0;
    FIELD(qd::Color, color) = qd::Color::WHITE;
    FIELD(float, start_time) = 0;  // seconds
    FIELD(float, end_time) = 0;
    FIELD(float, speed) = 0;
    FIELD(float, amplitude) = 0;
    FIELD(float, frequency) = 0;
    FIELD(float, start_phase) = 0;
    FIELD(bool, use_position2) = false;  // also uses the second position of the owner
    DESCRIBED_END
};

// A light of an effect or a beam.
struct FxLightParams {
    DESCRIBED_RECORD(FxLightParams)
    FIELD(FxLightType, LightType) = FxLightType::POINT;
    FIELD(FxLightFalloffType, LightFalloffType) = FxLightFalloffType::LINEAR;
    FIELD(std::vector<FxLightComponentParams>, Components);
    DESCRIBED_END
};

}  // namespace qd
