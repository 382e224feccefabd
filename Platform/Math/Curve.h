#pragma once
#include "Platform/Base/JsonForward.h"
#include <string_view>
#include <vector>

namespace qd {

struct Reading;

struct CurveKey {
    float Time = 0, Value = 0;
    float InTangent = 0, OutTangent = 0;  // change of value a unit of time, before and after the key
};
enum class CurveWrap { CLAMP, LOOP, PING_PONG };

// A smooth value over time through its keys, which are sorted by time.
struct Curve {
    std::vector<CurveKey> Keys;
    CurveWrap Before = CurveWrap::CLAMP, After = CurveWrap::CLAMP;

    // From (0, 0) to (1, 1): "linear", "in" begins slowly, "out" ends slowly, "in-out" does both, "back" goes a little
    // past the end before it stops there.
    static Curve Named(std::string_view name);  // no keys for an unknown name
    static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
    float Evaluate(float time) const;  // 0 without keys
    float Length() const { return Keys.empty() ? 0 : Keys.back().Time; }
};
// [[0, 1], [0.5, 2], [1, 0]]: time and value, then both tangents; without them the key leads straight to its
// neighbours. Or its name: "out". {"Keys": ..., "Before": "LOOP", "After": "PING_PONG"} says what lies outside.
bool ReadValue(Curve& field, const Json& json, Reading& reading);

}  // namespace qd
