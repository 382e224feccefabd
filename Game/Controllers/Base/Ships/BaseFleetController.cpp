#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Utils/PlayerNames.h"
#include "Game/Utils/Prices/ModifiedPrice.h"
#include "Lib/Core/Config.h"

namespace qd {

static constexpr std::string_view REPAIR_CATEGORY = "repairfleet", REMOTE_REPAIR_CATEGORY = "remoterepairfleet";

const LineTable<BaseFleetController> BaseFleetController::LINES{
    // puts a ship into a slot of the fleet
    {decltype(LINES)::On<&BaseFleetController::ResponseOnInstancePropertyEquip>("e")},
};
const LineTable<BaseFleetController> BaseFleetController::EVENTS(
    {
        // the fleet was repaired on its map
        {decltype(EVENTS)::On<&BaseFleetController::ResponseOnRemoteRepairComplete>("rrc")},
    },
    2);
const PropertyTable<BaseFleetController> BaseFleetController::PROPERTIES{
    {decltype(PROPERTIES)::On<&BaseFleetController::ResponseOnLevel>("level")},
    {decltype(PROPERTIES)::On<&BaseFleetController::ResponseOnCommander>("commanderid")},
    {decltype(PROPERTIES)::On<&BaseFleetController::ResponseOnFlagshipType>("flagshipType")},
    {decltype(PROPERTIES)::On<&BaseFleetController::ResponseOnFlagshipComponent>("flagshipComponent")},
    {decltype(PROPERTIES)::On<&BaseFleetController::ResponseOnMap>("meta")},
    {decltype(PROPERTIES)::On<&BaseFleetController::SetMetaInstanceId>("miid")},
    {decltype(PROPERTIES)::On<&BaseFleetController::ResponseOnMass>("mass")},
    {decltype(PROPERTIES)::On<&BaseFleetController::ResponseOnState>("state")},
    {decltype(PROPERTIES)::On<&BaseFleetController::ResponseOnMetaRepair>("baseMetaRepairCost")},
    {decltype(PROPERTIES)::On<&BaseFleetController::ResponseOnMetaRepair>("baseMetaRepairTime")},
    {decltype(PROPERTIES)::On<&BaseFleetController::ResponseOnMetaRepair>("metaRepairCost")},
};

BaseFleetController::BaseFleetController() = default;
BaseFleetController::~BaseFleetController() = default;

void BaseFleetController::Init() {
    BaseObjectController::Init();
    Write({{"index", 0}, {"hasFlagship", 0}, {"hasAllianceFlagship", 0},
        {"flagshipTypeRedirect", ">/objects.EmptyHull"}, {"hasDreadnought", 0}, {"commanderid", 0},
        {"commander", ">!/static.emptyFleetCommander"}, {"metaRepairCost", 0}});
    for (const Text resource : BaseNames::RESOURCE_TYPES_ALL) {
        const std::string cost = "repair.cost." + std::string(resource);
        Write({{cost + ".cost", 0}, {cost + ".resource", ">/instances.base." + std::string(resource)}});
    }
    mRepairPrice = New<ModifiedPrice>(Node(), "repair.cost", REPAIR_CATEGORY);
    CostModifier::Inst().OnModifierUpdated.Add<&BaseFleetController::HandleOnModifiersUpdated>(this);
    GameState::OnInstantCosts.Add<&BaseFleetController::ResponseOnMetaRepair>(this);
}

void BaseFleetController::Dispose() {
    SafeDispose(mRepairPrice);
    BaseObjectController::Dispose();
}

bool BaseFleetController::Dispatch(Tokens line) {
    return LINES.Dispatch(*this, line) || BaseObjectController::Dispatch(line);
}

bool BaseFleetController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
}

void BaseFleetController::OnPropertySet(Text name, const Value& value) {
    if (name == "name") Node().SetPlainText("name", ProcessFleetName(ToText(value)));
    BaseObjectController::OnPropertySet(name, value);
    if (IsDisposed() || (mRepairPrice && mRepairPrice->OnPropertySet(name, value))) return;
    PROPERTIES.Dispatch(*this, name, value);
}

// ---- Properties ----

std::string BaseFleetController::ProcessFleetName(Text name) {
    constexpr Text DEFAULT_NAME = "Fleet";
    const bool isDefault = name.starts_with(DEFAULT_NAME) && name.size() == DEFAULT_NAME.size() + 1;
    if (!isDefault || Config::Inst().DEFAULT_LANGUAGE == "en_US") return PlayerNameForDisplay(name);
    return Context::Filled("[/s.default_fleet_name]", {name.substr(DEFAULT_NAME.size())});
}

std::string BaseFleetController::GetState() const {
    return CurrentContext() ? Node().GetValueOrElse("state", "") : std::string();
}

bool BaseFleetController::IsOverweight() const {
    float mass = 0, most = 0;
    return !CurrentContext() || !Node().TryGetValue("mass", mass)
        || !Context::Root().TryGetValue("instances.base.RepairYard.maxFleetMass", most) || mass > most;
}

bool BaseFleetController::CanHold(int ships, float mass) {
    return ships <= MAX_SHIPS && mass <= Context::Root().GetValueOrElse("instances.base.RepairYard.maxFleetMass", 0.f);
}

void BaseFleetController::ResponseOnMass() {
    if (mOverweightWarning.MustTell(IsOverweight(), !OnOverweight.IsEmpty())) OnOverweight.Raise();
}

// The server may answer an order with nothing but the fleet's new "state", for example when a free repair ends at once.
// This event tells the buttons that wait for the answer.
void BaseFleetController::ResponseOnState() { doors::RootView::OnOrderAnswered.Raise(); }

void BaseFleetController::SetMetaId(int mapId) {
    if (std::exchange(mMetaId, mapId) != mapId) OnMetaId.Raise(mapId);
}

void BaseFleetController::SetMetaInstanceId(std::string id) { mMetaInstanceId = std::move(id); }

void BaseFleetController::ResponseOnMap(int mapId) {
    SetMetaId(mapId);
    if (!CurrentContext()) return;
    if (!MetaUtils::IsNonResidentialSector(mapId)) return Node().SetItem("meta_short_name", ToText(mapId));
    const std::string name = Context::Root().GetValueOrElse(
        "nonResidentialSectorThemes." + ToText(MetaUtils::GetSectorSlot(mapId) - 1) + ".shortName", "");
    Node().SetItem("meta_short_name", name.empty() ? "[/s.sectorui_aliensectorlabel_short]" : name);
}

void BaseFleetController::ResponseOnCommander(int commanderId) {
    Node().SetItem(
        "commander", commanderId < 1 ? ">!/static.emptyFleetCommander" : ">!/instances.base." + ToText(commanderId));
    OnStatsUpdate.Raise();
}

void BaseFleetController::ResponseOnFlagshipType(const std::string& type) {
    Node().SetItem("flagshipTypeRedirect", ">/objects." + (type.empty() ? "EmptyHull" : type));
    Node().SetItem(
        "hasAllianceFlagship", type.empty() ? 0 : Node().GetValueOrElse("flagshipTypeRedirect.isAllianceFlagship", 0));
}

void BaseFleetController::ResponseOnFlagshipComponent(const std::string& type) {
    Node().SetItem("abilityCompRedirect", type == "None" ? ">!/static.fleetAbilityComp" : ">!/objects." + type);
}

void BaseFleetController::ResponseOnRemoteRepairComplete() {
    HUDNotificationManager::Notify({.NoteType = "RemoteRepair",
        .ScriptId = "remoterepair." + Id(),
        .Message = Node().Process("[/s.notification_RemoteRepairComplete_upper]"),
        .MessageTarget = Node().Process("[/s.notification_RemoteRepairComplete_lower]"),
        .Priority = 3,
        .AlwaysShows = true});
}

// ---- Ships ----

void BaseFleetController::ResponseOnInstancePropertyEquip(LineSubject, Text slotId, Text shipId) {
    const Ref<BaseController> base = Controller();
    const Ref<ObjectController> found = base ? base->FindObj(shipId) : nullptr;
    auto* component = dynamic_cast<IComponentController*>(found.Get());
    if (!component) {
        log.Error(Id(), ": Unable to find component '", shipId, "', for equipping to slot: ", slotId,
            ", Instance Type: ", found ? TypeName(typeid(*found)) : "null");
        return log.Remote("CRITICAL.BaseFleetController.ResponseOnInstancePropertyEquip",
            "Unable to find component to equip to a slot");
    }
    EquipComponent(slotId, *component);
    base->OnFleetConfigurationChanged.Raise(shipId);
}

// Puts a ship into a slot of the fleet. The ship that was there before leaves the fleet, unless it is also in another
// slot, as when two ships swap their slots.
void BaseFleetController::EquipComponent(Text slotId, IComponentController& component) {
    const Ref<IComponentController> last = mEquipment.InSlot(slotId);
    const EquipedComponent entry{std::string(slotId), &component};
    int id = BaseShipController::NO_FLEET;
    if (!FromText(Id(), id)) log.Warn(Id(), " is no number");
    component.OnEquippedTo(*this, slotId);
    if (last && last.Get() != &component) OnEquipmentChange.Raise({entry.SlotId, last}, entry);
    if (IsDisposed()) return;
    mEquipment.Put(entry);
    if (const Ref<BaseShipController> ship = dynamic_cast<BaseShipController*>(last.Get());
        IsAlive(ship.Get()) && ship->Fleet() == id && !mEquipment.Has(*ship))
        ship->SetInFleet(BaseShipController::NO_FLEET);
    if (IsDisposed()) return;
    Node().Get("slots")->SetItem(slotId, ">/" + dynamic_cast<ObjectController&>(component).FullContextStr());
    const Ref<BaseShipController> ship = dynamic_cast<BaseShipController*>(&component);
    if (IsAlive(ship.Get()) && ship->IsAvailableShip()) ship->SetInFleet(id);
    OnEquip.Raise(entry);
}

std::map<int, Ref<BaseShipController>> BaseFleetController::GetFleetShips() const {
    std::map<int, Ref<BaseShipController>> ships;
    for (const EquipedComponent& entry : mEquipment.Entries()) {
        auto* ship = dynamic_cast<BaseShipController*>(entry.Component.Get());
        int slot = 0;
        if (IsAlive(ship) && FromText(entry.SlotId, slot)) ships.emplace(slot, ship);
    }
    return ships;
}

// The fleet's experience is between the sum of all ships' experience and six times the experience of the best ship.
// "fleetXpWeight" of the definitions decides where it is between the two.
int64_t BaseFleetController::CalculateFleetXP() const {
    int64_t sum = 0, most = 0;
    for (const auto& [slot, ship] : GetFleetShips()) {
        const int64_t xp = std::max(ship->Node().GetValueOrElse("xp", int64_t(0)), int64_t(0));
        sum += xp;
        most = std::max(most, xp);
    }
    const float all = static_cast<float>(sum), best = static_cast<float>(MAX_SHIPS * most);
    const float weight = Context::Root().GetValueOrElse("global.vars.fleetXpWeight", 0.f);
    return weight == 0 ? sum : ToLong(all + weight * (best - all));
}

// ---- Orders ----

void BaseFleetController::AddShipToFleet(Text repairYardId, int slotIndex, Text shipId) const {
    if (!IsDisposed()) return Comms()->FleetEquip(repairYardId, Id(), ToText(slotIndex), shipId);
    log.Error("Requested to change the ships of a disposed fleet. RepairYardId: ", repairYardId, ", fleetId: ", Id(),
        ", slotIndex: ", slotIndex, ", shipId: ", shipId);
    log.Remote("ERROR.BaseFleetController.AddShipToFleet", "Requested to change the ships of a disposed fleet");
}

void BaseFleetController::RepairFleet(Text repairYardId, bool isInstant) const {
    Comms()->Repair(repairYardId, Id(), isInstant ? 1 : 0);
}

void BaseFleetController::RepairMetaFleet(Text repairYardId) const { Comms()->RepairMeta(repairYardId, Id()); }

void BaseFleetController::RecallFleet() const { Comms()->Recall(Id()); }

// ---- The price of a repair away from the base; the best discount applies ----

static float BestRepairDiscount() {
    float best = 0;
    for (const CostModifier::CurrentModifier& modifier : CostModifier::Inst().GetModifierList("PeakSpend")) {
        const bool isForRepairs = modifier.category == REPAIR_CATEGORY || modifier.category == REMOTE_REPAIR_CATEGORY;
        if (!isForRepairs || modifier.currency != CostModifier::MOD_TIME
            || modifier.subCategory != CostModifier::EMPTY_SUB_CATEGORY || modifier.multiplier <= 0)
            continue;
        if (best == 0 || modifier.multiplier < best) best = modifier.multiplier;
    }
    return best;
}

void BaseFleetController::HandleOnModifiersUpdated(Text category, Text, Text currency) {
    if ((category == REPAIR_CATEGORY || category == REMOTE_REPAIR_CATEGORY) && currency == CostModifier::MOD_TIME)
        UpdateMetaRepairCost(BestRepairDiscount());
}

// The price of a repair depends on several values, which the server may send in any order. A price with a discount is
// calculated by the client.
void BaseFleetController::ResponseOnMetaRepair() {
    if (const float best = BestRepairDiscount(); best > 0) UpdateMetaRepairCost(best);
}

void BaseFleetController::UpdateMetaRepairCost(float discount) const {
    if (!CurrentContext() || Node().GetValueOrElse("metaRepairCost", 0) <= 0) return;
    const int coins = Node().GetValueOrElse("baseMetaRepairCost", 0);
    const int seconds = Node().GetValueOrElse("baseMetaRepairTime", 0);
    if (coins <= 0 || seconds <= 0) return;
    const int least = doors::RootView::FeatureState(GameFeatureController::FLAG_MIN_REMOTE_REPAIR_COST);
    const int discounted = doors::RootView::CalculateInstantCost(std::floor(discount * static_cast<float>(seconds)), 0);
    Node().SetItem("metaRepairCost", discount == 0 ? coins : std::max(discounted, least));
}

}  // namespace qd
