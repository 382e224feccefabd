#pragma once
#include "Platform/Base/JsonForward.h"
#include <string_view>
#include <vector>

namespace qd {

struct Reading;

struct CurveKey {
    float Time = 0, Value = 0;
    // The slope before and after the key: change of the value in one unit of time.
    float InTangent = 0, OutTangent = 0;
};
enum class CurveWrap { CLAMP, LOOP, PING_PONG };

// A value that changes smoothly over time. The keys are sorted by time.
struct Curve {
    std::vector<CurveKey> Keys;
    CurveWrap Before = CurveWrap::CLAMP, After = CurveWrap::CLAMP;

    // A curve from (0, 0) to (1, 1). "linear" has a constant speed, "in" begins slowly, "out" ends slowly, "in-out"
    // does both, and "back" goes a little beyond 1 before it ends there.
    static Curve Named(std::string_view name);  // no keys if the name is unknown
    static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
    float Evaluate(float time) const;  // 0 without keys
    float Length() const { return Keys.empty() ? 0 : Keys.back().Time; }
};
// Reads [[0, 1], [0.5, 2], [1, 0]]: each key has a time and a value, and can have both tangents; without them the curve
// goes straight to the neighbouring keys. A curve can also be named: "out". {"Keys": ..., "Before": "LOOP", "After":
// "PING_PONG"} also says how the curve continues before its first key and after its last.
bool ReadValue(Curve& field, const Json& json, Reading& reading);

}  // namespace qd
