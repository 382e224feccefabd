#pragma once

namespace qd {

// Progress from `min` by `change` after `time` of `duration`; nothing limits the time.
using EaseFunc = float (*)(float time, float min, float change, float duration);

namespace Easing {
enum class EaseFuncType {  // content names them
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
EaseFunc GetEaseFunc(EaseFuncType type);  // throws for `Max` and what lies outside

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
