#pragma once
#include "Game/Comms/Combat/IBattleStateListener.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include <span>

namespace qd {

class HttpTransfer;

// A stored battle: loaded whole, then read by position. Main thread; a worker unpacks it.
class BattleReplayStream : public Disposable, public IBattleStateListener {
public:
    using States = std::vector<Ref<comms::BattleState>>;
    enum class Transfer { PLAIN, SECURE };

    // A name that doesn't begin with "/" lies in the replays' own folder. The callback comes once, from `Update`, and says
    // whether all is there. The time isn't needed: who shows the replay keeps the clock.
    void LoadReplay(std::string_view filename, float timeOffset, Ref<CallWith<bool>> onCompleted, Transfer transfer = Transfer::SECURE);
    void Update(float dt);
    void Dispose() override;

    const Ref<comms::BattleState>& GetBattleState(int index) const { return mStates.at(index); }
    const std::string& ReplayId() const { return mReplayName; }

    int NumQueuedStates() const override { return static_cast<int>(mStates.size()); }
    int NumStatesInSocketBuffer() const override { return 0; }
    Ref<comms::BattleState> NextBattleState() override;         // a mistake: they are read by position
    uint32_t CalculateQueuedTime(uint32_t serverTime) const override;
    int64_t LastMessageTimestamp() const override;              // now, so it never looks like a lost connection

    // Reads a replay file. Answers what is wrong with it; then there are no states.
    static std::string Read(std::string_view file, States& states);

private:
    struct Decoding;
    void Finish(std::string_view problem);

    std::string mReplayName;
    Ref<CallWith<bool>> mOnCompleted;
    Ref<HttpTransfer> mRequest;
    std::shared_ptr<Decoding> mDecoding;                // shared with the worker
    States mStates;
};

}  // namespace qd
