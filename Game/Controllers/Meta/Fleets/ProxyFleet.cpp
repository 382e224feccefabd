#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/FleetOnMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaSpawnerController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/VoiceActor.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

// Keys of a fleet's node, with the values that they have at first. The server of the base or of a map sends the later
// values.
static const std::pair<std::string_view, ContextValue> SHARED_PROPERTIES[] = {
    // clang-format off
    {"health", 1.f}, {"flagshiphealth", 0.f}, {"blackMarketDock", 0}, {"blackMarketId", ""}, {"blackMarketType", ""}, {"cargo", 0}, {"activity.type", "idle"},
    {"activity.rem", 0.f}, {"timer", ">/static.emptyProcess"}, {"state", "ready"}, {"battle.state", "none"}, {"warpcooldown", ">/static.emptyProcess"},
    {"jumpcooldown", ">/static.emptyProcess"}, {"recallwait", ">/static.emptyProcess"}, {"pvpwait", ">/static.emptyProcess"}, {"guardBase", "0"},
    {"activeProcess", ">/instances.base.RepairYard.repairfleet"}, {"forcedRecall", 0}, {"metaFleet", ">/static.emptyMetaFleet"}, {"warpDest", 0},
    // clang-format on
};

ProxyFleet::ProxyFleet() = default;
ProxyFleet::~ProxyFleet() = default;

FleetManager* ProxyFleet::Manager() const { return dynamic_cast<FleetManager*>(Scope()); }

void ProxyFleet::Init() {
    ObjectController::Init();
    const Ref<BaseFleetController> fleet = Manager()->BaseControl()->FindObj<BaseFleetController>(Id());
    if (!fleet) return Dispose();
    mBaseFleet = fleet.Get();
    for (const auto& [key, value] : SHARED_PROPERTIES) Node().SetItem(key, value);
    const std::string path = ">/" + fleet->FullContextStr();
    Write({{"_inherits", path}, {"product", path}, {"mapId", 0}, {"mapType", "sector"}});
    Node().Get<ContextMapWithDefault>("modifiers")->SetItem("_default", ">!/static.emptyModifier");
    ChooseVoiceActor(fleet->Node().GetValueOrElse("hasAllianceFlagship", 0) == 1);
    doors::RootView::OnActionDenied.Add<&ProxyFleet::OnDenied>(this);
    fleet->OnMetaId.Add<&ProxyFleet::ResponseOnMetaId>(this);
    fleet->OnBaseProperty.Add<&ProxyFleet::ResponseOnBaseProperty>(this);
}

void ProxyFleet::Dispose() {
    if (IsDisposed()) return;
    SetFighting(false);  // also tells the `FleetManager` that the fight has ended
    SetPeaceState(PeaceState::Peace);
    SafeDispose(mOnMap);
    mLaunch->Dispose();
    mOrderTracker->Dispose();
    ObjectController::Dispose();
}

void ProxyFleet::ChooseVoiceActor(bool hasAllianceFlagship) {
    static int sNext = 0;
    mVoiceActorIndex = hasAllianceFlagship ? FLAGSHIP_VOICE_ACTOR_INDEX : sNext++ % VOICE_ACTORS + 1;
}

// ---- Values from the base ----

void ProxyFleet::ResponseOnMetaId(int mapId) {
    if (mOnMap && mOnMap->MapFleet().MapId() != mapId) SetMetaFleet(nullptr);
    Write({{"mapId", mapId}, {"mapType", MetaUtils::IsSectorMap(mapId) ? "sector" : "planet"}});
    if (mapId == 0 && !IsDisposed()) {
        SetFighting(false);  // the map may have been closed before it reported the end of the fight
        SetPeaceState(PeaceState::Peace);
        mOrderTracker->SetLastOrder();
        if (const auto order = std::exchange(mHeldOrder, {}); order && mBaseFleet) {
            mBaseFleet->Comms()->LaunchWithCommand(Id(), order->AtLaunch());
            AwaitLaunch(*order);
        }
    }
    if (!IsDisposed()) OnMetaId.Raise(*this);
}

void ProxyFleet::ResponseOnBaseProperty(Text name, const Value& /*value*/) {
    if (!CurrentContext() || !mBaseFleet) return;
    if (name == "flagshipType") {
        const std::string type = mBaseFleet->Node().GetValueOrElse("flagshipType", "");
        if (type.empty()) ChooseVoiceActor(false);
        else if (Context::Root().GetValueOrElse("objects." + type + ".isAllianceFlagship", 0) == 1)
            ChooseVoiceActor(true);
    }
    if (mOnMap || std::ranges::find(SHARED_PROPERTIES, name, [](const auto& row) {
            return row.first;
        }) == std::end(SHARED_PROPERTIES))
        return;
    Node().SetItem(name, mBaseFleet->Node().Item(name));
    if (name == "state" && !IsDisposed()) ShowBaseState();
}

void ProxyFleet::ShowBaseState() {
    if (mBaseFleet->IsDocked()) mCalledBackAt.reset();
    else mLaunch->End();
    const bool isInCustomCombat = mBaseFleet->IsInCustomCombat();
    if (isInCustomCombat) Write({{"state", "battle"}, {"activity.type", "battle"}, {"battle.state", "started"}});
    else if (mInCustomCombat) Write({{"activity.type", "idle"}, {"battle.state", "none"}});
    mInCustomCombat = isInCustomCombat;
    if (!IsDisposed()) TriggerContextMenuStateChange();
}

// ---- The map where the fleet is ----

MetaFleetController* ProxyFleet::MetaFleet() const { return mOnMap ? &mOnMap->MapFleet() : nullptr; }

void ProxyFleet::SetMetaFleet(MetaFleetController* there) {
    if (there == MetaFleet() || IsDisposed()) return;
    if (mOnMap) ForgetMap();
    if (there && !IsDisposed()) {
        const Ref<FleetOnMap> onMap = mOnMap = New<FleetOnMap>(*this, *there);
        if (const auto order = std::exchange(mHeldOrder, {})) {
            order->SendTo(*there);
            mOrderTracker->Await(*order);
        } else mOrderTracker->OnArrived();
        onMap->Begin();
    }
    if (!IsDisposed()) OnMetaFleetChanged.Raise(*this);
    if (!IsDisposed()) TriggerContextMenuStateChange();
}

// Called when the fleet is no longer on a map. Its node then has the values from the base again. If the fleet was
// fighting, it still counts as fighting until the base or another map sends something else.
void ProxyFleet::ForgetMap() {
    SafeDispose(mOnMap);
    mOrderTracker->OnMapGone();
    mWarpDest = 0;
    Node().ClearData("activity");
    for (const auto& [key, value] : SHARED_PROPERTIES) {
        if (IsDisposed()) return;
        const ContextValue own = mBaseFleet && (key == "health" || key == "state") ? mBaseFleet->Node().Item(key)
                                                                                   : ContextValue();
        Node().SetItem(key, own ? own : value);
    }
    if (mBaseFleet && !IsDisposed()) ShowBaseState();
}

void ProxyFleet::SetWarpDest(int mapId) {
    const int old = std::exchange(mWarpDest, mapId);
    if (old == mapId) return;
    if (old > 0) OnMetaFleetWarp.Raise(*this, false);
    if (IsDisposed()) return;
    Node().SetItem("warpDest", mapId);
    if (mapId > 0) OnMetaFleetWarp.Raise(*this, true);
}

// ---- Fights ----

void ProxyFleet::SetFighting(bool isFighting) {
    if (std::exchange(mIsFighting, isFighting) == isFighting) return;
    if (isFighting) {
        mLastBattleAt = TimeManager::GetTimeSeconds();
        // After a fight, the fleet stays where it is. If it was digging before, it goes on with that.
        mOrderTracker->SetLastOrder(IsDigging() ? std::string() : FleetOrder::Stop().OnMap());
    }
    if (isFighting && mPeaceState == PeaceState::Peace) Say("voshipunderattack");
    SetPeaceState(isFighting ? PeaceState::Combat : PeaceState::Peace);
    const Ref<FleetManager> manager = Manager();
    if (manager) manager->OnFleetBattleStateChanged(*this, isFighting);
    OnFleetInCombatChanged.Raise(isFighting);
}

void ProxyFleet::SetPeaceState(PeaceState state, float delay) {
    if (delay > 0) {
        if (state != mPeaceState)
            mPeaceChange.Run(New<ScheduledCall>(Call::Make<&ProxyFleet::SetPeaceState>(this, state, 0.f), delay));
        return;
    }
    mPeaceChange.End();
    if (std::exchange(mPeaceState, state) == state) return;
    doors::Maps::OnPeaceStateChanged.Raise(state == PeaceState::Peace);
}

// ---- Orders ----

bool ProxyFleet::Launch(const FleetOrder& order) {
    const Ref<BaseFleetController> fleet = BaseFleet();
    mHeldOrder.reset();
    if (!fleet) return false;
    if (MapID() <= 0 && !IsOut()) {
        if (!FleetLaunch::LaunchFleet(fleet.Get(), order.AtLaunch())) return false;
        AwaitLaunch(order);
        return true;
    }
    if (!order.IsLaunch()) mHeldOrder = order;
    return !order.IsLaunch();
}

// Until the server answers, the fleet counts as out of the base: the player can call it back or give it another order.
void ProxyFleet::AwaitLaunch(const FleetOrder& order) {
    mOrderTracker->SetLastOrder(order.AtLaunch());
    if (mLaunch->Begin(Id(), Call::Make<&ProxyFleet::OnLaunchEnded>(this))) ShowLeaving();
}

void ProxyFleet::NoteSentToCampaign(bool isUnderWay) {
    if (std::exchange(mIsSentToCampaign, isUnderWay) == isUnderWay || IsDisposed()) return;
    isUnderWay ? ShowLeaving() : OnLaunchEnded();
}

void ProxyFleet::ShowLeaving() {
    Node().SetItem("state", BaseFleetController::STATE_DEPLOYED);
    TriggerContextMenuStateChange();
}

// `mHeldOrder` is what the fleet was to do after its launch. If the server refuses the launch, this order is dropped.
// If the server doesn't answer, the order stays, as the fleet may still leave.
void ProxyFleet::OnDenied(std::string_view target, std::string_view /*reason*/) {
    if (target == Id()) mHeldOrder.reset();
}

void ProxyFleet::OnLaunchEnded() {
    if (!mBaseFleet || !mBaseFleet->IsDocked()) return;
    if (!mInCustomCombat) Node().SetItem("state", mBaseFleet->GetState());
    if (!IsDisposed()) TriggerContextMenuStateChange();
}

bool ProxyFleet::CallBack() {
    if (!mBaseFleet || !IsOut()) return false;
    mHeldOrder.reset();
    mBaseFleet->RecallFleet();
    mOrderTracker->AwaitFromBase();
    return true;
}

void ProxyFleet::NoteOrder(const FleetOrder& order) {
    if (mOnMap) mOrderTracker->Await(order);
    if (order.IsRecall()) mCalledBackAt = TimeManager::GetTimeSeconds();
    else mCalledBackAt.reset();
    Node().SetItem("isCalledBack", order.IsRecall() ? 1 : 0);
    TriggerContextMenuStateChange();
}

// A fleet goes home if its destination is the player's base, but the server doesn't always send the destination. So a
// fleet that the player has called back also counts as going home while it flies, and for the first `TIME_TO_ANSWER`
// seconds after the order.
bool ProxyFleet::IsGoingHome() const {
    constexpr double TIME_TO_ANSWER = 10;
    const Ref<MetaFleetController> there = MetaFleet();
    if (there && there->FliesHome()) return true;
    if (!mCalledBackAt || !IsOut()) return false;
    const bool isOnWay = !there || there->ActivityState() == MetaObjectController::ACTIVITY_WARP
        || (there->IsMoving() && there->MapId() != doors::Maps::HomePlanet());
    return isOnWay || TimeManager::GetTimeSeconds() < *mCalledBackAt + TIME_TO_ANSWER;
}

// The server of the map sends the fleet's target, but with a slow connection this takes seconds. Until then, the
// player's last order decides.
bool ProxyFleet::IsOnItsWayTo(const MetaObjectController& target) const {
    const auto isAttack = [&](Text order) {
        const std::string attack = FleetOrder::Attack(target.Id()).OnMap();
        return order.starts_with(attack) && (order.size() == attack.size() || order[attack.size()] == ',');
    };
    if (mHeldOrder) return isAttack(mHeldOrder->OnMap());
    const Ref<MetaFleetController> there = MetaFleet();
    if (there && !mOrderTracker->IsAwaited()) return there->Target() == &target;
    return IsOut() && isAttack(mOrderTracker->LastOrder());
}

bool ProxyFleet::IsIdle() const {
    const Ref<MetaFleetController> there = MetaFleet();
    return there && !mHeldOrder && !AwaitsAnswer() && !there->IsMoving() && !there->Target() && !IsDigging()
        && there->IsAvailableForInteraction();
}

bool ProxyFleet::WasTold(const FleetOrder& order) const {
    return IsOut() && (mHeldOrder ? mHeldOrder->OnMap() : mOrderTracker->LastOrder()) == order.OnMap();
}

bool ProxyFleet::WasSentTo(const PlanetAsteroidController& field) const {
    return WasTold(FleetOrder::Move(field.Pos(), field.MapId()));
}

bool ProxyFleet::WasSentTo(int mapId) const { return WasTold(FleetOrder::Warp(mapId)); }

// The fleet's order isn't known if the player gave it before this session or before a fight. In this case, the fleet
// counts as digging if it is exactly at the position of an asteroid field.
bool ProxyFleet::IsDigging() const {
    const Ref<MetaFleetController> there = MetaFleet();
    const std::string& order = mOrderTracker->LastOrder();
    if (!there || (!order.empty() && !order.starts_with("m,"))) return false;
    const bool isEscort = EscortState() != 0 && !IsEscortTarget();
    const bool isOrderUnknown = order.empty() && !there->IsMoving() && !isEscort;
    return there->Controller()->FindObj<PlanetAsteroidController>([&](const PlanetAsteroidController& field) {
        return isOrderUnknown ? distance(field.Pos(), there->Pos()) < 1 : WasSentTo(field);
    });
}

// ---- State as one word ----

std::string ProxyFleet::GetSimpleState() const {
    if (!CurrentContext()) return "unavailable";
    const bool isWhole = Node().GetValueOrElse("health", 0.f) >= 1;
    const Ref<MetaFleetController> there = MetaFleet();
    if (there && there->ActivityState() == MetaObjectController::ACTIVITY_BATTLE) return "battle";
    if (IsOut()) return isWhole ? "normal" : "destroyed";
    if (doors::RootView::BaseInCombat()) return "unavailable";
    if (StatusOf(BaseFleet()) == FleetStatus::EMPTY) return "empty";
    const std::string state = Node().GetValueOrElse("state", "");
    for (const char* word : {"repairing", "battle_sp", "battle"})
        if (state == word) return state;
    return isWhole ? "docked" : "dockedanddestroyed";
}

std::string_view ProxyFleet::GetCurrentContextMenuState() const {
    if (!CurrentContext()) return "docked";
    const float health = Node().GetValueOrElse("health", 0.f);
    if (const Ref<MetaFleetController> there = MetaFleet()) {
        if (health <= 0) return Node().GetValueOrElse("recallwait.rem", 0.f) > 0 ? "destroyedwaitrepair" : "destroyed";
        if (there->ForcedRecall()) return "forcedRecallFlag";
        if (there->ActivityState() == MetaObjectController::ACTIVITY_BATTLE) return "battle";
        if (there->ActivityState() == MetaObjectController::ACTIVITY_WARP) return "warping";
        const std::string market = there->IsDockedToBlackMarket() ? there->DockedMarketType() : "";
        for (const Text type : {"BlackMarket", "GeneralStore"})
            if (market == type) return type;
        if (MetaUtils::IsSectorMap(MapID())) return EscortState() != 0 ? "normal_sector_escort" : "normal_sector";
        return EscortState() != 0 ? "normal_escort" : "normal";
    }
    if (IsOut()) return "warping";  // the fleet's map isn't known yet, so no order can reach the fleet
    if (StatusOf(BaseFleet()) == FleetStatus::EMPTY) return "empty";
    const std::string state = Node().GetValueOrElse("state", "");
    for (const Text word : {"repairing", "battle"})
        if (state == word) return word;
    return health < 1 ? "dockedanddamaged" : "docked";
}

bool ProxyFleet::IsAvailableForInteraction() const {
    const Ref<MetaFleetController> there = MetaFleet();
    return there ? there->IsAvailableForInteraction() : IsOut() || StatusOf(BaseFleet()) == FleetStatus::READY;
}

template <class Wholeness> static FleetForce ForceOf(const BaseFleetController* fleet, const Wholeness& wholeness) {
    FleetForce force;
    if (fleet)
        for (const auto& [slot, ship] : fleet->GetFleetShips())
            if (ship->IsAvailableShip()) force.Add(ship->GenerateTemplateString(), wholeness(*ship));
    return force;
}

FleetForce ProxyFleet::Force() const {
    return ForceOf(
        BaseFleet(), [](const BaseShipController& ship) { return ship.Node().GetValueOrElse("health", 1.f); });
}

FleetForce ProxyFleet::UndamagedForce() const {
    return ForceOf(BaseFleet(), [](const BaseShipController&) { return 1.f; });
}

int ProxyFleet::SlowestSpeed() const {
    int slowest = 0;
    if (const Ref<BaseFleetController> own = BaseFleet())
        for (const auto& [slot, ship] : own->GetFleetShips())
            if (const int speed = ship->IsAvailableShip() ? ship->Node().GetValueOrElse("type.mapSpeed", 0) : 0;
                speed > 0 && (slowest == 0 || speed < slowest))
                slowest = speed;
    return slowest;
}

std::string_view ProxyFleet::GetSizeCategory() const {
    if (mBaseFleet && mBaseFleet->Node().GetValueOrElse("hasAllianceFlagship", 0) == 1) return "flagship";
    return FleetKind::SizeOf(Level());
}

void ProxyFleet::Say(Text bank) const { VoiceActor::Inst().Play(mVoiceActorIndex, bank, this); }

bool ProxyFleet::HasAudioProperty(Text key, Text value) const {
    if (key == "voiceactor") return ToText(mVoiceActorIndex) == value;
    return key == "sizeCategory" ? GetSizeCategory() == value : ObjectController::HasAudioProperty(key, value);
}

}  // namespace qd
