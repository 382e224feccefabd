#pragma once
#include "Game/Controllers/Meta/FleetMotion.h"
#include "Game/Controllers/Meta/MetaObjectController.h"

namespace qd {

class MetaMarketController;

enum class PeaceState { Peace, Combat };  // whether one of the player's fleets is about to fight

// A fleet on a map: the player's own, one of another player, or one of the game. Its position is worked out when it is
// asked for. Its name and kind change with the server's lines. Main thread; any event may dispose it.
class MetaFleetController : public MetaObjectController {
public:
    static constexpr int IRSEC_STATE_PASSIVE = 0, IRSEC_STATE_PATROL = 1, IRSEC_STATE_AGGRESSIVE = 2,
                         IRSEC_STATE_ATTACK = 3;
    static constexpr int IRSEC_VOICE_ACTOR = 13, FLAGSHIP_VOICE_ACTOR = 14;

    void Init() override;
    bool Dispatch(Tokens line) override;

    // ---- Which one it is ----

    int FleetId() const { return mFleetId; }  // its number among the fleets of its owner
    std::string EscortIdentifier() const { return PlayerId() + ":" + ToText(mFleetId); }
    int PlayerLevel() const override { return mPlayerLevel; }
    std::string PlayerName() const override { return mPlayerName; }
    int HomeSector() const override { return mHomeSector; }
    const std::string& FleetTemplate() const { return mFleetTemplate; }  // "p" for fleets of players
    bool IsPeakFleet() const { return !mActivityTemplate.empty(); }      // a target of an activity
    std::string FleetMissionType() const;                                // "_" without one
    std::string FleetTags() const;                                       // "elite;ore": what it can be found by
    int MatchAllFleetTags(std::span<const Text> tags) const;             // how many of these tags it has
    bool FleetControllerReady() const { return mIsReady; }               // the server has sent all data of the fleet
    void OnFleetTemplateLoaded(Text fleetTemplate);  // called when the definition of its template has come

    // ---- How it looks and sounds ----

    Text FleetType() const { return mFleetType; }  // see `FleetKind`
    std::string GetContextMenuTag() const override { return std::string(mContextMenuType); }
    Text GetCurrentContextMenuState() const override;
    Text FleetDescriptorURL() const { return mLook; }    // the ending of the name of its look
    std::string GetFlagshipOverrideURL(Text url) const;  // the look of its flagship, or `url` if that has none
    Text GetSizeCategory() const;
    bool HasAudioProperty(Text key, Text value) const override;
    int VoiceActor = 1;
    void GetInfo(std::string& text) const override;

    // ---- Where it is ----

    Vector2 Pos() const override;
    Vector2 PosIn(float seconds) const;  // where it will be then if it keeps its course
    void SetPos(Vector2 pos) override;
    float DisplayRotation() const override;
    bool IsMoving() const override;
    bool OnUpdate(float deltaTime) override;
    Vector2 EndPos() const { return mMotion.End(); }  // the end of its flight
    bool FliesHome() const;                           // whether it flies to the base of the player
    Mirrored<int> WarpDest{*this, "warpDest"};        // the map to which it is about to warp; 0 without one
    bool IsRecallLock() const override { return mRecallWait.IsRunning(); }

    // ---- What it has ----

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
    const Context* HasAbility(Text name) const;          // the component that gives it; null without it
    bool ForcedRecall() const { return mForcedRecall; }  // it must go home, as its alliance's flagship can't stay
    const std::string& ModifierCache() const { return mModifierCache; }

    // ---- What it does ----

    bool IsWarship() const override { return true; }
    bool IsAvailableForInteraction() const {
        return Health() > 0 && ActivityState() != ACTIVITY_BATTLE && ActivityState() != ACTIVITY_WARP;
    }
    bool IsActiveForJump() const {
        return Health() > 0 && ActivityState() != ACTIVITY_BATTLE && !IsEscortPinned() && !mForcedRecall;
    }
    bool IsSelected() const { return mIsSelected; }
    void SetIsSelected(bool isSelected);
    const std::string& TargetId() const { return mTargetId; }  // the last target, also after it was given up
    // null without a target, or while the map doesn't have that object yet
    MetaObjectController* Target() const;
    // 3: the fleet escorts another one, or is escorted
    int EscortState() const { return Node().GetValueOrElse("escort.state", 0); }
    bool IsEscortTarget() const { return Node().GetValueOrElse("escort.isTarget", 0) == 1; }
    bool IsEscortPinned() const {
        return EscortState() == 3 && IsEscortTarget() && Node().GetValueOrElse("escortPinned", 0) == 1;
    }
    bool IsGuardingBase() const { return Node().GetValueOrElse("guardBase", "0") != "0"; }
    int AggressionState() const { return Node().GetValueOrElse("aggressionState", -1); }
    std::string AggressionTarget() const { return Node().GetValueOrElse("aggressionTarget", ""); }
    bool IsThief() const { return Node().GetValueOrElse("thief", 0) == 1; }  // it carries stolen cargo
    bool IsBlitzable() const { return Node().GetValueOrElse("isBlitzable", 0) == 1; }
    // whether cargo can be stolen; if not, the cargo of each wreck is for everybody
    static bool AreThereThieves();
    bool IsShared() const { return mIsSharedCargo; }  // a wreck whose cargo is for everybody
    const std::string& DestroyerPlayerId() const { return mDestroyerPlayerId; }
    const AllianceInfo& DestroyerAlliance() const { return mDestroyerAlliance; }
    void RequestShareCargo() const;

    // Whether it is in a warp that can't be stopped any more.
    bool IsBeyondRecall() const { return mIsWarpUninterruptable && ActivityState() == ACTIVITY_WARP; }
    bool IsDockedToBlackMarket() const { return Node().GetValueOrElse("blackMarketDock", 0) != 0; }
    std::string DockedMarketType() const { return Node().GetValueOrElse("blackMarketType", ""); }
    MetaMarketController* GetAttachedBlackedMarket() const;  // null while it is docked at none
    void RequestLeaveBlackMarket() const;

    // Whether several players may fight together against this fleet.
    bool IsCoopFleet() const { return Node().GetValueOrElse("fleetTemplate.maxAssistingPlayers", 0) > 0; }

    // ---- What it tells ----

    Event<> OnTold;  // the server has sent a line about the fleet
    // `OnFleetStatusUpdate`: it may warp or jump again.
    Event<> OnNameAttrSet, OnVIPRankSet, OnBlitzSet, OnFleetStatusUpdate;
    Event<Vector2, Vector2> OnMove;  // from where, and to where
    Event<> OnTarget;
    Event<bool> OnSelect;
    Event<int, int> OnCargoCapacityChanged;
    Event<float> OnFlagShipHealthChanged;
    Event<> OnMetaRepairCompleted;
    Event<bool> OnFlagshipFleetForceRecall, OnThiefStateChange, OnDockedToBlackMarket;
    Event<int> OnEscortStateChange, OnFreeBattleSlotsChanged;
    Event<Text> OnGuardBase, OnModifiersRecieved;
    Event<int, int, Text> OnAggressionStateChange;  // the old state, the new one, and whom it is aimed at
    // only for the player's own fleets: the new state, and in how many seconds it begins
    Event<PeaceState, float> OnPeaceStateChange;
    Event<> OnPlayFleetSelect, OnPlayFleetDefeated, OnPlayShareCargo, OnPlayFlagshipEscortFull;  // sounds

protected:
    void ResponseOnBattle(Text battleId) override;
    void ResponseOnBattleCreated(const NewBattle& battle) override;
    void ResponseOnBattleCancelled() override;
    void ResponseOnBattleResolved(Text result) override;
    void ProcessPendingDependency(MetaObjectController& object) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<MetaFleetController>();
    static const LineTable<MetaFleetController> LINES;

    // Which one it is: `MetaFleetController.cpp`.
    void ResponseOnConstAttr(LineSubject, Text player, int fleetId, SkippedToken, Text homePlanet, Text fleetTemplate,
        std::optional<Text> activity, std::optional<Text> tags);
    void ResponseOnVarAttr(LineSubject, float health, int cargo, int capacity, int score, float flagshipHealth);
    void ResponseOnNameAttr(LineSubject, Text name, int level, Text player, int playerLevel, AllianceInfo alliance,
        Text captaincy, Text vipRank);
    void ResponseOnFlagship(LineSubject, Text flagship, Text ability);
    void ResponseOnModifiers(LineSubject, Text modifiers);
    void ResponseOnInitialPropertiesCompleted();
    void OnAllDataRecieved();
    void Classify();
    void UpdateForcedRecall();
    std::string Label();
    void OnBattleParticipantChange(Context& /*battle*/) { OnFreeBattleSlotsChanged.Raise(FreeBattleSlots()); }

    // Its ways: `MetaFleetMoves.cpp`.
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
    void EndWay();
    void StayWhereItIs();
    void DriftIfWreck();
    void ResetState();
    void CalculateCanJump() const;

    // Its dealings with others: `MetaFleetDeeds.cpp`.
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
    Text mFleetType, mContextMenuType, mLook;  // views of constants
    Flagship mFlagship;
    bool mEndRecieved = false, mFleetTemplateLoaded = false, mIsReady = false, mForcedRecall = false,
         mIsSelected = false, mIsSharedCargo = false;
    bool mHasCaptain = true;        // its owner is a captain of their alliance
    bool mIsTargetPending = false;  // the map doesn't have the target yet
    bool mIsWarpUninterruptable = false;
    bool mHasNewName = false;  // the next line repeats the cargo, so nothing was collected
};

}  // namespace qd
