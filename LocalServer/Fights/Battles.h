#pragma once
#include "LocalServer/Fights/Recording.h"
#include "LocalServer/Fights/Snapshots.h"
#include "LocalServer/World/ServerCore.h"
#include "Platform/Net/Network.h"
#include <list>

namespace qd::server {

class BattleClient {
public:
    virtual void Send(const comms::BattleState& state) = 0;
    virtual int Player() const = 0;
    virtual bool IsWatching() const = 0;
    virtual void WriteWatcher(comms::SpectatorState& state, bool isHere) const = 0;
    virtual void End() = 0;  // called when the battle is removed
protected:
    ~BattleClient() = default;
};

// A battle that runs in real time. It is computed in steps, and each step is sent to all connected clients. Used only
// on the network's thread.
class RunningBattle {
public:
    struct Setting {
        int Id = 0;
        uint64_t Seed = 0;
        int MapId = 0;
        Vector2 Middle{};  // where the battle takes place on that map
        // Called once, before the first client sees the battle. Fleets that defend a base are added here, since they
        // aren't known earlier.
        std::function<void(RunningBattle& battle)> OnFixFleets = {};
        // Called once, after the first step. Clients are then told which fleets take part.
        std::function<void(RunningBattle& battle)> OnBegin = {};
        std::function<void(RunningBattle& battle)> OnEnd = {};  // called once, before clients get the report
        // Called once, some time after the start, so that other players can come to help.
        std::function<void(RunningBattle& battle)> OnCall = {};
        std::string ReplayFolder = {};
    };
    RunningBattle(const battle::BattleDefinitions& battleDefinitions, Setting setting);
    ~RunningBattle();

    battle::Battle Fight;  // fleets join before it begins
    void Begin(double inSeconds);
    void Finish();  // computes the whole battle at once; players can only watch its recording
    // Continues as if so much more time had passed. Returns whether the battle still goes on.
    bool SkipTime(double seconds);
    double SecondsLeft() const;  // seconds until the battle begins
    // Returns the text with which this player's client can join the battle. It consists of the battle's ID and a secret
    // token. Players without a fleet in the battle can only watch it.
    std::string AddressFor(int player, std::string_view name);
    int Id() const { return mSetting.Id; }
    bool IsOver() const { return mIsOver; }
    const std::string& Replay() const { return mRecording.Name(); }

    // ---- For its clients ----

    struct Pass {
        std::string Token;
        int Player = 0;
        std::string Name;
    };
    const Pass* FindPass(std::string_view token) const;
    void FixFleets();  // adds the fleets that defend a base, if this wasn't done yet
    void Enter(BattleClient& client);
    void Leave(BattleClient& client);
    bool IsLedBy(int player) const;  // whether the player leads ships, on any device
    const Vector2& Middle() const { return mSetting.Middle; }
private:
    void Step();
    void Advance();
    void BeginRecording();
    void TellWatcher(const BattleClient& client, bool isHere);
    void SendToAll(const comms::BattleState& state, const BattleClient* except = nullptr);

    const Setting mSetting;
    Snapshots mSnapshots;
    Recording mRecording;
    std::vector<Pass> mPasses;
    std::list<BattleClient*> mClients;
    NetworkTimer mNext;
    double mBeginsAt = 0, mStepAt = 0;
    // Steps that are sent after the battle's end, so that clients show how the last ship burns.
    static constexpr int STEPS_AFTER_END = 5;
    int mAfter = 0;  // how many steps were sent since the battle's end
    bool mHasGathered = false, mHasCalled = false;
    bool mIsOver = false;
    comms::BattleState mState;  // reused for all steps and clients, to save time
};

// All running battles, and what players win and lose in them. Used only on the network's thread.
class Battles {
public:
    explicit Battles(ServerCore& core) : mCore(core) {}
    // Recordings are stored in `webFolder`, unless it is empty.
    [[nodiscard]] bool Load(const std::string& definitions, const std::string& webFolder, std::string& problem);
    RunningBattle& Make(RunningBattle::Setting setting);
    RunningBattle* Find(std::string_view id);  // also finds battles that have just ended
    void Clear() { mBattles.clear(); }
    bool SkipTime(double seconds);  // in all battles; returns whether one of them still goes on

    // ---- Players' own ----

    void Begin(Player& player);
    std::string Lines(const Player& player);
    void Help(Player& player, const Fight& fight, int fleet);

    // ---- For the folders above ----

    // Called before the battle when the player attacks a computer player.
    std::function<void(Player& player)> OnAttack;
    // Called when a battle has begun in which a fleet fights away from its base.
    std::function<void(const Player& player, const Fight& fight)> OnBegin;
    std::function<void(Player& player, const Fight& fight, const battle::Battle& battle)> OnEnd;
private:
    void End(Player& player, RunningBattle& battle);
    void Defend(Player& player, RunningBattle& battle);
    void BeginRaid(Player& player, RunningBattle& battle);
    void CallNeighbour(Player& player, const Fight& fight, battle::Battle& battle);
    static constexpr int FIRST_ID = 501;
    ServerCore& mCore;
    battle::BattleDefinitions mBattleDefinitions;
    std::string mReplayFolder;
    std::list<RunningBattle> mBattles;
    int mNextId = FIRST_ID;
};

}  // namespace qd::server
