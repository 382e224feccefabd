/*
 * Advances a local clock and a server clock together and pulls the local one towards the server's,
 * so that the shown value follows without jumps.
 */
#include "Lib/Core/Math/InterpolatedValue.h"
#include <algorithm>
#include <cmath>

namespace qd {

bool InterpolatedValue::IsStopped() const { return std::abs(mSpeed) < 0.00001f; }

float InterpolatedValue::Limit(float value) const {
    // The sign of the speed tells from which side the target is approached, and so which bound
    // applies.
    return mSpeed > 0 ? std::min(value, mTarget) : std::max(value, mTarget);
}

void InterpolatedValue::LimitValue() {
    if (!IsStopped()) mServerValue = mValue = Limit(mValue);
}

void InterpolatedValue::Init(float value, float speed, float time, float target) {
    mValue = mServerValue = value;
    mSpeed = speed;
    mTime = mServerTime = time;
    mTarget = target;
    LimitValue();
}

void InterpolatedValue::SetTargetValue(float target) {
    if (target == mTarget) return;
    mTarget = target;
    LimitValue();
}

void InterpolatedValue::SetSpeed(float speed) {
    mSpeed = speed;
    LimitValue();
}

void InterpolatedValue::UpdateTime(float milliseconds) {
    if (IsStopped()) return;
    mTime += milliseconds;
    mServerTime += milliseconds;
    mServerValue = Limit(mServerValue + mSpeed * milliseconds / 1000);
    const float behind = mServerTime - mTime;
    // If the server is 100 ms ahead, `mTime` gains 95 ms and the value lags by 5 ms of movement.
    mTime += std::abs(behind) > MAX_TIME_DIFFERENCE ? behind : behind * RATIO;
    mValue = Limit(mServerValue + mSpeed * (mTime - mServerTime) / 1000);
}

}  // namespace qd
