#pragma once

namespace qd {

// A value that a server sends now and then, and that changes at an even speed in between, such as a charge or a timer.
// It never passes its target. If our value differs from the server's, it is corrected over some frames, or at once if
// the difference is large. Times are in milliseconds, speeds per second.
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
    float mServerTime = 0, mServerValue = 0;  // the server's last time and value, carried on since then
};

}  // namespace qd
