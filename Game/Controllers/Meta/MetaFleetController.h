#pragma once
#include "Game/Controllers/Meta/FleetMotion.h"
#include "Game/Controllers/Meta/MetaObjectController.h"

namespace qd {

class MetaMarketController;

enum class PeaceState { Peace, Combat };  // whether a fleet of the player is about to fight

// A fleet on a map. It may belong to this player, to another player, or to the game itself. Main thread; any event
// handler may dispose it.
class MetaFleetController : public MetaObjectController {
public:
    static constexpr int IRSEC_STATE_PASSIVE = 0, IRSEC_STATE_PATROL = 1, IRSEC_STATE_AGGRESSIVE = 2,
                         IRSEC_STATE_ATTACK = 3;
    static constexpr int IRSEC_VOICE_ACTOR = 13, FLAGSHIP_VOICE_ACTOR = 14;

    void Init() override;
    bool Dispatch(Tokens line) override;

    // ---- Identity ----

    int FleetId() const { return mFleetId; }  // the number that the fleet has among its owner's fleets
    std::string EscortIdentifier() const { return PlayerId() + ":" + ToText(mFleetId); }
    int PlayerLevel() const override { return mPlayerLevel; }
    std::string PlayerName() const override { return mPlayerName; }
    int HomeSector() const override { return mHomeSector; }
    // the fleet's definition; "p" for fleets of players
    const std::string& FleetTemplate() const { return mFleetTemplate; }
    bool IsPeakFleet() const { return !mActivityTemplate.empty(); }  // the fleet belongs to an event
    std::string FleetMissionType() const;                            // "_": the fleet belongs to no mission
    std::string FleetTags() const;  // a list such as "elite;ore"; players can search for fleets by these words
    int MatchAllFleetTags(std::span<const Text> tags) const;
    bool FleetControllerReady() const { return mIsReady; }  // the server has sent the whole fleet
    // Call it when the client has the fleet's definition.
    void OnFleetTemplateLoaded(Text fleetTemplate);

    // ---- Looks and sounds ----

    Text FleetType() const { return mFleetType; }  // one of the names in `FleetKind`
    std::string GetContextMenuTag() const override { return std::string(mContextMenuType); }
    Text GetCurrentContextMenuState() const override;
    // The fleet's look, such as "_enemy". This is the end of a file's name. Empty for the usual look.
    Text FleetDescriptorURL() const { return mLook; }
    // The looks of the fleet's flagship. If the flagship has none of its own, returns `url`.
    std::string GetFlagshipOverrideURL(Text url) const;
    Text GetSizeCategory() const;
    bool HasAudioProperty(Text key, Text value) const override;
    int VoiceActor = 1;
    void GetInfo(std::string& text) const override;

    // ---- Position ----

    Vector2 Pos() const override;
    Vector2 PosIn(float seconds) const;  // where the fleet will be in `seconds` if it doesn't change its course
    void SetPos(Vector2 pos) override;
    float DisplayRotation() const override;
    bool IsMoving() const override;
    bool OnUpdate(float deltaTime) override;
    Vector2 EndPos() const { return mMotion.End(); }
    bool FliesHome() const;
    Mirrored<int> WarpDest{*this, "warpDest"};  // the map to which the fleet is about to warp; 0: none
    bool IsRecallLock() const override { return mRecallWait.IsRunning(); }

    // ---- Equipment, cargo and abilities ----

    int Cargo() const { return mCargo; }
    int Capacity() const { return mCapacity; }
    float FlagShipHealth() const { return mFlagShipHealth; }
    bool HasDreadnought() const {
        return Node().GetValueOrElse("flagshipTypeRedirect.hullCategory", "") == "dreadnought";
    }
    struct Flagship {
        bool IsOfAlliance = false, RequiresCaptaincy = false, RequiresAllianceToLaunch = false;
        bool HasJumpAbility = false;
        int JumpSectorRange = 0, MaxEscorts = 1, MinEscortLevel = 0;
    };
    const Flagship& GetFlagship() const { return mFlagship; }
    bool HasAllianceFlagship() const { return mFlagship.IsOfAlliance; }
    // The part with this ability; null: the fleet doesn't have the ability.
    const Context* HasAbility(Text name) const;
    // Whether the fleet must return to the base. This only happens to fleets with an alliance's flagship.
    bool ForcedRecall() const { return mForcedRecall; }
    const std::string& ModifierCache() const { return mModifierCache; }

    // ---- Activity ----

    bool IsWarship() const override { return true; }
    bool IsAvailableForInteraction() const {
        return Health() > 0 && ActivityState() != ACTIVITY_BATTLE && ActivityState() != ACTIVITY_WARP;
    }
    bool IsActiveForJump() const {
        return Health() > 0 && ActivityState() != ACTIVITY_BATTLE && !IsEscortPinned() && !mForcedRecall;
    }
    bool IsSelected() const { return mIsSelected; }
    void SetIsSelected(bool isSelected);
    // The fleet's last target, even if the fleet no longer follows it.
    const std::string& TargetId() const { return mTargetId; }
    // Null if the fleet has no target, or if the server hasn't sent the target's object yet.
    MetaObjectController* Target() const;
    // 0: there is no escort. 3: the fleet escorts another fleet or is escorted itself; `IsEscortTarget` tells which.
    int EscortState() const { return Node().GetValueOrElse("escort.state", 0); }
    bool IsEscortTarget() const { return Node().GetValueOrElse("escort.isTarget", 0) == 1; }
    bool IsEscortPinned() const {
        return EscortState() == 3 && IsEscortTarget() && Node().GetValueOrElse("escortPinned", 0) == 1;
    }
    bool IsGuardingBase() const { return Node().GetValueOrElse("guardBase", "0") != "0"; }
    int AggressionState() const { return Node().GetValueOrElse("aggressionState", -1); }
    std::string AggressionTarget() const { return Node().GetValueOrElse("aggressionTarget", ""); }
    bool IsThief() const { return Node().GetValueOrElse("thief", 0) == 1; }  // the fleet carries stolen cargo
    bool IsBlitzable() const { return Node().GetValueOrElse("isBlitzable", 0) == 1; }
    // Whether taking cargo can make a fleet a thief. If not, all players may take the cargo of any destroyed fleet.
    static bool AreThereThieves();
    bool IsShared() const { return mIsSharedCargo; }  // a destroyed fleet whose cargo all players may take
    const std::string& DestroyerPlayerId() const { return mDestroyerPlayerId; }
    const AllianceInfo& DestroyerAlliance() const { return mDestroyerAlliance; }
    void RequestShareCargo() const;

    bool IsBeyondRecall() const { return mIsWarpUninterruptable && ActivityState() == ACTIVITY_WARP; }
    bool IsDockedToBlackMarket() const { return Node().GetValueOrElse("blackMarketDock", 0) != 0; }
    std::string DockedMarketType() const { return Node().GetValueOrElse("blackMarketType", ""); }
    MetaMarketController* GetAttachedBlackedMarket() const;  // null: the fleet isn't docked at a market
    void RequestLeaveBlackMarket() const;

    bool IsCoopFleet() const { return Node().GetValueOrElse("fleetTemplate.maxAssistingPlayers", 0) > 0; }

    // ---- Events ----

    Event<> OnLineReceived;
    // `OnFleetStatusUpdate` is raised when the fleet's wait after a warp or jump is over.
    Event<> OnNameAttrSet, OnVIPRankSet, OnBlitzSet, OnFleetStatusUpdate;
    Event<Vector2, Vector2> OnMove;
    Event<> OnTarget;
    Event<bool> OnSelect;
    Event<int, int> OnCargoCapacityChanged;
    Event<float> OnFlagShipHealthChanged;
    Event<> OnMetaRepairCompleted;
    Event<bool> OnFlagshipFleetForceRecall, OnThiefStateChange, OnDockedToBlackMarket;
    Event<int> OnEscortStateChange, OnFreeBattleSlotsChanged;
    Event<Text> OnGuardBase, OnModifiersRecieved;
    // the old and the new `AggressionState`, and the `AggressionTarget`
    Event<int, int, Text> OnAggressionStateChange;
    // Only for the player's own fleets: the new state, and the seconds until it begins.
    Event<PeaceState, float> OnPeaceStateChange;
    Event<> OnPlayFleetSelect, OnPlayFleetDefeated, OnPlayShareCargo, OnPlayFlagshipEscortFull;

protected:
    void ResponseOnBattle(Text battleId) override;
    void ResponseOnBattleCreated(const NewBattle& battle) override;
    void ResponseOnBattleCancelled() override;
    void ResponseOnBattleResolved(Text result) override;
    void ProcessPendingDependency(MetaObjectController& object) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<MetaFleetController>();
    static const LineTable<MetaFleetController> LINES;

    // Handlers for the server's lines about the fleet's properties, such as its owner, name and health. They are in
    // `MetaFleetController.cpp`.
    void ResponseOnConstAttr(LineSubject, Text player, int fleetId, SkippedToken, Text homePlanet, Text fleetTemplate,
        std::optional<Text> activity, std::optional<Text> tags);
    void ResponseOnVarAttr(LineSubject, float health, int cargo, int capacity, int score, float flagshipHealth);
    void ResponseOnNameAttr(LineSubject, Text name, int level, Text player, int playerLevel, AllianceInfo alliance,
        Text captaincy, Text vipRank);
    void ResponseOnFlagship(LineSubject, Text flagship, Text ability);
    void ResponseOnModifiers(LineSubject, Text modifiers);
    void ResponseOnInitialPropertiesCompleted(LineSubject);
    void OnAllDataRecieved();
    void Classify();
    void UpdateForcedRecall();
    std::string Label();
    void OnBattleParticipantChange(Context& /*battle*/) { OnFreeBattleSlotsChanged.Raise(FreeBattleSlots()); }

    // Handlers for the server's lines about flights and warps. They are in `MetaFleetMoves.cpp`.
    void ResponseOnFleetMoved(LineSubject, int x, int y, float facing);
    void ResponseOnFleetIdle(LineSubject, int x, int y, float facing);
    void ResponseOnInstanceMove(
        LineSubject, int x, int y, int endX, int endY, float progress, float duration, float orderTime);
    void ResponseOnInstanceIntercept(LineSubject, Text target, SkippedToken, int x, int y, int endX, int endY,
        float progress, float duration, float orderTime);
    void ResponseOnInstanceWarpOut(LineSubject, int destination, float progress, float duration, float orderTime,
        SkippedToken, int look, int isUninterruptable);
    void ResponseOnInstanceWarpWait(LineSubject, SkippedToken, SkippedToken, float orderTime);
    void ResponseOnInstanceWarpCooldown(LineSubject, float remaining, float duration) {
        CoolDown(mWarpCooldown, remaining, duration);
    }
    void ResponseOnInstanceJumpCooldown(LineSubject, float remaining, float duration) {
        CoolDown(mJumpCooldown, remaining, duration);
    }
    void ResponseOnInstanceRecallWait(LineSubject, float remaining, float duration);
    void SetMove(Vector2 from, Vector2 to, float progress, float seconds);
    void SetAggregateTime(float seconds);
    void CoolDown(Countdown& cooldown, float remaining, float duration);
    void OnCooldownOver() { OnFleetStatusUpdate.Raise(); }
    void OnPreWarpComplete() { WarpDest.Set(0); }
    void EndFlight();
    void StayWhereItIs();
    void DriftIfWreck();
    void ResetState();
    void CalculateCanJump() const;

    // Handlers for the server's lines about what the fleet does with other objects. They are in `MetaFleetActions.cpp`.
    void ResponseOnEscort(LineSubject, Text pair, int state);
    void ResponseOnEscortInformation(LineSubject, std::optional<int> remaining, std::optional<int> pinned);
    void ResponseOnInstanceGuardBase(LineSubject, Text base);
    void ResponseOnIRSECStatus(LineSubject, int state, Text target);
    void ResponseOnFleetDestroyed(LineSubject, Text destroyer, AllianceInfo alliance, int isShared);
    void ResponseOnThiefStateChanged(LineSubject, Text robbed);
    void ResponseOnBlackMarketDock(LineSubject, int market, Text type);
    void ResponseOnBlitzInfo(LineSubject, Text isBlitzable);
    void SetTarget(Text id);
    void PostSetTarget();
    void ForgetTarget();
    bool IsHostile(const MetaObjectController* target) const {
        return target && target->IsWarship() && target->PlayerId() != PlayerId();
    }
    bool IsEscorting(const MetaObjectController& target) const;
    void OnCompleteJoin();

    FleetMotion mMotion;
    Countdown mActivity{*this, "activity"}, mJoin{*this, "battle"}, mRecallWait{*this, "recallwait"},
        mWarpCooldown{*this, "warpcooldown"}, mJumpCooldown{*this, "jumpcooldown"};
    int mFleetId = 0, mHomeSector = -1, mPlayerLevel = 1, mCargo = 0, mCapacity = 0;
    float mFlagShipHealth = 0;
    std::string mFleetName, mPlayerName, mFleetTemplate, mActivityName, mActivityTemplate, mFleetTags, mModifierCache,
        mTargetId{OWNER_NONE_STR};
    std::string mDestroyerPlayerId;
    AllianceInfo mDestroyerAlliance;
    WeakRef<MetaObjectController> mTarget;
    Text mFleetType, mContextMenuType, mLook;  // each is a view of a constant text, which always exists
    Flagship mFlagship;
    bool mEndRecieved = false, mFleetTemplateLoaded = false, mIsReady = false, mForcedRecall = false,
         mIsSelected = false, mIsSharedCargo = false;
    bool mHasCaptain = true;        // the fleet's owner is a captain of their alliance
    bool mIsTargetPending = false;  // the server hasn't sent the target's object yet
    bool mIsWarpUninterruptable = false;
    // The server's next message about the fleet's cargo only repeats the old amount. So the cargo isn't shown as newly
    // collected.
    bool mWillRepeatCargo = false;
};

}  // namespace qd
