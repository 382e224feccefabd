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

// One object on the map of a sector or planet, with its owner, position and activity. Its node is
// "instances.meta.MAP.ID". Kinds of objects that have no class of their own use this class. Subclasses handle further
// messages of the server. Main thread; any event handler may dispose the object.
class MetaObjectController : public ObjectController, public ISchedule {
protected:
    using Text = std::string_view;
public:
    static constexpr int OWNER_NONE = 1, LAST_OWNER_NOT_A_PLAYER = 999;
    static constexpr Text OWNER_NONE_STR = "1";
    static constexpr Text ACTIVITY_IDLE = "idle", ACTIVITY_MOVE = "move", ACTIVITY_WARP = "warp",
                          ACTIVITY_BATTLE = "battle", ACTIVITY_REMOVING = "removing";
    static constexpr Text ACTIVITY_BATTLE_STATE = "battle.state";
    static constexpr Text BATTLE_NONE = "none", BATTLE_PENDING = "pending", BATTLE_STARTING = "starting",
                          BATTLE_STARTED = "started";

    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line); }

    // The object's map, and the connection to the map's server. Both are null once the map is disposed. Code that uses
    // them then throws an exception, which only ends the handling of the current line from the server.
    Ref<MetaController> Controller() const;
    Ref<SectorGatewayConnection> Comms() const;
    int MapId() const;
    // The object's position as players see it in the chat: "MAP,X,Y".
    std::string ChatCoordinateString() const;

    // ---- Owner, alliance and relation ----

    const std::string& PlayerId() const { return mPlayerId; }
    int PlayerIdInt() const { return mPlayerIdInt; }  // 0: the id isn't a number
    void SetPlayerId(Text id);
    bool IsOwnedByLocalPlayer() const { return mIsOwnedByLocalPlayer; }
    bool IsOwnedByEnemyPlayer() const { return !mPlayerId.empty() && !mIsOwnedByLocalPlayer && !IsOwnedByNobody(); }
    // Players have ids from 1000 on. Smaller ids stand for owners who aren't players. The id 1 means that the object
    // has no owner.
    bool IsOwnedByNobody() const { return mPlayerId == OWNER_NONE_STR; }
    bool IsAIFleet() const { return !mPlayerId.empty() && mPlayerId.size() < 4; }
    bool IsOwnerNotAPlayer() const { return mPlayerIdInt > 0 && mPlayerIdInt <= LAST_OWNER_NOT_A_PLAYER; }

    const std::string& AllianceId() const { return mAlliance.Id; }
    const std::string& AllianceTag() const { return mAlliance.Tag; }
    void SetAlliance(const AllianceInfo& alliance);
    bool IsAlliedWithLocalPlayer() const;
    virtual int HomeSector() const { return -1; }  // the sector of the owner's base; -1: not known
    // the relation between the player's alliance and the owner's alliance
    AllianceStance Relation() const { return mRelation; }
    void SetRelation(AllianceStance stance);

    // ---- Properties ----

    Mirrored<int> Level{*this, "level"};
    virtual int PlayerLevel() const { return Level.Get(); }
    virtual std::string PlayerName() const { return {}; }
    int PlayerVIPRank() const { return Node().GetValueOrElse("vipRank.rank", 0); }
    // After a battle with another player, the owner can't be attacked by other players for a while. These functions
    // return how long this lasts.
    int PvpBlockingDuration() const { return mPvpBlockingDuration; }  // seconds in all
    float PvpBlockingTimeLeft() const;                                // seconds that are left
    virtual bool UsePVPGatingRules() const { return false; }
    virtual bool IsRecallLock() const { return false; }
    // Whether this is a fleet or a player's base. Attacks on these are battles that the player can watch.
    virtual bool IsWarship() const { return false; }
    // writes a timer to "timer" of the object's node; 0 removes the timer
    void SetTimer(float seconds, double completed = 0);
    // Stops the timer when it has run for this many seconds.
    void SetMaxElapsedTimer(float seconds) { mTimer.HoldAt(seconds); }
    // The seconds that the map shows beside the object; -1: it has no timer.
    virtual float RemainingTime() const { return mTimer.IsRunning() ? mTimer.Remaining() : -1; }
    float Health() const { return mHealth; }  // from 0 to 1
    void SetHealth(float health);
    int Score() const { return mScore; }
    void SetScore(int score);
    void UpdateLeaderBoardScoreContext() const;  // writes how many medals a victory over this object would bring
    // Whether the server has sent the values that never change.
    bool ConstVarsLoaded() const { return mConstVarsLoaded; }
    void SetConstVarsLoaded();

    // ---- Position and activity ----

    // Where the object is in this frame. Moving objects override this function and calculate their position.
    virtual Vector2 Pos() const { return mPos; }
    virtual void SetPos(Vector2 pos);
    virtual float DisplayRotation() const { return 0; }  // the direction in which the object is shown, in degrees
    const std::string& ActivityState() const { return mActivityState; }
    void SetActivityState(Text state);

    const std::string& BattleId() const { return mBattleId; }  // empty: the object isn't in a battle
    const std::string& BattleServerID() const { return mBattleServerId; }
    bool IsBaseBattle() const { return mIsBaseBattle; }
    bool IsLeader() const { return mIsLeader; }
    bool IsInBattle() const { return !mBattleId.empty(); }
    bool IsInCoopBattle() const;
    int FreeBattleSlots() const;

    // Whether the object moves by itself. In this case, `OnPosChanged` is raised once a frame.
    virtual bool IsMoving() const { return false; }
    void RegisterForUpdate();
    void UnRegisterForUpdate();
    bool OnUpdate(float deltaTime) override;
    void OnDone() override { mIsRegisteredForUpdate = false; }

    // Called when the server has sent an object for which this one has waited. See
    // `MetaController::AddObjectDependencyPending`.
    virtual void ProcessPendingDependency(MetaObjectController& /*object*/) {}

    Event<MetaObjectController&> OnConstVarsLoaded;
    Event<Vector2> OnPosChanged;
    Event<Text> OnRemove;  // raised before the object is disposed; the value is the server's reason
    Event<Text, Text> OnActivityStateChanged;
    Event<float> OnHealthChanged;
    Event<Text> OnBattleStateChange;
    Event<> OnUpdateRelation;  // also raised when the owner has become a friend or foe of the player
    Event<Text> OnPlayerIdSet;

protected:
    void SetVIPRank(Text rank);  // the VIP rank of the object's owner; empty: none
    struct NewBattle {
        Text Id, ServerId;
        float SecondsToStart = 0;
        bool IsBaseBattle = false, IsLeader = false;
    };
    virtual void ResponseOnRemove(Text reason);
    virtual void ResponseOnBattle(Text battleId);  // a battle with this object will begin soon
    // the battle has begun, and other players can join it
    virtual void ResponseOnBattleCreated(const NewBattle& battle);
    virtual void ResponseOnBattleCancelled() { LeaveBattle(); }
    virtual void ResponseOnBattleResolved(Text /*result*/) { LeaveBattle(); }
    void FireBattleStateChangeEvent(Text state);
private:
    static constexpr Logger log = Log::GetLoggerForClass<MetaObjectController>();
    static const LineTable<MetaObjectController> LINES;
    void ResponseOnInstanceMoved(LineSubject, int x, int y) { SetPos({x, y}); }
    void ResponseOnRemoveLine(LineSubject, std::optional<Text> reason) { ResponseOnRemove(reason.value_or("Unknown")); }
    void ResponseOnAttributes(LineSubject) {}  // only some subclasses need the values in this message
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
