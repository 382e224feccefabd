#include "Game/Controllers/Combat/BattleClock.h"
#include "QDProto/BattleState.h"

namespace qd {

static uint32_t TakeWhole(float& milliseconds) {
    const auto whole = static_cast<uint32_t>(std::max(milliseconds, 0.f));
    milliseconds -= static_cast<float>(whole);
    return whole;
}

uint32_t BattleClock::Count(float seconds) {
    mCountRest += seconds * 1000;
    return TakeWhole(mCountRest);
}

uint32_t BattleClock::UpdateFrom(const comms::BattleState& state, bool hasBegun) {
    constexpr uint32_t ANOTHER_TIME = 1000;
    const uint32_t length = state.time, before = mServerTime;
    if (!state.serverTime.Specified()) return mServerTime += length, length;
    const uint32_t time = state.serverTime;
    const bool isFar = std::max(time, before) - std::min(time, before) > ANOTHER_TIME;
    if (!hasBegun && state.frameNum.Specified() && state.frameNum >= 0 && (before == 0 || isFar))
        mServerTime = mClientTime = time - std::min(length, time);
    if (time <= mServerTime) return 0;
    const uint32_t advance = time - mServerTime;
    mServerTime = time;
    return advance;
}

float BattleClock::Speed() const {
    constexpr float FASTEST = 10, SLOWEST = 0.5f;
    const int ahead = static_cast<int>(mServerTime - mClientTime), lag = LAG;
    if (ahead <= 0) return 0;
    if (ahead < lag) return std::max(static_cast<float>(ahead) / lag, SLOWEST);
    if (mLeftOfFrame + lag < 2) return FASTEST;
    const float speed = static_cast<float>(ahead) / static_cast<float>(mLeftOfFrame + lag);
    if (speed > FASTEST) return FASTEST;
    return mLeftOfFrame < 0 && ahead < 2 * lag ? 1 : speed;
}

uint32_t BattleClock::Advance(uint32_t frame, Pace pace) {
    if (mServerTime == 0) return frame;
    uint32_t step = frame;
    if (pace == Pace::SMOOTH) {
        mStepRest += Speed() * static_cast<float>(frame);
        mLeftOfFrame -= static_cast<int>(frame);
        step = TakeWhole(mStepRest);
    }
    mRealTime += frame;
    mClientTime = mClientTime + step > DueTime() ? std::max(mClientTime, mServerTime) : mClientTime + step;
    return step;
}

}  // namespace qd
