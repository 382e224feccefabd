#pragma once
#include "LocalServer/Fights/Recording.h"
#include "LocalServer/Fights/Snapshots.h"
#include "LocalServer/World/ServerCore.h"
#include "Platform/Net/Network.h"
#include <list>

namespace qd::server {

// A client that is connected to a battle, to fight or to watch.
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

// A battle that runs in real time and sends its states to all connected clients. Network's thread.
class RunningBattle {
public:
    struct Setting {
        int Id = 0;
        uint64_t Seed = 0;
        int MapId = 0;
        Vector2 Middle{};  // the middle of the battle on that map
        // Called once, before the first client sees the battle: only then is it known which fleets defend a base.
        std::function<void(RunningBattle& battle)> OnGather = {};
        // Called once, after the first step. Clients are told then which fleets have joined.
        std::function<void(RunningBattle& battle)> OnBegin = {};
        std::function<void(RunningBattle& battle)> OnEnd = {};  // called once, before players get the report
        // Called once, some time after the begin, so that others can come to help.
        std::function<void(RunningBattle& battle)> OnCall = {};
        std::string ReplayFolder = {};
    };
    RunningBattle(const battle::BattleDefinitions& battleDefinitions, Setting setting);
    ~RunningBattle();

    battle::Battle Fight;  // fleets join before it begins
    void Begin(double inSeconds);
    void Finish();               // computes the battle to its end at once; players can only watch its recording
    double SecondsLeft() const;  // seconds until the battle begins
    // Returns the battle's address with a pass for this player: "501|TOKEN". A player without a fleet in the battle can
    // watch it.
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
    void Gather();  // fixes which fleets fight; other players can only watch from then on
    void Enter(BattleClient& client);
    void Leave(BattleClient& client);
    bool IsLedBy(int player) const;  // whether the player leads ships through any connection
    const Vector2& Middle() const { return mSetting.Middle; }
private:
    void Step();
    void Advance();  // computes the next step of the battle, and `mState` from it
    void Record();
    void TellWatcher(const BattleClient& client, bool isHere);
    void SendToAll(const comms::BattleState& state, const BattleClient* except = nullptr);

    const Setting mSetting;
    Snapshots mSnapshots;
    Recording mRecording;
    std::vector<Pass> mPasses;
    std::list<BattleClient*> mClients;
    Deadline mNext;
    double mBeginsAt = 0, mStepAt = 0;
    static constexpr int LAST_SIGHT = 5;  // steps after the end, in which clients show how the last ship burns
    int mAfter = 0;                       // steps since the end of the battle
    bool mHasGathered = false, mHasCalled = false;
    bool mIsOver = false;
    comms::BattleState mState;  // the same object for all clients, reused for each step
};

// All running battles, and what they bring to players. Network's thread.
class Battles {
public:
    explicit Battles(ServerCore& core) : mCore(core) {}
    // Recordings are kept in the folder of the web server, if there is one.
    [[nodiscard]] bool Load(const std::string& definitions, const std::string& webFolder, std::string& problem);
    RunningBattle& Make(RunningBattle::Setting setting);
    RunningBattle* Find(std::string_view id);  // also finds battles that have just ended
    void Clear() { mBattles.clear(); }

    // ---- Players' own ----

    void Begin(Player& player);  // begins the battles that an order or a raid has announced
    // The addresses of the player's running battles, for a client that has just signed in.
    std::string Lines(const Player& player);
    // The player's fleet joins a running battle, and the client is told its address.
    void Help(Player& player, const Fight& fight, int fleet);

    // ---- For the folders above ----

    std::function<void(Player& player)> OnAttack;  // called before the battle, when the player attacks a captain
    // Called when the battle of a fleet away from its base has begun.
    std::function<void(const Player& player, const Fight& fight)> OnBegin;
    // Called after the battle's result has been applied to the base.
    std::function<void(Player& player, const Fight& fight, const battle::Battle& battle)> OnEnd;
private:
    void End(Player& player, RunningBattle& battle);
    void Defend(Player& player, RunningBattle& battle);
    void BeginRaid(Player& player, RunningBattle& battle);
    void CallNeighbour(Player& player, const Fight& fight, battle::Battle& battle);
    static constexpr int FIRST = 501;
    ServerCore& mCore;
    battle::BattleDefinitions mBattleDefinitions;
    std::string mReplayFolder;
    std::list<RunningBattle> mBattles;
    int mNextId = FIRST;
};

}  // namespace qd::server
