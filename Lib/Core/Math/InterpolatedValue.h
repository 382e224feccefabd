#pragma once

namespace qd {

// A value that a server tells now and then, and that goes on evenly in between: a charge, a time that runs. It never
// passes its target. When the server's time and ours differ, ours catches up within some frames, or at once if they lie
// far apart. Times are milliseconds, speeds are by second.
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
    float mServerTime = 0, mServerValue = 0;  // what the server told last, carried on since then
};

}  // namespace qd
