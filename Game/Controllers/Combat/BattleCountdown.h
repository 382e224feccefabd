#pragma once
#include <algorithm>
#include <cstdint>
#include <utility>

namespace qd {

// Counts down milliseconds in real time. In its first frame it loses only as much as the battle has gone on since the
// state that set it: who joins late takes in many states in one frame.
class BattleCountdown {
public:
    float Left() const { return mLeft; }
    bool IsRunning() const { return mLeft > 0; }
    void Set(float milliseconds, uint32_t serverTime) {
        mLeft = milliseconds;
        mSetAt = serverTime;
        mIsNew = true;
    }
    // True when it has just run out.
    bool Pass(uint32_t frame, uint32_t serverTime) {
        if (!IsRunning()) return false;
        if (std::exchange(mIsNew, false)) frame = std::min(frame, serverTime - mSetAt);
        mLeft = std::max(mLeft - static_cast<float>(frame), 0.f);
        return !IsRunning();
    }
private:
    float mLeft = -1;  // not told yet
    uint32_t mSetAt = 0;
    bool mIsNew = false;
};

}  // namespace qd
