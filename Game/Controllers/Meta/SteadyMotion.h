#pragma once

namespace qd {

// A number that changes evenly with the time, such as an angle on an orbit. All times must come from one clock.
class SteadyMotion {
public:
    double At(double now) const { return mValue + mSpeed * (now - mSince); }
    double Speed() const { return mSpeed; }
    void Set(double value, double now) {
        mValue = value;
        mSince = now;
    }
    void SetSpeed(double speed, double now) {  // per second; the value goes on from where it is
        Set(At(now), now);
        mSpeed = speed;
    }
private:
    double mValue = 0, mSpeed = 0, mSince = 0;
};

}  // namespace qd
