#pragma once
#include "LocalServer/Fights/Recording.h"
#include "LocalServer/Fights/Snapshots.h"
#include "LocalServer/World/ServerCore.h"
#include "Platform/Net/Network.h"
#include <list>

namespace qd::server {

// Who is there while a battle goes on, to fight or to watch.
class BattleClient {
public:
    virtual void Send(const comms::BattleState& state) = 0;
    virtual int Player() const = 0;
    virtual bool IsWatching() const = 0;
    virtual void WriteWatcher(comms::SpectatorState& state, bool isHere) const = 0;
    virtual void End() = 0;  // the battle is no more
protected:
    ~BattleClient() = default;
};

// A battle that goes on by itself and is told to all who are there. Network's thread.
class RunningBattle {
public:
    struct Setting {
        int Id = 0;
        uint64_t Seed = 0;
        int MapId = 0;
        Vector2 Middle{};  // of the battle, on that map
        // Called once, before anybody sees it: who defends a base is known only then.
        std::function<void(RunningBattle& battle)> OnGather = {};
        // Called once, after its first step: clients hear of who joins then.
        std::function<void(RunningBattle& battle)> OnBegin = {};
        std::function<void(RunningBattle& battle)> OnEnd = {};  // once, before its players read the report
        // Called once, when the battle has gone on for a while: others may come to help.
        std::function<void(RunningBattle& battle)> OnCall = {};
        std::string ReplayFolder = {};
    };
    RunningBattle(const battle::BattleDefinitions& battleDefinitions, Setting setting);
    ~RunningBattle();

    battle::Battle Fight;  // fleets join before it begins
    void Begin(double inSeconds);
    void Finish();               // at once: players can only watch its recording
    double SecondsLeft() const;  // until it begins
    // How a player finds it, and is known there: "501|TOKEN". Who has no fleet in it may watch.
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
    void Gather();  // from then on it is known who fights; the others watch
    void Enter(BattleClient& client);
    void Leave(BattleClient& client);
    bool IsLedBy(int player) const;  // on any of their connections
    const Vector2& Middle() const { return mSetting.Middle; }
private:
    void Step();
    void Advance();  // by one step, both the battle and `mState`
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
    static constexpr int LAST_SIGHT = 5;  // steps, in which one sees the last ship burn
    int mAfter = 0;                       // steps since its end
    bool mHasGathered = false, mHasCalled = false;
    bool mIsOver = false;
    comms::BattleState mState;  // the same for all clients, and used again for each step
};

// All battles that go on, and what they are to players. Network's thread.
class Battles {
public:
    explicit Battles(ServerCore& core) : mCore(core) {}
    // Recordings are kept below the folder of the web server, if there is one.
    [[nodiscard]] bool Load(const std::string& definitions, const std::string& webFolder, std::string& problem);
    RunningBattle& Make(RunningBattle::Setting setting);
    RunningBattle* Find(std::string_view id);  // also one that has just ended
    void Clear() { mBattles.clear(); }

    // ---- Players' own ----

    void Begin(Player& player);               // begins the battles that an order or raiders have announced
    std::string Lines(const Player& player);  // for a client that has just seen the base: where one is going on
    // The player's fleet joins a battle that goes on, and its client is led there.
    void Help(Player& player, const Fight& fight, int fleet);

    // ---- For the folders above ----

    std::function<void(Player& player)> OnAttack;  // the player attacks a captain; the battle is about to begin
    // The battle of a fleet that is out has begun.
    std::function<void(const Player& player, const Fight& fight)> OnBegin;
    // The base has the result by then.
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
