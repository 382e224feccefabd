#pragma once

namespace qd {

// A number that changes at a constant speed, such as the angle on an orbit. All times must be from the same clock.
class LinearValue {
public:
    double At(double now) const { return mValue + mSpeed * (now - mSince); }
    double Speed() const { return mSpeed; }
    void Set(double value, double now) {
        mValue = value;
        mSince = now;
    }
    void SetSpeed(double speed, double now) {  // `speed` is the change per second
        Set(At(now), now);
        mSpeed = speed;
    }
private:
    double mValue = 0, mSpeed = 0, mSince = 0;
};

}  // namespace qd
