#pragma once
#include "LocalServer/Fights/Recording.h"
#include "LocalServer/Fights/Snapshots.h"
#include "Platform/Net/Network.h"
#include <list>

namespace qd::server {

class BattleSession;

// A battle that goes on by itself and is told to all who are there. Network's thread.
class RunningBattle {
public:
    struct Setting {
        int Id = 0;
        uint64_t Seed = 0;
        int MapId = 0;
        Vector2 Middle{};                                       // of the battle, there
        std::function<void(RunningBattle& battle)> OnEnd = {};  // once, before its players read the report
        // Called once, when the battle has gone on for a while: others may come to help.
        std::function<void(RunningBattle& battle)> OnCall = {};
        std::string ReplayFolder = {};
    };
    RunningBattle(const battle::Armoury& armoury, Setting setting);
    ~RunningBattle();

    battle::Battle Fight;  // fleets join before it begins
    void Begin(double inSeconds);
    void Finish();               // at once: one can only see it again
    double SecondsLeft() const;  // until it begins
    // How a player finds it, and is known there: "501|TOKEN". Who has no fleet in it may watch.
    std::string AddressFor(int player, std::string_view name);
    int Id() const { return mSetting.Id; }
    bool IsOver() const { return mIsOver; }
    const std::string& Replay() const { return mRecording.Name(); }

    // ---- For its guests ----

    struct Pass {
        std::string Token;
        int Player = 0;
        std::string Name;
    };
    const Pass* FindPass(std::string_view token) const;
    void Enter(BattleSession& guest);
    void Leave(BattleSession& guest);
    bool IsLedBy(int player) const;  // who may have come twice
    const Vector2& Middle() const { return mSetting.Middle; }
private:
    void Step();
    void Advance();  // the battle and `mState`
    void Record();
    void TellWatcher(const BattleSession& guest, bool isHere);
    void SendToAll(const comms::BattleState& state, const BattleSession* except = nullptr);

    const Setting mSetting;
    Snapshots mSnapshots;
    Recording mRecording;
    std::vector<Pass> mPasses;
    std::list<BattleSession*> mGuests;
    Deadline mNext;
    double mBeginsAt = 0, mStepAt = 0;
    static constexpr int LAST_SIGHT = 5;  // steps, in which one sees the last ship burn
    int mAfter = 0;                       // steps since its end
    bool mHasCalled = false;
    bool mIsOver = false;
    comms::BattleState mState;  // one for all: it is used again
};

// All battles that go on.
class Battles {
public:
    // What has been fought can be seen again below the folder of the web server, if there is one.
    [[nodiscard]] bool Load(const std::string& definitions, const std::string& webFolder, std::string& problem);
    RunningBattle& Make(RunningBattle::Setting setting);
    RunningBattle* Find(std::string_view id);  // also one that has just ended
    void Clear() { mBattles.clear(); }
private:
    static constexpr int FIRST = 501;
    battle::Armoury mArmoury;
    std::string mReplayFolder;
    std::list<RunningBattle> mBattles;
    int mNextId = FIRST;
};

}  // namespace qd::server
