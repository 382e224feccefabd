#pragma once
#include "Game/Controllers/Meta/FleetMotion.h"
#include "Game/Controllers/Meta/MetaObjectController.h"

namespace qd {

class MetaMarketController;

enum class PeaceState { Peace, Combat };  // what one of the player's fleets is about to do

// A fleet on a map: the player's own, those of other players, and those of the game. Its motion is worked out when
// somebody asks; what it is called and counts as changes with the server's lines. Main thread; any event may dispose
// it.
class MetaFleetController : public MetaObjectController {
public:
    static constexpr int IRSEC_STATE_PASSIVE = 0, IRSEC_STATE_PATROL = 1, IRSEC_STATE_AGGRESSIVE = 2,
                         IRSEC_STATE_ATTACK = 3;
    static constexpr int IRSEC_VOICE_ACTOR = 13, FLAGSHIP_VOICE_ACTOR = 14;

    void Init() override;
    bool Dispatch(Tokens line) override;

    // ---- Which one it is ----

    int FleetId() const { return mFleetId; }  // among those of its owner
    std::string EscortIdentifier() const { return PlayerId() + ":" + ToText(mFleetId); }
    int PlayerLevel() const override { return mPlayerLevel; }
    std::string PlayerName() const override { return mPlayerName; }
    int HomeSector() const override { return mHomeSector; }
    const std::string& FleetTemplate() const { return mFleetTemplate; }  // "p" for a player's
    bool IsPeakFleet() const { return !mActivityTemplate.empty(); }      // of an activity
    std::string FleetMissionType() const;                                // "_" without one
    std::string FleetTags() const;                                       // "elite;ore": what it can be found by
    int MatchAllFleetTags(std::span<const Text> tags) const;             // how many of these it has
    bool FleetControllerReady() const { return mIsReady; }  // the server has told all that belongs to a new one
    void OnFleetTemplateLoaded(Text fleetTemplate);         // its definition is there

    // ---- How it looks and sounds ----

    Text FleetType() const { return mFleetType; }  // see `FleetKind`
    std::string GetContextMenuTag() const override { return std::string(mContextMenuType); }
    Text GetCurrentContextMenuState() const override;
    Text FleetDescriptorURL() const { return mLook; }    // what the name of its look ends with
    std::string GetFlagshipOverrideURL(Text url) const;  // the look of its flagship, else this one
    Text GetSizeCategory() const;
    bool HasAudioProperty(Text key, Text value) const override;
    int VoiceActor = 1;
    void GetInfo(std::string& text) const override;

    // ---- Where it is ----

    Vector2 Pos() const override;
    Vector2 PosIn(float seconds) const;  // if it goes on as it does
    void SetPos(Vector2 pos) override;
    float DisplayRotation() const override;
    bool IsMoving() const override;
    bool OnUpdate(float deltaTime) override;
    Vector2 EndPos() const { return mMotion.End(); }  // where it flies
    bool FliesHome() const;                           // to the base of the player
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
    bool ForcedRecall() const { return mForcedRecall; }  // its alliance's flagship can't stay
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
    const std::string& TargetId() const { return mTargetId; }  // the last one
    MetaObjectController* Target() const;                      // null once it has none, and until that one is known
    // 3: it escorts another one, or is escorted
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
    static bool AreThereThieves();                    // else each wreck's cargo is for everybody
    bool IsShared() const { return mIsSharedCargo; }  // a wreck whose cargo is for everybody
    const std::string& DestroyerPlayerId() const { return mDestroyerPlayerId; }
    const AllianceInfo& DestroyerAlliance() const { return mDestroyerAlliance; }
    void RequestShareCargo() const;

    // It is in a warp that nothing stops any more.
    bool IsBeyondRecall() const { return mIsWarpUninterruptable && ActivityState() == ACTIVITY_WARP; }
    bool IsDockedToBlackMarket() const { return Node().GetValueOrElse("blackMarketDock", 0) != 0; }
    std::string DockedMarketType() const { return Node().GetValueOrElse("blackMarketType", ""); }
    MetaMarketController* GetAttachedBlackedMarket() const;  // null while it is docked at none
    void RequestLeaveBlackMarket() const;

    // Battles that several players may join.
    bool IsCoopFleet() const { return Node().GetValueOrElse("fleetTemplate.maxAssistingPlayers", 0) > 0; }

    // ---- What it tells ----

    Event<> OnTold;  // the server has told something of it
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
    Event<int, int, Text> OnAggressionStateChange;  // the old and the new one, and at whom it is aimed
    Event<PeaceState, float> OnPeaceStateChange;    // only of the player's own; to be applied after so many seconds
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
    Text mFleetType, mContextMenuType, mLook;  // they point to constants
    Flagship mFlagship;
    bool mEndRecieved = false, mFleetTemplateLoaded = false, mIsReady = false, mForcedRecall = false,
         mIsSelected = false, mIsSharedCargo = false;
    bool mHasCaptain = true;        // its owner is a captain of their alliance
    bool mIsTargetPending = false;  // the server hasn't told of that object yet
    bool mIsWarpUninterruptable = false;
    bool mHasNewName = false;  // the cargo in the next line isn't newly collected
};

}  // namespace qd
