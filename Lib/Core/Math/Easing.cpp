/*
 * Computes easing curves from the elapsed time `t`, the start value `b`, the change `c` and the
 * duration `d`. Callers can use a curve directly or look it up by its type. The duration is a
 * divisor and must not be 0.
 */
#include "Lib/Core/Math/Easing.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"
#include <cmath>

namespace qd {

// Four parabolas of the same steepness, each with its own lowest point. At u = 0.5 the second one
// gives 0.0156 + 0.75, about 0.766 of the change.
float Easing::EaseOutBounce(float t, float b, float c, float d) {
    const float u = t / d;
    auto bounce = [&](float middle, float height) {
        return c * ((u - middle) * (7.5625f * (u - middle)) + height) + b;
    };
    if (u < 0.36363637f) return bounce(0, 0);
    if (u < 0.72727275f) return bounce(0.54545456f, 0.75f);
    if (u < 0.90909094f) return bounce(0.8181818f, 0.9375f);
    return bounce(0.95454544f, 0.984375f);
}

float Easing::EaseOut(float t, float b, float c, float d) { return b - t / d * c * (t / d - 2); }

// Runs `EaseOut` backwards: halfway, `EaseOut` has covered 0.75 of the change, so this covers
// 0.25.
float Easing::EaseIn(float t, float b, float c, float d) { return b + c - EaseOut(d - t, 0, c, d); }

float Easing::EaseInOut(float t, float b, float c, float d) {
    return t < d * 0.5f ? EaseIn(2 * t, 0, c, d) * 0.5f + b : c * 0.5f + EaseOut(2 * t - d, 0, c, d) * 0.5f + b;
}

float Easing::EaseInOutQuad(float t, float b, float c, float d) {
    const float u = t / (d * 0.5f), v = u - 1;
    return u < 1 ? u * (c * 0.5f * u) + b : c * -0.5f * (v * (v - 2) - 1) + b;
}

float Easing::EaseInOutExpo(float t, float b, float c, float d) {
    // The exponential term never becomes 0, so both ends are set exactly.
    if (t == 0) return b;
    if (t == d) return b + c;
    const float u = t / (d * 0.5f);
    return c * 0.5f * (u < 1 ? std::exp2(10 * (u - 1)) : 2 - std::exp2(-10 * (u - 1))) + b;
}

float Easing::EaseInExpo(float t, float b, float c, float d) {
    return t == 0 ? b : std::exp2((t / d - 1) * 10) * c + b;
}

float Easing::EaseOutExpo(float t, float b, float c, float d) {
    return t == d ? c + b : (1 - std::exp2(t * -10 / d)) * c + b;
}

float Easing::EaseLinear(float t, float b, float c, float d) { return t * c / d + b; }

EaseFunc Easing::GetEaseFunc(EaseFuncType type) {
    // The order must match `EaseFuncType`, whose value is the index. `Max` is one past the end and
    // therefore throws.
    static constexpr EaseFunc FUNCTIONS[] = {
        EaseOutBounce,
        EaseOut,
        EaseInOutQuad,
        EaseIn,
        EaseInOut,
        EaseInOutExpo,
        EaseInExpo,
        EaseOutExpo,
        EaseLinear,
    };
    const auto index = static_cast<size_t>(type);
    if (index >= std::size(FUNCTIONS)) throw Error("There is no easing curve " + ToText(type));
    return FUNCTIONS[index];
}

}  // namespace qd
