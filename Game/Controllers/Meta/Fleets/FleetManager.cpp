#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/Fleets/ShipTransfers.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

static constexpr std::string_view NO_FLEET = ">!/static.emptyFleet";

static int NumberOf(const ProxyFleet& fleet) {
    int id = 0;
    return FromText(fleet.Id(), id) ? id : 0;
}

FleetManager::FleetManager(BaseController& base)
    : GameController(CONTEXT_PATH), mBase(&base), mTemplates(New<FleetTemplateManager>(base)) {
    Register<ProxyFleet>("Fleet");
    Context::Root().SetItem("hud.hasPendingEscort", 0);
    Context::Root().SetItem("hud.currentSelectedFleet", NO_FLEET);
    base.OnNewBaseObject.Add<&FleetManager::ResponseOnNewBaseObject>(this);
    base.OnObjectRemoved.Add<&FleetManager::ResponseOnObjectRemoved>(this);
    doors::RootView::Fleets.SetObject(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&FleetManager::ResponseOnBaseCombat>(this);
    doors::RootView::FoughtWithin.Set<&FleetManager::FoughtWithin>(this);
    doors::Views::OnViewSwitchComplete.Add<&FleetManager::ShowLocation>(this);
}

void FleetManager::Dispose() {
    if (IsDisposed()) return;
    mCurrentSelectedFleet = nullptr;
    mFollow->Dispose();
    mTemplates->Dispose();
    GameController::Dispose();
    mMaps->Dispose();
}

// ---- Finding fleets ----

void FleetManager::ResponseOnNewBaseObject(BaseObjectController& object) {
    if (!dynamic_cast<BaseFleetController*>(&object)) return;
    const Ref<ProxyFleet> selected = CurrentSelectedFleet();
    const bool isSelected = selected && selected->Id() == object.Id();
    RemoveFleet(object.Id());  // the server may send a known fleet again; the new object replaces the old one
    const Ref<ObjectController> fleet = CreateInstance(
        {.Id = object.Id(), .Type = object.Node().GetNonEmptyStringOrElse("type.type", "Fleet"), .Kind = "Fleet"});
    const Ref<ProxyFleet> proxy = dynamic_cast<ProxyFleet*>(fleet.Get());
    if (!proxy) return;
    proxy->OnMetaId.Add<&FleetManager::ResponseOnMetaId>(this);
    proxy->OnMetaFleetChanged.Add<&FleetManager::ResponseOnMetaFleet>(this);
    mMaps->MarkChanged();
    CountFleets();
    OnNewProxyFleet.Raise(*proxy);
    if (isSelected) SelectFleet(proxy->Id());
}

// Gives each fleet a number. Tabs and maps show it, and the player can select fleets with the number keys.
void FleetManager::CountFleets() const {
    int number = 0;
    for (const Ref<ProxyFleet>& fleet : ProxyFleets()) fleet->Node().SetItem("number", ++number);
}

void FleetManager::ResponseOnMetaId(ProxyFleet& fleet) {
    mMaps->MarkChanged();
    OnFleetMoved.Raise(fleet);
}

void FleetManager::ResponseOnMetaFleet(ProxyFleet& fleet) {
    mMaps->MarkChanged();  // the map may have a new object for the fleet
    if (CurrentSelectedFleet() == &fleet) {
        MarkSelected(true);
        ShowLocation();
    }
    mFollow->OnMetaFleetChanged(fleet);
    OnMetaFleetChanged.Raise(fleet);
}

void FleetManager::ResponseOnObjectRemoved(ObjectController& object) {
    if (dynamic_cast<BaseFleetController*>(&object)) RemoveFleet(object.Id());
}

void FleetManager::RemoveFleet(Text id) {
    const Ref<ProxyFleet> fleet = GetFleetFromBaseId(id);
    if (!fleet) return;
    DeselectFleet(id);
    fleet->Dispose();
    CountFleets();
}

std::vector<Ref<ProxyFleet>> FleetManager::ProxyFleets() const {
    std::vector<Ref<ProxyFleet>> fleets = FindAllObjectsOf<ProxyFleet>();
    std::ranges::stable_sort(fleets, {}, [](const Ref<ProxyFleet>& fleet) { return NumberOf(*fleet); });
    return fleets;
}

ProxyFleet* FleetManager::GetFleetFromIndex(int index) const {
    const auto fleets = ProxyFleets();
    return index < 1 || index > std::ssize(fleets) ? nullptr : fleets[static_cast<size_t>(index) - 1].Get();
}

ProxyFleet* FleetManager::GetFleetFromMetaId(Text id) const {
    return FindObj<ProxyFleet>(
        [&](const ProxyFleet& fleet) { return fleet.MetaFleet() && fleet.MetaFleet()->Id() == id; });
}

ProxyFleet* FleetManager::GetFleetOnMap(int mapId) const {
    const auto isThere = [&](const ProxyFleet* fleet) { return fleet && fleet->MapID() == mapId; };
    if (isThere(CurrentSelectedFleet())) return CurrentSelectedFleet();
    for (const Ref<ProxyFleet>& fleet : ProxyFleets())
        if (isThere(fleet.Get())) return fleet.Get();
    return nullptr;
}

FleetStatus StatusNow(const BaseFleetController* fleet) {
    const ProxyFleet* own = Disposable::IsAlive(fleet) ? OwnFleet(fleet->Id()) : nullptr;
    return own && own->IsLeaving() ? FleetStatus::AWAY : StatusOf(fleet);
}

ProxyFleet* OwnFleet(std::string_view id) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    return fleets ? fleets->GetFleetFromBaseId(id) : nullptr;
}

ProxyFleet* OwnFleetOnMap(std::string_view idThere) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    return fleets ? fleets->GetFleetFromMetaId(idThere) : nullptr;
}

// ---- Selection ----

ProxyFleet* SelectedFleet() {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    return fleets ? fleets->CurrentSelectedFleet() : nullptr;
}

MetaFleetController* FleetDockedAt(const MetaMarketController& market) {
    const Ref<ProxyFleet> selected = SelectedFleet();
    if (!selected) return market.AttachedPlayerFleet();
    MetaFleetController* there = selected->MetaFleet();
    return there && there->GetAttachedBlackedMarket() == &market ? there : nullptr;
}

void FleetManager::SelectFleet(Text id) {
    const Ref<ProxyFleet> fleet = GetFleetFromBaseId(id);
    if (!fleet || fleet.Get() == CurrentSelectedFleet()) return;
    MarkSelected(false);
    mCurrentSelectedFleet = fleet.Get();
    const std::string path = ">/" + fleet->FullContextStr();
    Context& root = Context::Root();
    root.SetItem("meta.contextMenu.currentSelectedFleetID", fleet->Id());
    root.SetItem("hud.currentSelectedFleet", path);
    root.SetItem("hud.selectedFleetAbilities", path + ".abilityCompRedirect.abilities");
    for (const char* key : {"canJump", "allowCrossSectorJump", "jumpSectorRange"})
        root.SetItem("meta.contextMenu." + std::string(key), 0);
    MarkSelected(true);
    ShowLocation();
    OnFleetSelected.Raise(fleet.Get());
}

void FleetManager::DeselectFleet(Text id) {
    const Ref<ProxyFleet> fleet = CurrentSelectedFleet();
    if (!fleet || fleet->Id() != id) return;
    MarkSelected(false);
    mCurrentSelectedFleet = nullptr;
    Context::Root().SetItem("hud.currentSelectedFleet", NO_FLEET);
}

void FleetManager::MarkSelected(bool isSelected) const {
    const Ref<ProxyFleet> fleet = CurrentSelectedFleet();
    const Ref<MetaFleetController> there = fleet ? fleet->MetaFleet() : nullptr;
    if (there && there->IsSelected() != isSelected) {
        there->SetIsSelected(isSelected);
        if (isSelected) there->OnPlayFleetSelect.Raise();
    } else if (IShownMap* shown = doors::Maps::Shown(); shown && isSelected && !there) shown->OnNoFleetSelected();
}

// Tells menus whether the selected fleet is on the shown map. A fleet in the base counts as being on the base's planet.
void FleetManager::ShowLocation() const {
    const Ref<ProxyFleet> fleet = CurrentSelectedFleet();
    const IShownMap* shown = doors::Maps::Shown();
    int mapId = -1;
    if (fleet && shown) mapId = fleet->MetaFleet() ? fleet->MapID() : doors::Maps::HomePlanet();
    Context::Root().SetItem(
        "meta.contextMenu.selectedFleetOnMap", mapId > 0 && shown->ShownController().MapId() == mapId ? 1 : 0);
    Context::Root().SetItem("meta.contextMenu.selectedFleetMapId", mapId);
}

void FleetManager::EnsureNonEmptyFleetSelected() {
    const auto isUsable = [](const ProxyFleet* fleet) {
        const std::string state = fleet && fleet->CurrentContext() ? fleet->Node().GetValueOrElse("state", "") : "";
        return !state.empty() && state != BaseFleetController::STATE_EMPTY;
    };
    if (isUsable(CurrentSelectedFleet())) return;
    for (const Ref<ProxyFleet>& fleet : ProxyFleets()) {
        if (!isUsable(fleet.Get())) continue;
        if (!fleet->BaseFleet() || !IsDefending(*fleet->BaseFleet())) return SelectFleet(fleet->Id());
        // this fleet is selected again after the attack
        if (mSelectedBeforeCombat.empty()) mSelectedBeforeCombat = fleet->Id();
    }
}

void FleetManager::SelectFleetFor(const FleetForce& enemy) {
    const auto worthOf = [&](const ProxyFleet& fleet) {
        const FleetForce force = fleet.Force();
        const bool canGo = force.Count > 0 && fleet.IsAvailableForInteraction();
        return std::tuple(canGo, canGo && force.IsStrongEnoughFor(enemy), !fleet.IsDigging(), force.Strength());
    };
    Ref<ProxyFleet> best = CurrentSelectedFleet();
    if (best && std::get<1>(worthOf(*best))) return;
    for (const Ref<ProxyFleet>& fleet : ProxyFleets())
        if (!best || worthOf(*fleet) > worthOf(*best)) best = fleet;
    if (best) SelectFleet(best->Id());
}

static bool CanComeHome(const ProxyFleet& fleet) { return !fleet.IsOut() || fleet.IsIdle() || fleet.IsGoingHome(); }

ProxyFleet* FleetManager::FleetToRepairFor(const FleetForce& enemy) const {
    // The fleets are compared by three values, in this order: whether the fleet is being repaired, whether it will be
    // strong enough after a repair, and its strength.
    using Worth = std::tuple<bool, bool, float>;
    ProxyFleet* best = nullptr;
    Worth most{};
    bool canAnyGo = false;
    for (const Ref<ProxyFleet>& fleet : ProxyFleets()) {
        const FleetForce whole = fleet->UndamagedForce();
        if (whole.Count == 0) continue;
        const bool canCome = CanComeHome(*fleet);
        // This fleet may already be on its way to the enemy. In this case, no repair is needed.
        if (!canCome && !fleet->IsDigging()) return nullptr;
        const bool canGo = fleet->IsAvailableForInteraction();
        if (canGo && fleet->Force().IsStrongEnoughFor(enemy)) return nullptr;
        canAnyGo |= canGo;
        const bool isInRepair = fleet->BaseFleet()->IsReparing();
        const bool isHurt = isInRepair || fleet->BaseFleet()->Node().GetValueOrElse("health", 1.f) < 1;
        const Worth worth{isInRepair, whole.IsStrongEnoughFor(enemy), whole.Strength()};
        if (canCome && isHurt && (!best || worth > most)) best = fleet.Get(), most = worth;
    }
    return canAnyGo && !std::get<1>(most) ? nullptr : best;
}

// The strength of a fleet after a repair, and with its free places filled with ships that are in no fleet.
static FleetForce ForceOnceFilled(const ProxyFleet& fleet) {
    FleetForce force = fleet.UndamagedForce();
    const Ref<BaseFleetController> own = fleet.BaseFleet();
    if (!own || !CanComeHome(fleet)) return force;
    float mass = own->Node().GetValueOrElse("mass", 0.f);
    for (const Ref<BaseShipController>& ship : own->Controller()->FindAllObjectsOf<BaseShipController>()) {
        if (ship->IsInFleet() || !ShipTransfers::CanMove(ship.Get())) continue;
        const float more = ship->Node().GetValueOrElse("mass", 0.f);
        if (!own->CanHold(force.Count + 1, mass + more)) continue;
        mass += more;
        force.Add(ship->GenerateTemplateString());
    }
    return force;
}

ProxyFleet* FleetManager::FleetToReinforceFor(const FleetForce& enemy) const {
    ProxyFleet* best = nullptr;
    float most = 0;
    for (const Ref<ProxyFleet>& fleet : ProxyFleets()) {
        const FleetForce whole = fleet->UndamagedForce(), filled = ForceOnceFilled(*fleet);
        if (whole.IsStrongEnoughFor(enemy)) return nullptr;
        if (filled.Count > whole.Count && filled.Strength() > most) best = fleet.Get(), most = filled.Strength();
    }
    return best;
}

bool FleetManager::CouldBeStrongEnoughFor(const FleetForce& enemy) const {
    const auto all = ProxyFleets();
    return std::ranges::any_of(
        all, [&](const auto& fleet) { return ForceOnceFilled(*fleet).IsStrongEnoughFor(enemy); });
}

bool FleetManager::RelaySelectFleet() {
    const std::string id = std::exchange(mRelayFleetSelected, {});
    if (!id.empty()) SelectFleet(id);
    return !id.empty();
}

// During an attack on the base, fleets in the base take no orders, so none of them stays selected. The server may
// report the beginning of an attack twice.
void FleetManager::ResponseOnBaseCombat(bool isInCombat) {
    const Ref<ProxyFleet> fleet = CurrentSelectedFleet();
    if (isInCombat && !fleet) return;
    const std::string before = std::exchange(mSelectedBeforeCombat, {});
    if (isInCombat && fleet->BaseFleet() && IsDefending(*fleet->BaseFleet())) {
        mSelectedBeforeCombat = fleet->Id();
        DeselectFleet(fleet->Id());
    } else if (!isInCombat && !fleet && !before.empty()) SelectFleet(before);
}

// ---- Orders and fights ----

void FleetManager::SetHasPendingEscort(bool hasPendingEscort) {
    mHasPendingEscort = hasPendingEscort;
    Context::Root().SetItem("hud.hasPendingEscort", hasPendingEscort ? 1 : 0);
}

void FleetManager::OnFleetBattleStateChanged(ProxyFleet& fleet, bool begins) {
    if (!begins) mLastCombatEnd = TimeManager::GetTimeSeconds();
    doors::Maps::OnFleetBattle.Raise(fleet, begins);
}

bool FleetManager::FoughtWithin(float seconds) const {
    return FindObj<ProxyFleet>([](const ProxyFleet& fleet) { return fleet.FleetInCombat(); })
        || TimeManager::GetTimeSeconds() < mLastCombatEnd + seconds;
}

bool FleetManager::IsCurrentCombatTarget(Text fleetType) const {
    const auto isSuch = [&](const MetaObjectController* object) {
        const auto* fleet = dynamic_cast<const MetaFleetController*>(object);
        return fleet && !fleet->IsOwnedByLocalPlayer() && fleet->FleetType() == fleetType;
    };
    return FindObj<ProxyFleet>([&](const ProxyFleet& fleet) {
        const Ref<MetaFleetController> there = fleet.MetaFleet();
        if (!there) return false;
        const auto* participants = there->IsInBattle()
            ? there->Controller()->Battles().GetBattleParticipants(there->BattleId())
            : nullptr;
        return isSuch(there->Target())
            || (participants && std::ranges::any_of(*participants, isSuch, &Ref<MetaObjectController>::Get));
    });
}

}  // namespace qd
