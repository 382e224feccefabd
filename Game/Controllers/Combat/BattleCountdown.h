#pragma once
#include <algorithm>
#include <cstdint>
#include <utility>

namespace qd {

// Counts down milliseconds of real time.
//
// The frame in which `Set` is called may be very long, for example when a player joins late and the client handles many
// old messages at once. The countdown would then end too early. So for this frame, only the server's time since `Set`
// is subtracted.
class BattleCountdown {
public:
    float Left() const { return mLeft; }
    bool IsRunning() const { return mLeft > 0; }
    void Set(float milliseconds, uint32_t serverTime) {
        mLeft = milliseconds;
        mSetAt = serverTime;
        mIsNew = true;
    }
    // Returns true in the frame in which the countdown ends.
    bool Pass(uint32_t frame, uint32_t serverTime) {
        if (!IsRunning()) return false;
        if (std::exchange(mIsNew, false)) frame = std::min(frame, serverTime - mSetAt);
        mLeft = std::max(mLeft - static_cast<float>(frame), 0.f);
        return !IsRunning();
    }
private:
    float mLeft = -1;  // milliseconds; -1: the server hasn't sent it yet
    uint32_t mSetAt = 0;
    bool mIsNew = false;
};

}  // namespace qd
