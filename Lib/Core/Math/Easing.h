#pragma once

namespace qd {

// Returns the value after `time` when it moves from `min` to `min + change` within `duration`. `time` may be longer
// than `duration`.
using EaseFunc = float (*)(float time, float min, float change, float duration);

namespace Easing {
enum class EaseFuncType {  // data files contain these names
    EaseOutBounce,
    EaseOut,
    EaseInOutQuad,
    EaseIn,
    EaseInOut,
    EaseInOutExpo,
    EaseInExpo,
    EaseOutExpo,
    EaseLinear,
    Max
};
EaseFunc GetEaseFunc(EaseFuncType type);  // throws for `Max` and unknown values

float EaseOutBounce(float time, float min, float change, float duration);
float EaseOut(float time, float min, float change, float duration);
float EaseInOutQuad(float time, float min, float change, float duration);
float EaseIn(float time, float min, float change, float duration);
float EaseInOut(float time, float min, float change, float duration);
float EaseInOutExpo(float time, float min, float change, float duration);
float EaseInExpo(float time, float min, float change, float duration);
float EaseOutExpo(float time, float min, float change, float duration);
float EaseLinear(float time, float min, float change, float duration);
}  // namespace Easing

}  // namespace qd
