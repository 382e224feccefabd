// What fleets do with other objects: targets, fights, escorts, destroyed fleets and markets.
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Config.h"

namespace qd {

bool MetaFleetController::AreThereThieves() {
    return doors::RootView::FeatureState(GameFeatureController::FLAG_CARGO_THIEF) != 0;
}

void MetaFleetController::SetIsSelected(bool isSelected) {
    mIsSelected = isSelected;
    OnSelect.Raise(isSelected);
}

// ---- Targets ----

MetaObjectController* MetaFleetController::Target() const {
    MetaObjectController* target = mTarget.Hold().Get();
    return IsAlive(target) ? target : nullptr;
}

void MetaFleetController::SetTarget(Text id) {
    ForgetTarget();
    mTargetId = id;
    mTarget = Controller()->FindObj<MetaObjectController>(id);
    if (id.empty() || id == OWNER_NONE_STR || mTarget) return PostSetTarget();
    mIsTargetPending = true;
    Controller()->AddObjectDependencyPending(id, *this);
}

void MetaFleetController::ForgetTarget() {
    mTarget = nullptr;
    if (std::exchange(mIsTargetPending, false)) Controller()->RemoveObjectDependencyPending(mTargetId, *this);
}

void MetaFleetController::ProcessPendingDependency(MetaObjectController& object) {
    if (!std::exchange(mIsTargetPending, false)) return;
    mTarget = &object;
    PostSetTarget();
}

void MetaFleetController::PostSetTarget() {
    const Ref<MetaObjectController> target = Target();
    if (IsOwnedByLocalPlayer() && IsHostile(target.Get()) && !IsEscorting(*target))
        OnPeaceStateChange.Raise(PeaceState::Combat, 0);
    OnTarget.Raise();
}

bool MetaFleetController::IsEscorting(const MetaObjectController& target) const {
    const auto* fleet = dynamic_cast<const MetaFleetController*>(&target);
    const ProxyFleet* own = fleet ? OwnFleet(ToText(mFleetId)) : nullptr;
    return own && own->Node().GetValueOrElse("escortGroup.id", "") == fleet->EscortIdentifier();
}

// ---- Battles ----

void MetaFleetController::ResponseOnBattle(Text battleId) {
    MetaObjectController::ResponseOnBattle(battleId);
    StayWhereItIs();
    SetAggregateTime(0);
}

void MetaFleetController::ResponseOnBattleCreated(const NewBattle& battle) {
    MetaObjectController::ResponseOnBattleCreated(battle);
    if (IsOwnedByLocalPlayer()) {
        Node().SetItem("battle.rem", battle.SecondsToStart);
        if (battle.SecondsToStart > 0)
            mJoin.Start(battle.SecondsToStart, 0, Call::Make<&MetaFleetController::OnCompleteJoin>(this));
    }
    Node().SetItem("battle.battleInstance", ">/" + Controller()->InstancePath() + "." + BattleId());
}

void MetaFleetController::OnCompleteJoin() {
    if (ActivityState() != ACTIVITY_BATTLE) return;
    Node().SetItem(ACTIVITY_BATTLE_STATE, BATTLE_STARTED);
    FireBattleStateChangeEvent(BATTLE_STARTED);
}

void MetaFleetController::ResponseOnBattleCancelled() {
    ForgetTarget();
    if (mJoin.IsRunning()) mJoin.Stop();
    Node().SetItem("battle.battleInstance", ">/static.emptyCombatInstance");
    MetaObjectController::ResponseOnBattleCancelled();
}

void MetaFleetController::ResponseOnBattleResolved(Text /*result*/) { ResponseOnBattleCancelled(); }

// ---- Escorts ----

// `pair` describes an escort: the ids of both fleets and of their owners. Returns the `EscortIdentifier` of the
// escorted fleet.
static std::string EscortedFleetIdentifier(std::string_view pair) {
    const std::vector<std::string_view> parts = Split(pair, ';');
    if (parts.size() < 4) throw BadLine("an escort has four parts");
    return std::string(parts[3]) + ":" + std::string(parts[1]);
}

void MetaFleetController::ResponseOnEscort(LineSubject, Text pair, int state) {
    constexpr int ESCORTING = 3;
    const std::string target = EscortedFleetIdentifier(pair);
    if (state == 1 || state == 2)
        Write({{"escortGroup", ">/static.emptyEscort"}, {"escort", ">/static.escortPendingStatus"}});
    if (state == ESCORTING) Controller()->Fleets().AddEscortRelationship(target, *this);
    else Controller()->Fleets().RemoveEscortRelationship(target, *this);
    if (!IsOwnedByLocalPlayer() && !IsEscortTarget())
        Node().SetItem("escort", state == ESCORTING ? ">/static.escortEnemyStatus" : ">/static.emptyEscortStatus");
    OnEscortStateChange.Raise(state);
}

void MetaFleetController::ResponseOnEscortInformation(
    LineSubject, std::optional<int> remaining, std::optional<int> pinned) {
    const bool isOurs = IsOwnedByLocalPlayer() || IsAlliedWithLocalPlayer();
    const int escorts = mFlagship.MaxEscorts - remaining.value_or(mFlagship.MaxEscorts);
    if (pinned) Node().SetItem("escortPinned", *pinned);
    if (remaining) {
        Node().SetItem("escortRemaining", *remaining);
        if (IsOwnedByLocalPlayer() && *remaining == 0 && mFlagship.HasJumpAbility) OnPlayFlagshipEscortFull.Raise();
        if (!isOurs && escorts >= 1) Node().SetItem("escort", ">/static.escortTargetStatus");
        else if (!isOurs && (EscortState() == 0 || IsEscortTarget()))
            Node().SetItem("escort", ">/static.emptyEscortStatus");
    }
    if (isOurs && remaining && escorts == 0 && IsEscortTarget()) Node().SetItem("escort", ">/static.emptyEscortStatus");
    if (remaining) OnEscortStateChange.Raise(EscortState());
}

void MetaFleetController::ResponseOnInstanceGuardBase(LineSubject, Text base) {
    Node().SetPlainText("guardBase", base);
    OnGuardBase.Raise(base);
    TriggerContextMenuStateChange();
}

void MetaFleetController::ResponseOnIRSECStatus(LineSubject, int state, Text target) {
    const int old = AggressionState();
    Node().SetPlainText("aggressionTarget", target);
    Node().SetItem("aggressionState", state);
    OnAggressionStateChange.Raise(old, state, target);
}

// ---- Destroyed fleets and their cargo ----

void MetaFleetController::ResponseOnFleetDestroyed(LineSubject, Text destroyer, AllianceInfo alliance, int isShared) {
    mDestroyerPlayerId = destroyer;
    mDestroyerAlliance = alliance;
    const Ref<Context> node = Node().Get("fleetDestroyer");
    node->SetItem("isLocalPlayer", destroyer == Text(Config::Inst().USER_ID) ? 1 : 0);
    for (const auto& [key, value] : {std::pair<Text, Text>{"playerId", destroyer}, {"allianceId", alliance.Id},
             {"allianceTag", alliance.Tag}, {"allianceName", alliance.Name}})
        node->SetPlainText(key, value);
    node->SetItem(
        "displayInfo", alliance.Tag != AllianceInfo::NONE ? "[/s.thief_alliance]" : "[/s.thief_another_player]");
    if (IsOwnedByNobody() && AreThereThieves()) {
        mIsSharedCargo = isShared == 1;
        Node().SetItem("shared", isShared);
        Classify();  // updates the fleet's label, which can contain the tag of the alliance that owns the cargo
        if (mIsSharedCargo) OnPlayShareCargo.Raise();
        OnUpdateRelation.Raise();
    }
    if (!IsOwnedByLocalPlayer()) return;
    OnPlayFleetDefeated.Raise();
    OnPeaceStateChange.Raise(PeaceState::Peace, 0);
}

void MetaFleetController::ResponseOnThiefStateChanged(LineSubject, Text robbed) {
    if (IsOwnedByNobody() || !AreThereThieves()) return;
    Node().SetPlainText("stoleFromPlayerId", robbed);
    Node().SetItem("thief", robbed.empty() ? 0 : 1);
    OnThiefStateChange.Raise(!robbed.empty());
}

void MetaFleetController::ResponseOnBlitzInfo(LineSubject, Text isBlitzable) {
    Node().SetItem("isBlitzable", isBlitzable == "1" ? 1 : 0);
    OnBlitzSet.Raise();
    TriggerContextMenuStateChange();
}

void MetaFleetController::RequestShareCargo() const { Comms()->SetFleetSharedState(MapId(), Id(), 1); }

// ---- Markets ----

MetaMarketController* MetaFleetController::GetAttachedBlackedMarket() const {
    const Ref<MetaController> map = Controller();
    const std::string id = CurrentContext() ? Node().GetValueOrElse("blackMarketId", "") : "";
    return map && !id.empty() ? map->FindObj<MetaMarketController>(id) : nullptr;
}

void MetaFleetController::ResponseOnBlackMarketDock(LineSubject, int market, Text type) {
    if (const Ref<MetaMarketController> old = GetAttachedBlackedMarket()) old->DetachPlayerFleet(*this);
    Node().SetItem("blackMarketDock", market);
    Node().SetPlainText("blackMarketId", market != 0 ? ToText(MapId()) + ":" + ToText(market) : "");
    Node().SetPlainText("blackMarketType", market != 0 ? type : "");
    if (const Ref<MetaMarketController> docked = GetAttachedBlackedMarket()) docked->AttachPlayerFleet(*this);
    OnDockedToBlackMarket.Raise(market != 0);
}

void MetaFleetController::RequestLeaveBlackMarket() const { Comms()->LeaveBlackMarket(MapId(), Id()); }

}  // namespace qd
