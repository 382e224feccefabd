#include "Game/Comms/Combat/BattleStateBuffer.h"
#include "Lib/Core/Logger.h"
#include "QDProto/Codec.h"

namespace qd {

static constexpr Logger battleStateLog = Log::GetLoggerForClass<BattleStateBuffer>();

bool BattleStateBuffer::AddBytes(std::string_view bytes) {
    mStream.Add(bytes);
    for (;;) {
        const Ref<comms::BattleState> state = mPool.Take();
        std::string problem;
        const FrameResult result = DecodeDelimited(mStream, mPacking, *state, &problem);
        if (result == FrameResult::INCOMPLETE) return true;
        if (result == FrameResult::MESSAGE) {
            mBrokenInARow = 0;
            if (state->version.Specified()) mPacking = state->version != 0 ? Packing::FLAGGED : Packing::PLAIN;
            Add(state);
            continue;
        }
        battleStateLog.Warn("A battle state can't be read: ", problem);
        // It may have said how the next ones are packed; then none of them can be read.
        if (result == FrameResult::BROKEN || ++mBrokenInARow == MAX_BROKEN_IN_A_ROW) return false;
    }
}

Ref<comms::BattleState> BattleStateBuffer::Read(std::string_view datagram) {
    Ref<comms::BattleState> state = mPool.Take();
    std::string problem;
    if (DecodeMessage(datagram, mPacking, BATTLE_LIMITS, *state, &problem)) return state;
    battleStateLog.Warn("A datagram's battle state can't be read: ", problem);
    return nullptr;
}

void BattleStateBuffer::Add(const Ref<comms::BattleState>& state) {
    const bool isFrame = state->frameNum.Specified();
    if (isFrame && !state->isfullstate && !state->battleLog.Specified() && state->frameNum < mLastFrameNum) return;

    std::lock_guard lock(mLock);
    if (state->isfullstate) {
        const auto isChange = [](const auto& waiting) { return waiting->frameNum.Specified() && !waiting->isfullstate; };
        mStates.insert(std::ranges::find_if(mStates, isChange), state);
        return;
    }
    mStates.push_back(state);
    if (isFrame) mLastFrameNum = state->frameNum;
}

size_t BattleStateBuffer::Count() const {
    std::lock_guard lock(mLock);
    return mStates.size();
}

void BattleStateBuffer::TakeAll(States& states) {
    states.clear();
    std::lock_guard lock(mLock);
    states.swap(mStates);
}

}  // namespace qd
