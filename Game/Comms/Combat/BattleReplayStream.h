#pragma once
#include "Game/Comms/Combat/IBattleStateListener.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "QDProto/BattleStatePool.h"
#include <memory>

namespace qd {

class HttpTransfer;

// The `BattleState` messages of a replay file. They stay encoded, since the decoded messages of a long battle would
// take a hundred times the memory.
class BattleRecording {
public:
    // returns what is wrong with the file, or an empty text; a bad file leaves the recording empty
    std::string Read(std::string file);
    int Count() const { return static_cast<int>(mStates.size()); }
    std::string_view At(int index) const {
        return std::string_view(mBytes).substr(mStates.at(index).Place, mStates.at(index).Length);
    }
    uint32_t TotalTime() const { return mTotalTime; }
private:
    std::string ReadFile(std::string file);
    std::string FindStates(size_t from);
    struct State {
        size_t Place, Length;
    };
    std::string mBytes;
    std::vector<State> mStates;
    uint32_t mTotalTime = 0;
    bool mHasBeginning = false;
};

// A battle that is stored in a file. Once the whole file is loaded, `GetBattleState` returns any of the battle's
// messages. Only the main thread may use this class. A worker thread unpacks the file.
class BattleReplayStream : public Disposable, public IBattleStateListener {
public:
    enum class Transfer { PLAIN, SECURE };

    // A name that doesn't begin with "/" is looked up in the replays' own folder. The callback is called once, from
    // `Update`, and says whether the replay has been loaded. `timeOffset` isn't used.
    void LoadReplay(std::string_view filename, float timeOffset, Ref<CallWith<bool>> onCompleted,
        Transfer transfer = Transfer::SECURE);
    void Update(float dt);
    void Dispose() override;

    Ref<comms::BattleState> GetBattleState(int index);
    const std::string& ReplayId() const { return mReplayName; }

    int NumQueuedStates() const override { return mRecording.Count(); }
    int NumStatesInSocketBuffer() const override { return 0; }
    Ref<comms::BattleState> NextBattleState() override;  // must not be called: use `GetBattleState`
    // Returns the length of the whole battle in milliseconds. The parameter isn't used.
    uint32_t CalculateQueuedTime(uint32_t) const override { return mRecording.TotalTime(); }
    // always the current time, so that a replay never looks like a lost connection
    int64_t LastMessageTimestamp() const override;

private:
    struct Decoding;
    void Finish(std::string_view problem);

    std::string mReplayName;
    Ref<CallWith<bool>> mOnCompleted;
    Ref<HttpTransfer> mRequest;
    std::shared_ptr<Decoding> mDecoding;  // shared with the worker thread
    BattleRecording mRecording;
    BattleStatePool mPool;
    Ref<comms::BattleState> mLastState;  // the message that was decoded last, as it is often requested again
    int mLastIndex = -1;
};

}  // namespace qd
