/*
 * Computes which animation frame a stretched picture shows at a given time, and the easing curves
 * by which a line reaches its full width.
 */
#include "Lib/Engine/Graphics/ShapeParams.h"
#include "Platform/Base/TypeInfo.h"
#include <cmath>
#include <numbers>

namespace qd {

DESCRIBE_RECORD(ShapeParams)
DESCRIBE(ShapesParams)
DESCRIBE_RECORD(BeamWeaponParams)
DESCRIBE(BeamWeaponsParams)
DESCRIBE_RECORD(ParametricCurvesParams::ParametricCurveParams)
DESCRIBE_RECORD(ParametricCurvesParams)

int ShapeParams::FrameAt(float seconds) const {
    float frames = 0;
    // A rate of 0 holds the first frame, and a `FrameSpeed` of 0 is never divided by.
    if (FramesPerSecond >= 0) frames = seconds * FramesPerSecond;
    else if (FrameSpeed > 0) frames = seconds / FrameSpeed;
    // The animation loops: at 10 frames per second with 4 frames, 0.75 seconds gives 7.5, which
    // wraps to 3.5 and so to frame 3.
    return NumFrames > 1 && frames > 0 ? static_cast<int>(std::fmod(frames, static_cast<float>(NumFrames))) : 0;
}

float Interpolate(ShapeInterpolationFunction function, float t) {
    constexpr float QUARTER = std::numbers::pi_v<float> / 2;
    // Each curve runs from 0 at `t` = 0 to 1 at `t` = 1. An `INV_` curve is its partner turned
    // around, 1 - f(1 - t): at 0.5, `SQUARED` gives 0.25 and `INV_SQUARED` 0.75.
    switch (function) {
        case ShapeInterpolationFunction::LINEAR: break;
        case ShapeInterpolationFunction::SQUARED: return t * t;
        case ShapeInterpolationFunction::INV_SQUARED: return (2 - t) * t;
        case ShapeInterpolationFunction::SINE: return std::sin(t * QUARTER);
        case ShapeInterpolationFunction::INV_SINE: return 1 - std::sin((1 - t) * QUARTER);
        case ShapeInterpolationFunction::CIRCLE: return 1 - std::sqrt(std::max(1 - t * t, 0.0f));
        case ShapeInterpolationFunction::INV_CIRCLE: return std::sqrt(std::max((2 - t) * t, 0.0f));
        case ShapeInterpolationFunction::SMOOTH_STEP: return t * t * (3 - 2 * t);
    }
    return t;
}

}  // namespace qd
