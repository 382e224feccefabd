#pragma once

namespace qd {

// A value that changes at an even speed until it reaches its target, such as a charge or a timer. When the server sends
// the exact value, small differences are corrected over several frames, and large ones at once. Times are in
// milliseconds, speeds per second.
class InterpolatedValue {
public:
    InterpolatedValue(float value, float speed, float time, float target) { Init(value, speed, time, target); }
    void Init(float value, float speed, float time, float target);
    void SetTargetValue(float target);
    void SetSpeed(float speed);
    void SyncValue(float value, float time) { mServerValue = value, mServerTime = time; }
    void UpdateTime(float milliseconds);
    float GetValue() const { return mValue; }
    float GetSpeed() const { return mSpeed; }
private:
    static constexpr float MAX_TIME_DIFFERENCE = 200, RATIO = 0.95f;
    bool IsStopped() const;
    float Limit(float value) const;
    void LimitValue();
    float mValue = 0, mTarget = 0, mSpeed = 0, mTime = 0;
    float mServerTime = 0, mServerValue = 0;  // what the server would send now, calculated from its last message
};

}  // namespace qd
