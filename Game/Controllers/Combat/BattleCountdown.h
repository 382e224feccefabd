#pragma once
#include <algorithm>
#include <cstdint>
#include <utility>

namespace qd {

// Counts down milliseconds of real time. If a player joins late, the client handles many old battle states in its first
// frame. So that frame may be long, and may have begun before the countdown was set. In the first frame after `Set`,
// the countdown therefore loses no more than the time that has passed in the battle since then.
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
