#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/RootView.h"

namespace qd {

static constexpr std::string_view NO_FLEET = ">!/static.emptyFleet";
static int NumberOf(const ProxyFleet& fleet) {
    int id = 0;
    return FromText(fleet.Id(), id) ? id : 0;
}

FleetManager::FleetManager(BaseController& base) : GameController(CONTEXT_PATH), mBase(&base) {
    Register<ProxyFleet>("Fleet");
    Context::Root().SetItem("hud.hasPendingEscort", 0);
    Context::Root().SetItem("hud.currentSelectedFleet", NO_FLEET);
    base.OnNewBaseObject.Add<&FleetManager::ResponseOnNewBaseObject>(this);
    base.OnObjectRemoved.Add<&FleetManager::ResponseOnObjectRemoved>(this);
    doors::RootView::Fleets.SetObject(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&FleetManager::ResponseOnBaseCombat>(this);
    NOT_BUILT("connections to the maps where fleets are; following a fleet with the camera; escorts");
}
void FleetManager::Dispose() {
    mCurrentSelectedFleet = nullptr;
    GameController::Dispose();
}

// ---- Which there are ----

void FleetManager::ResponseOnNewBaseObject(BaseObjectController& object) {
    if (!dynamic_cast<BaseFleetController*>(&object) || GetFleetFromBaseId(object.Id())) return;
    const Ref<ObjectController> fleet = CreateInstance({.Id = object.Id(), .Type = object.Node().GetNonEmptyStringOrElse("type.type", "Fleet"), .Kind = "Fleet"});
    if (fleet) OnNewProxyFleet.Raise(dynamic_cast<ProxyFleet&>(*fleet));
}
void FleetManager::ResponseOnObjectRemoved(ObjectController& object) {
    const Ref<ProxyFleet> fleet = dynamic_cast<BaseFleetController*>(&object) ? GetFleetFromBaseId(object.Id()) : nullptr;
    if (!fleet) return;
    DeselectFleet(fleet->Id());
    fleet->Dispose();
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

// ---- Which one is selected ----

void FleetManager::SelectFleet(Text id) {
    const Ref<ProxyFleet> fleet = GetFleetFromBaseId(id);
    if (!fleet || fleet.Get() == CurrentSelectedFleet()) return;
    mCurrentSelectedFleet = fleet.Get();
    const std::string path = ">/" + fleet->FullContextStr();
    Context& root = Context::Root();
    root.SetItem("meta.contextMenu.currentSelectedFleetID", fleet->Id());
    root.SetItem("hud.currentSelectedFleet", path);
    root.SetItem("hud.selectedFleetAbilities", path + ".abilityCompRedirect.abilities");
    for (const char* key : {"selectedFleetOnMap", "canJump", "allowCrossSectorJump", "jumpSectorRange"}) root.SetItem("meta.contextMenu." + std::string(key), 0);
    root.SetItem("meta.contextMenu.selectedFleetMapId", -1);
    OnFleetSelected.Raise(fleet.Get());
}
void FleetManager::DeselectFleet(Text id) {
    const Ref<ProxyFleet> fleet = CurrentSelectedFleet();
    if (!fleet || fleet->Id() != id) return;
    mCurrentSelectedFleet = nullptr;
    Context::Root().SetItem("hud.currentSelectedFleet", NO_FLEET);
}
void FleetManager::EnsureNonEmptyFleetSelected() {
    const auto isUsable = [](const ProxyFleet* fleet) {
        const std::string state = fleet && fleet->CurrentContext() ? fleet->Node().GetValueOrElse("state", "") : "";
        return !state.empty() && state != BaseFleetController::STATE_EMPTY;
    };
    if (isUsable(CurrentSelectedFleet())) return;
    for (const Ref<ProxyFleet>& fleet : ProxyFleets()) if (isUsable(fleet.Get())) return SelectFleet(fleet->Id());
}
bool FleetManager::RelaySelectFleet() {
    const std::string id = std::exchange(mRelayFleetSelected, {});
    if (!id.empty()) SelectFleet(id);
    return !id.empty();
}
// One at home can't be ordered around meanwhile.
void FleetManager::ResponseOnBaseCombat(bool isInCombat) {
    const Ref<ProxyFleet> fleet = CurrentSelectedFleet();
    const std::string before = std::exchange(mSelectedBeforeCombat, {});
    if (isInCombat && fleet && fleet->BaseFleet() && fleet->BaseFleet()->IsDocked()) {
        mSelectedBeforeCombat = fleet->Id();
        DeselectFleet(fleet->Id());
    } else if (!isInCombat && !fleet && !before.empty()) SelectFleet(before);
}

}  // namespace qd
