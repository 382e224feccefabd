#pragma once
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/Mirrored.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Utils/AllianceInfo.h"
#include "Lib/Engine/Event/ISchedule.h"
#include "Platform/Math/Vector.h"

namespace qd {

class MetaController;
class SectorGatewayConnection;

// One object on the map of a sector or planet: its owner, position and activity. Its node is "instances.meta.MAP.ID".
// Kinds of objects without a class of their own use this class. A subclass has a table of the lines that only it
// handles. Its values change when a line arrives, not in each frame. Main thread; the handler of any event may dispose
// it.
class MetaObjectController : public ObjectController, public ISchedule {
protected:
    using Text = std::string_view;
public:
    static constexpr int OWNER_NONE = 1, LAST_OWNER_NOT_PLAYING = 999;
    static constexpr Text OWNER_NONE_STR = "1";
    static constexpr Text ACTIVITY_IDLE = "idle", ACTIVITY_MOVE = "move", ACTIVITY_WARP = "warp",
                          ACTIVITY_BATTLE = "battle", ACTIVITY_REMOVING = "removing";
    static constexpr Text ACTIVITY_BATTLE_STATE = "battle.state";
    static constexpr Text BATTLE_NONE = "none", BATTLE_PENDING = "pending", BATTLE_STARTING = "starting",
                          BATTLE_STARTED = "started";

    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line); }

    // The object's map, and the connection to the map's server. Both are null once the map is disposed. Using them then
    // throws an exception, and only the current line is lost.
    Ref<MetaController> Controller() const;
    Ref<SectorGatewayConnection> Comms() const;
    int MapId() const;
    // the object's position as "MAP,X,Y", with the coordinates that players see
    std::string ChatCoordinateString() const;

    // ---- Owner, alliance and relation ----

    const std::string& PlayerId() const { return mPlayerId; }
    int PlayerIdInt() const { return mPlayerIdInt; }  // 0 if the id isn't a number
    void SetPlayerId(Text id);
    bool IsOwnedByLocalPlayer() const { return mIsOwnedByLocalPlayer; }
    bool IsOwnedByEnemyPlayer() const { return !mPlayerId.empty() && !mIsOwnedByLocalPlayer && !IsOwnedByNobody(); }
    // Three ways to find out that no player owns the object. Different rules of the game use different ones.
    bool IsOwnedByNobody() const { return mPlayerId == OWNER_NONE_STR; }
    bool IsAIFleet() const { return !mPlayerId.empty() && mPlayerId.size() < 4; }
    bool IsOwnedByNoPlayer() const { return mPlayerIdInt > 0 && mPlayerIdInt <= LAST_OWNER_NOT_PLAYING; }

    const std::string& AllianceId() const { return mAlliance.Id; }
    const std::string& AllianceTag() const { return mAlliance.Tag; }
    void SetAlliance(const AllianceInfo& alliance);  // sets the alliance of the object's owner
    bool IsAlliedWithLocalPlayer() const;
    virtual int HomeSector() const { return -1; }          // the sector of the owner's base; -1 if it isn't known
    AllianceStance Relation() const { return mRelation; }  // how the player's alliance regards the owner's alliance
    void SetRelation(AllianceStance stance);

    // ---- What it is ----

    Mirrored<int> Level{*this, "level"};
    virtual int PlayerLevel() const { return Level.Get(); }
    virtual std::string PlayerName() const { return {}; }
    int PlayerVIPRank() const { return Node().GetValueOrElse("vipRank.rank", 0); }
    // For how long other players can't attack the owner, who has just fought a player.
    int PvpBlockingDuration() const { return mPvpBlockingDuration; }  // seconds
    float PvpBlockingTimeLeft() const;                                // the remaining seconds
    virtual bool UsePVPGatingRules() const { return false; }
    virtual bool IsRecallLock() const { return false; }
    // Whether this is a fleet or a player's base. These can only be attacked in a battle.
    virtual bool IsWarship() const { return false; }
    void SetTimer(float seconds, double completed = 0);  // shows a timer at "timer" of the node; 0 removes it
    // lets the tutorial stop the timer at a certain time
    void SetMaxElapsedTimer(float seconds) { mTimer.HoldAt(seconds); }
    // The remaining seconds that the map shows beside the object. -1 if it has no timer.
    virtual float RemainingTime() const { return mTimer.IsRunning() ? mTimer.Remaining() : -1; }
    float Health() const { return mHealth; }  // from 0 to 1
    void SetHealth(float health);
    int Score() const { return mScore; }
    void SetScore(int score);
    void UpdateLeaderBoardScoreContext() const;  // writes the points that a victory over this object would bring
    // Whether the server has sent the line "ac", with the values that never change.
    bool ConstVarsLoaded() const { return mConstVarsLoaded; }
    void SetConstVarsLoaded();

    // ---- Where it is and what it does ----

    // The object's position in this frame. Objects that move by themselves calculate it on request.
    virtual Vector2 Pos() const { return mPos; }
    virtual void SetPos(Vector2 pos);
    virtual float DisplayRotation() const { return 0; }  // degrees, as the view needs them
    const std::string& ActivityState() const { return mActivityState; }
    void SetActivityState(Text state);

    const std::string& BattleId() const { return mBattleId; }  // empty while the object isn't in a battle
    const std::string& BattleServerID() const { return mBattleServerId; }
    bool IsBaseBattle() const { return mIsBaseBattle; }
    bool IsLeader() const { return mIsLeader; }
    bool IsInBattle() const { return !mBattleId.empty(); }
    bool IsInCoopBattle() const;
    int FreeBattleSlots() const;  // how many fleets may still join the object's battle

    // Whether the object moves by itself. If so, `OnPosChanged` is raised once a frame.
    virtual bool IsMoving() const { return false; }
    void RegisterForUpdate();
    void UnRegisterForUpdate();
    bool OnUpdate(float deltaTime) override;
    void OnDone() override { mIsRegisteredForUpdate = false; }

    // Called when the object exists for which this one waits. See `MetaController::AddObjectDependencyPending`.
    virtual void ProcessPendingDependency(MetaObjectController& /*object*/) {}

    Event<MetaObjectController&> OnConstVarsLoaded;
    Event<Vector2> OnPosChanged;
    Event<Text> OnRemove;                      // raised before the object is disposed; the value is the reason
    Event<Text, Text> OnActivityStateChanged;  // the old state and the new one
    Event<float> OnHealthChanged;
    Event<Text> OnBattleStateChange;
    Event<> OnUpdateRelation;  // also raised when the owner has become a friend or a foe
    Event<Text> OnPlayerIdSet;

protected:
    void SetVIPRank(Text rank);  // sets the owner's rank as a regular customer; empty if they have none
    struct NewBattle {
        Text Id, ServerId;
        float SecondsToStart = 0;
        bool IsBaseBattle = false, IsLeader = false;
    };
    virtual void ResponseOnRemove(Text reason);
    virtual void ResponseOnBattle(Text battleId);                   // a battle with this object is about to begin
    virtual void ResponseOnBattleCreated(const NewBattle& battle);  // the battle has begun, and others may join it
    virtual void ResponseOnBattleCancelled() { LeaveBattle(); }
    virtual void ResponseOnBattleResolved(Text /*result*/) { LeaveBattle(); }
    void FireBattleStateChangeEvent(Text state);
private:
    static constexpr Logger log = Log::GetLoggerForClass<MetaObjectController>();
    static const LineTable<MetaObjectController> LINES;
    void ResponseOnInstanceMoved(LineSubject, int x, int y) { SetPos({x, y}); }
    void ResponseOnRemoveLine(LineSubject, std::optional<Text> reason) { ResponseOnRemove(reason.value_or("Unknown")); }
    void ResponseOnAttributes() {}  // subclasses that need these values read the line themselves
    void ResponseOnBattleLine(LineSubject, Text battleId) { ResponseOnBattle(battleId); }
    void ResponseOnBattleCreatedLine(LineSubject, Text battleId, Text serverId, float seconds, int isBaseBattle,
        SkippedToken, SkippedToken, int isLeader) {
        ResponseOnBattleCreated({battleId, serverId, seconds, isBaseBattle == 1, isLeader == 1});
    }
    void ResponseOnBattleCancelledLine(LineSubject, Text /*battleId*/) { ResponseOnBattleCancelled(); }
    void ResponseOnBattleResolvedLine(LineSubject, Text /*battleId*/, Text result) { ResponseOnBattleResolved(result); }
    void ResponseOnPvpInfo(LineSubject, int duration, float timeLeft);
    void ResponseOnScoreChanged(LineSubject, std::optional<int> score) {
        if (score) SetScore(*score);
    }
    void ResponseOnBattleAssistanceResult(LineSubject, SkippedToken, Text result, Text player);
    void ResponseOnCanAssistResult(LineSubject, SkippedToken, int result);
    void OnAllianceChanged(Text allianceId);
    void OnPlayerChanged(Text playerId);
    void LeaveBattle();

    std::string mPlayerId, mActivityState, mBattleId, mBattleServerId;
    Countdown mTimer{*this, "timer"};
    AllianceInfo mAlliance;
    AllianceStance mRelation = AllianceStance::NEUTRAL;
    Vector2 mPos{};
    float mHealth = 1;
    double mPvpBlockingEnd = 0;
    int mPlayerIdInt = -1, mScore = 0, mPvpBlockingDuration = 0;
    bool mIsOwnedByLocalPlayer = false, mConstVarsLoaded = false, mIsBaseBattle = false, mIsLeader = false,
         mIsRegisteredForUpdate = false;
};

}  // namespace qd
