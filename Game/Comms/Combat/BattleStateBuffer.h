#pragma once
#include "QDProto/BattleStatePool.h"
#include "QDProto/Framing.h"

namespace qd {

// Turns what a battle server sends into states and keeps them until the main thread takes them. One thread adds; any may
// count and take.
class BattleStateBuffer {
public:
    using States = std::vector<Ref<comms::BattleState>>;

    // Bytes of the stream, however they were split. False when it can't be read any further.
    [[nodiscard]] bool AddBytes(std::string_view bytes);
    // A datagram's state, null when it is none. It isn't in the buffer yet.
    Ref<comms::BattleState> Read(std::string_view datagram);
    // One that is older than the newest is dropped, unless it holds the whole battle or its end. A whole one goes before the
    // changes that wait.
    void Add(const Ref<comms::BattleState>& state);

    size_t Count() const;
    void TakeAll(States& states);                       // replaces what is in `states`

private:
    static constexpr int NO_FRAME = -10'000, MAX_BROKEN_IN_A_ROW = 3;

    FrameReader mStream{BATTLE_LIMITS};
    Packing mPacking = Packing::PLAIN;                  // until a state says which version the server speaks
    BattleStatePool mPool;
    int mLastFrameNum = NO_FRAME;
    int mBrokenInARow = 0;

    mutable std::mutex mLock;
    States mStates;
};

}  // namespace qd
