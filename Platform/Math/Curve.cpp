/*
 * Builds curves from names or JSON and evaluates them as cubic Hermite splines. Each pair of
 * neighbouring keys forms a segment, shaped by the tangent after the first key and the one before
 * the second. `Evaluate` relies on keys sorted by time, which `ReadKeys` enforces.
 */
#include "Platform/Math/Curve.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

Curve Curve::Linear(float fromTime, float fromValue, float toTime, float toValue) {
    // If the times don't increase, the slope is 0 instead of a division by zero.
    const float slope = toTime > fromTime ? (toValue - fromValue) / (toTime - fromTime) : 0;
    return {{{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}}};
}

Curve Curve::Named(std::string_view name) {
    if (name == "linear") return Linear(0, 0, 1, 1);
    if (name == "in") return {{{0, 0, 0, 0}, {1, 1, 2.5f, 0}}};
    if (name == "out") return {{{0, 0, 0, 2.5f}, {1, 1, 0, 0}}};
    if (name == "in-out") return {{{0, 0, 0, 0}, {1, 1, 0, 0}}};
    if (name == "back") return {{{0, 0, 0, 3}, {0.6f, 1.1f, 0, 0}, {1, 1, 0, 0}}};
    // `ReadValue` recognizes an unknown name by the missing keys.
    return {};
}

float Curve::Evaluate(float time) const {
    if (Keys.empty()) return 0;
    const float first = Keys.front().Time, last = Keys.back().Time, length = last - first;
    // Written as a negation so that NaN also gets in here.
    if (!(time > first && time < last)) {
        const CurveWrap wrap = time < first ? Before : After;
        // A single key has the length 0 and can't repeat. Infinity gives the value of the last
        // key, and NaN that of the first.
        if (wrap == CurveWrap::CLAMP || !(length > 0) || !std::isfinite(time))
            return time > first ? Keys.back().Value : Keys.front().Value;
        // With keys from 0 to 2, the time 2.5 is 1.25 rounds. LOOP continues at 0.25 * 2 = 0.5,
        // and PING_PONG, going back in round 1, at 0.75 * 2 = 1.5.
        const float rounds = (time - first) / length, round = std::floor(rounds);
        const bool isBack = wrap == CurveWrap::PING_PONG && std::fmod(round, 2.0f) != 0;
        time = first + (isBack ? 1 - (rounds - round) : rounds - round) * length;
    }
    // Finds the first key after `time`, so the segment's span is above 0 and can be a divisor.
    const auto next = std::ranges::upper_bound(Keys, time, {}, &CurveKey::Time);
    // Reached when PING_PONG turns around exactly at the last key.
    if (next == Keys.end()) return Keys.back().Value;
    if (next == Keys.begin()) return Keys.front().Value;
    const CurveKey &from = next[-1], &to = *next;
    // Tangents are values per unit of time, so they are multiplied by the span to fit `t`, which
    // goes from 0 to 1.
    const float span = to.Time - from.Time, t = (time - from.Time) / span, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * from.Value + (t3 - 2 * t2 + t) * span * from.OutTangent
        + (3 * t2 - 2 * t3) * to.Value + (t3 - t2) * span * to.InTangent;
}

static bool ReadKeys(std::vector<CurveKey>& field, const Json& json, Reading& reading) {
    std::vector<CurveKey> keys;
    std::vector<bool> isBent;
    if (!json.is_array()) return Expected("a list of keys", json, reading);
    for (const Json& item : json) {
        if (!item.is_array() || (item.size() != 2 && item.size() != 4) || !std::ranges::all_of(item, &Json::is_number))
            return Expected("a key as [time, value] or [time, value, tangent before, tangent after]", item, reading);
        CurveKey key{item[0].get<float>(), item[1].get<float>()};
        isBent.push_back(item.size() == 4);
        if (isBent.back()) {
            key.InTangent = item[2].get<float>();
            key.OutTangent = item[3].get<float>();
        }
        // Equal times are refused too, as the slopes below divide by the difference.
        if (!keys.empty() && !(key.Time > keys.back().Time)) return Expected("a later key", item, reading);
        keys.push_back(key);
    }
    // Keys without tangents get the slopes of their segments, which makes straight lines between
    // them. For [[0, 1], [0.5, 2], [1, 0]] the middle key gets 2 before and -4 after.
    for (size_t i = 1; i < keys.size(); ++i) {
        const float slope = (keys[i].Value - keys[i - 1].Value) / (keys[i].Time - keys[i - 1].Time);
        if (!isBent[i - 1]) keys[i - 1].OutTangent = slope;
        if (!isBent[i]) keys[i].InTangent = slope;
    }
    // The field changes only after the whole list has been read.
    field = std::move(keys);
    return true;
}

bool ReadValue(Curve& field, const Json& json, Reading& reading) {
    if (json.is_string()) {
        Curve named = Curve::Named(json.get_ref<const std::string&>());
        if (named.Keys.empty())
            return Expected("\"linear\", \"in\", \"out\", \"in-out\", \"back\" or a list of keys", json, reading);
        // A name also resets `Before` and `After`, while a plain list keeps them.
        return field = std::move(named), true;
    }
    if (!json.is_object()) return ReadKeys(field.Keys, json, reading);
    bool good = true;
    for (const auto& [name, value] : json.get_ref<const Json::object_t&>()) {
        // `&=` doesn't stop at a failure, so the remaining parts are still read.
        if (name == "Keys") good &= ReadKeys(field.Keys, value, reading);
        else if (name == "Before") good &= ReadValue(field.Before, value, reading);
        else if (name == "After") good &= ReadValue(field.After, value, reading);
        else good &= Expected("a part of a curve", value, reading);
    }
    return good;
}

}  // namespace qd
