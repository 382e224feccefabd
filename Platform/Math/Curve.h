#pragma once
#include "Platform/Base/JsonForward.h"
#include <string_view>
#include <vector>

namespace qd {

struct Reading;

struct CurveKey {
    float Time = 0, Value = 0;
    float InTangent = 0, OutTangent = 0;
};
enum class CurveWrap { CLAMP, LOOP, PING_PONG };

// A value that changes smoothly over time. `Keys` are sorted by time.
struct Curve {
    std::vector<CurveKey> Keys;
    CurveWrap Before = CurveWrap::CLAMP, After = CurveWrap::CLAMP;

    // Returns a curve from (0, 0) to (1, 1). "linear" has a constant speed, "in" begins slowly, "out" ends slowly, and
    // "in-out" does both. "back" rises to 1.1 before it ends at 1.
    static Curve Named(std::string_view name);  // has no keys if the name is unknown
    static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
    float Evaluate(float time) const;  // returns 0 if there are no keys
    float Length() const { return Keys.empty() ? 0 : Keys.back().Time; }
};
// Reads a curve such as [[0, 1], [0.5, 2], [1, 0]]. Each key has a time and a value, and can have two tangents. A name
// such as "out" is also allowed. The form {"Keys": ..., "Before": "LOOP", "After": "PING_PONG"} also says how the curve
// continues before its first and after its last key.
bool ReadValue(Curve& field, const Json& json, Reading& reading);

}  // namespace qd
