#pragma once
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

// Tells when to refill a list that shows how many minutes ago something happened.
class ListRefresh {
public:
    void Request() { mIsRequested = true; }  // call this when the entries have changed
    // Call this once a frame. Returns true after a request, and at least once a minute.
    bool IsDue() {
        constexpr double MINUTE = 60;
        const double now = TimeManager::GetTimeSeconds();
        if (!std::exchange(mIsRequested, false) && now < mFilledAt + MINUTE) return false;
        mFilledAt = now;
        return true;
    }
private:
    bool mIsRequested = true;
    double mFilledAt = 0;
};

}  // namespace qd
