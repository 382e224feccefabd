#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Game/Utils/SkinRules.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Event/AnswerTimeout.h"

namespace qd {

const LineTable<BaseShipController> BaseShipController::LINES{
    // puts a part into a slot of the ship
    {decltype(LINES)::On<&BaseShipController::ResponseOnInstancePropertyEquip>("e")},
};
const LineTable<BaseShipController> BaseShipController::EVENTS(
    {
        // the ship is the next version of the ship OLD_ID, which is gone
        {decltype(EVENTS)::On<&BaseShipController::ResponseOnUpgraded>("u")},
        // the player has recycled the ship on another device
        {decltype(EVENTS)::On<&BaseShipController::Dispose>("d")},
    },
    2);
const PropertyTable<BaseShipController> BaseShipController::PROPERTIES{
    {decltype(PROPERTIES)::On<&BaseShipController::ResponseOnMass>("mass")},
    {decltype(PROPERTIES)::On<&BaseShipController::ResponseOnArmor>("armor_health")},
    {decltype(PROPERTIES)::On<&BaseShipController::ResponseOnDps>("dps")},
    {decltype(PROPERTIES)::On<&BaseShipController::ResponseOnActiveHull>("activeHull")},
};

void BaseShipController::Init() {
    ComponentController::Init();
    WriteDefaults();
    ShowPicture();
    const Context* type = Node().Exists("type");
    mHullType = type ? GetHullCategory(*type) : HULL_CATEGORIES::none;
    const Ref<BaseController> base = Controller();
    const auto* factory = base->GetMainBaseObject<ShipFactoryController>(BaseNames::TAG_SHIPFACTORY);
    if (mHullType == HULL_CATEGORIES::empty || (factory && factory->IsTemplateHull(Id()))) SetAsHull();
    else if (base->InitialDataLoaded() && !IsEditPreview()) ClientSettingsManager::Inst().AddHull(Id());
}

void BaseShipController::WriteDefaults() {
    Write({{"isHull", 0}, {"Fleet", ">/static.emptyBaseFleet"}, {"armor_health", 0}, {"mapSpeed", 0},
        {"sectorSpeed", 0}, {"cargo_capacity", 0}, {"turretArc", 0}, {"turretRangeModifier", 0}, {"speed", 0.f},
        {"rotation_speed", 0.f}, {"dps", 0}, {"phasicDPS", 0}, {"mass", 0}, {"strafe_speed", 0.f}, {"totalRes", 0},
        {"totalHealth", 0}, {"health", 1.f}, {"isBuilding", 0}, {"isInFactory", 0}, {"isOverweight", 0},
        {"specResist", 0.f}, {"gravResist", 0.f}, {"pyroResist", 0.f}, {"pvpVictoryRecovery", 0.f},
        {"currentSpawners", "None"}, {"shield_health", 0}, {"shield_rechargeRate", 0.f}, {"shield_rechargeDelay", 0.f},
        {"shield_damageratio.spec", 0.9f}, {"shield_category", ""}, {"shield_rechargeWhenDepleted", -1},
        {"lifeStealArmor_health", 0}, {"lifeStealArmor_defenseRatio", 0.9f}, {"lifeStealArmor_damRatio", 0},
        {"lifeStealArmor_healRatio", 0}, {"lifeStealArmor_healShipDeath", 0.f}, {"phaseScreen_health", 0},
        {"phaseScreen_phaseChargePercent", 0.f}, {"phaseScreen_phaseDrainPercent", 0.f}, {"phaseScreen_category", ""},
        {"primeShift_triggerThreshold", 0.f}, {"primeShift_chargeRateDef", 0.f}, {"primeShift_chargeRateAtk", 0.f},
        {"primeShift_chargeRateTimer", 0.f}, {"primeShift_drainRate", 0.f}, {"primeShift_drainRateTimer", 0.f}});
    if (const Ref<Context> types = Context::Root().Exists("damageTypes"))
        for (const Text key : types->Keys()) {
            const Context* type = types->Exists(key);
            const std::string name = type ? type->GetValueOrElse("dataName", "") : std::string();
            if (name.empty()) continue;
            Write({{"shieldDamageModifiers." + name, 0.f}, {"screenDamageModifiers." + name, 0.f}});
            if (FindIgnoringCase(name, "nebula") == Text::npos) Node().SetItem("lifeStealArmor_healBonus." + name, 0);
        }
    if (const GameState* definitions = GameState::Current())
        for (const Text list :
            {"statsPopupDefenseShield", "statsPopupDefenseAblative", "statsPopupDefenseScreen", "statsPopupPrimeshift"})
            definitions->AddStatsPopupContextListWithContextKey(CurrentContext(), list);
}

void BaseShipController::Dispose() {
    if (IsDisposed()) return;
    for (const EquipedComponent& entry : mEquipment.TakeAll()) entry.Component->OnUnequippedFrom(*this, entry.SlotId);
    if (const Ref<BaseController> base = Controller()) base->Counts().RequestShipCount();
    ForgetRefitRequest();
    ComponentController::Dispose();
}

bool BaseShipController::Dispatch(Tokens line) {
    return LINES.Dispatch(*this, line) || ComponentController::Dispatch(line);
}

bool BaseShipController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || ComponentController::DispatchEvent(line);
}

void BaseShipController::OnPropertySet(Text name, const Value& value) {
    if (name == "spawnerTypes") {  // the types of the ships that this ship launches, with colons between them
        Node().SetPlainText("currentSpawners", value.Text().empty() ? "None" : value.Text());
        return ShowDps();
    }
    ComponentController::OnPropertySet(name, value);
    if (!IsDisposed()) PROPERTIES.Dispatch(*this, name, value);
}

// ---- Properties ----

HULL_CATEGORIES BaseShipController::GetHullCategory(const Context& definition) {
    if (definition.GetValueOrElse("type", "") == "EmptyHull") return HULL_CATEGORIES::empty;
    HULL_CATEGORIES category;
    const bool isKnown = EnumValue(definition.GetValueOrElse("hullCategory", ""), category)
        && category >= HULL_CATEGORIES::corvette && category < HULL_CATEGORIES::count;
    return isKnown ? category : HULL_CATEGORIES::none;
}

void BaseShipController::SetAsHull() {
    mIsHull = true;
    Node().SetItem("isHull", 1);
    ClientSettingsManager::Inst().RemoveHull(Id());
    if (const Ref<BaseController> base = Controller()) base->Counts().RequestShipCount();
    if (!HoldsComponents())
        for (const EquipedComponent& entry : std::vector(mEquipment.Entries()))
            entry.Component->OnUnequippedFrom(*this, entry.SlotId);
}

void BaseShipController::SetIsConstructing(bool isConstructing) {
    mIsConstructing = isConstructing;
    if (CurrentContext()) Node().SetItem("isBuilding", isConstructing ? 1 : 0);
}

void BaseShipController::SetInFactory(bool isInFactory) {
    mIsInFactory = isInFactory;
    if (CurrentContext()) Node().SetItem("isInFactory", isInFactory ? 1 : 0);
}

void BaseShipController::SetInFleet(int fleet) {
    mFleet = fleet;
    if (CurrentContext())
        Node().SetItem("Fleet", fleet == NO_FLEET ? ">/static.emptyBaseFleet" : ">/instances.base." + ToText(fleet));
    if (fleet != NO_FLEET) ClientSettingsManager::Inst().RemoveHull(Id());
}

void BaseShipController::ResponseOnActiveHull(int isActive) {
    if (isActive == 1) SetInFleet(NO_FLEET);
}

void BaseShipController::ResponseOnMass() {
    const bool isOverweight = !IsMassOk();
    Node().SetItem("isOverweight", isOverweight ? 1 : 0);
    if (mOverweightWarning.MustTell(isOverweight)) OnOverweight.Raise();
}

void BaseShipController::ResponseOnDps(int dps) {
    mDps = dps;
    ShowDps();
}

void BaseShipController::ShowDps() const {
    int dps = mDps;
    const std::string spawners = Node().GetValueOrElse("currentSpawners", "None");
    for (const Text spawner : Split(spawners, ':'))
        if (!spawner.empty()) dps += Context::Root().GetValueOrElse("spawnShips." + std::string(spawner) + ".dps", 0);
    Node().SetItem("dps", dps);
}

void BaseShipController::ResponseOnUpgraded(LineSubject, Text oldId) {
    const Ref<BaseController> base = Controller();
    if (const Ref<BaseShipController> old = base->FindObj<BaseShipController>(oldId); old && old.Get() != this)
        old->Dispose();
    OnShipUpgraded.Raise(oldId);
    base->OnShipUpgraded.Raise(*this, oldId);
}

// ---- Equipment ----

void BaseShipController::ResponseOnInstancePropertyEquip(LineSubject, Text slotId, Text componentId) {
    const Ref<BaseController> base = Controller();
    const Ref<ObjectController> found = base ? base->FindObj(componentId) : nullptr;
    if (auto* component = dynamic_cast<IComponentController*>(found.Get())) return EquipComponent(slotId, *component);
    log.Error(Id(), ": Unable to find component '", componentId, "', for equipping to slot: ", slotId,
        ", Instance Type: ", found ? TypeName(typeid(*found)) : "null");
    log.Remote("CRITICAL.BaseShipController.ResponseOnInstancePropertyEquip",
        "Unable to find component for equipping to ship. (See log for more info)");
}

static bool IsSkin(const EquipedComponent& entry) {
    static const ContextPath CATEGORY("category");
    const Context* type = TypeOf(entry);
    return type && type->Item(CATEGORY).Text() == "skin";
}

void BaseShipController::EquipComponent(Text slotId, IComponentController& component) {
    const Ref<IComponentController> last = mEquipment.InSlot(slotId);
    const EquipedComponent entry{std::string(slotId), &component};
    mEquipment.Put(entry);
    if (HoldsComponents()) {
        component.OnEquippedTo(*this, slotId);
        // a component that was moved to another slot is still equipped
        if (last && !mEquipment.Has(*last)) last->OnUnequippedFrom(*this, slotId);
    }
    // The ship's picture changes when it gets or loses a skin. A disposed component has no type, so it may have been a
    // skin.
    const EquipedComponent before{entry.SlotId, last};
    if (IsSkin(entry) || (last && (IsSkin(before) || !TypeOf(before)))) ShowPicture();
    OnComponentEquipped(entry);
}

void BaseShipController::ShowPicture() const {
    std::string skin;
    for (const EquipedComponent& entry : mEquipment.Entries())
        if (IsSkin(entry)) skin = TypeNameOf(entry);
    Node().SetItem("picture", std::string_view(SkinRules::ShipPicture(ShipType(), skin)));
    Node().SetPlainText("paint", skin.empty() ? "" : Node().GetValueOrElse("type.skins." + skin + ".skin", ""));
}

bool BaseShipController::HasPersistentComponent() const {
    return std::ranges::any_of(mEquipment.Entries(), [](const EquipedComponent& entry) {
        const Context* type = TypeOf(entry);
        return type && PersistentComponentController::IsPersistentComponent(*type);
    });
}

bool BaseShipController::CanEquipItem(Text itemType) const {
    if (itemType == EMPTY_COMPONENT) return true;
    const Context* item = Context::Root().Exists("objects." + std::string(itemType));
    return item && CanEquip(*item);
}

// Whether the item's definition allows this hull. The definition can list the types, categories and slots of hulls that
// can carry the item. An empty list allows all hulls.
bool BaseShipController::CheckEquipRestrictions(const Context& item) const {
    const Context* hull = Node().Exists("type");
    if (!hull) return false;
    const auto allows = [&](Text restriction, const std::vector<std::string>& values) {
        const std::string list = item.GetValueOrElse(restriction, "");
        const auto allowed = Split(list, ',');
        return list.empty() || std::ranges::any_of(values, [&](const std::string& value) {
            return std::ranges::find(allowed, value) != allowed.end();
        });
    };
    const auto has = [&](Text key) { return hull->GetValueOrElse(key, ""); };
    std::vector<std::string> slots, types{has("type")};
    const std::string all = has("slots");
    for (const Text slot : Split(all, ',')) slots.emplace_back(slot.substr(0, 2));
    if (const std::string core = has("coreHullRef"); !core.empty()) types.push_back(core);
    const bool isCategoryOk = allows("equipHullCategoryRestriction", {has("hullCategory")}),
               isRoleOk = allows("equipRoleRestriction", {has("role")});
    const bool hasBoth = !item.GetValueOrElse("equipHullCategoryRestriction", "").empty()
        && !item.GetValueOrElse("equipRoleRestriction", "").empty();
    if (!(hasBoth ? isCategoryOk || isRoleOk : isCategoryOk && isRoleOk)) return false;
    if (!allows("equipSlotRestriction", slots) || !allows("equipHullTypeRestriction", types)
        || !allows("equipFactionRestriction", {has("faction")})
        || !allows("equipTierRestriction", {ToText(hull->GetValueOrElse("tier", 0))}))
        return false;
    if (item.GetValueOrElse("category", "") != "skin") return true;
    const Context* skins = hull->Exists("skins");
    const std::string type = item.GetValueOrElse("type", "");
    return skins && !type.empty() && skins->GetRawValue(type);
}

std::string BaseShipController::GenerateTemplateString() const {
    std::string text = ShipType();
    for (const EquipedComponent& entry : mEquipment.Entries())
        if (const std::string type = TypeNameOf(entry); !type.empty()) text += "," + entry.SlotId + ":" + type;
    return text;
}

static std::string WithoutMarkup(std::string text) {
    for (size_t from = text.find('<'); from != text.npos; from = text.find('<', from)) {
        const size_t to = text.find('>', from);
        if (to == text.npos) break;
        text.erase(from, to - from + 1);
    }
    return text;
}

std::string BaseShipController::GenerateFriendlyNameTemplateString() const {
    std::string text = WithoutMarkup(Node().GetValueOrElse("type.nameAndLevel", ""));
    if (text.empty()) return "[Empty Slot]";
    text += ": ";
    std::vector<std::string> seen;
    const auto tally = CreateEquipmentTally();
    for (const EquipedComponent& entry : mEquipment.Entries()) {
        const std::string type = TypeNameOf(entry);
        if (type.empty() || std::ranges::find(seen, type) != seen.end()) continue;
        seen.push_back(type);
        text += ToText(tally.at(type)) + " x " + WithoutMarkup(TypeOf(entry)->GetValueOrElse("nameAndLevel", ""))
            + ", ";
    }
    return Context::Root().Process(text);
}

// ---- Orders ----

// Asks the server for a design to refit this ship. Only one ship can wait for a design at a time.
void BaseShipController::RefitHull(Text repairYardId) {
    constexpr double MAX_WAIT = 10;  // seconds
    Context& root = Context::Root();
    int id = 0;
    if (repairYardId.empty() || !FromText(Id(), id))
        return log.Warn("RefitHull called for ", Id(), " but repairYardId is null");
    if (const int pending = root.GetValueOrElse(BaseController::EDIT_HULL_REQUEST_CONTEXT, 0)) {
        if (pending != id)
            log.Warn("Trying to refit a hull when there is already a pending refit request for another hull");
        return;
    }
    root.SetItem(BaseController::EDIT_HULL_REQUEST_CONTEXT, id);
    mRefitFactoryId = repairYardId;
    doors::RootView::OnActionDenied.Add<&BaseShipController::OnRefitDenied>(this);
    mRefitRequest.Run(New<AnswerTimeout>(Call::Make<&BaseShipController::ForgetRefitRequest>(this), MAX_WAIT));
    if (IsMassOk()) Comms()->RefitInst(repairYardId, Id());
    else Comms()->RefitOverMassInst(repairYardId, Id());
}

void BaseShipController::OnRefitDenied(Text id, Text /*reason*/) {
    if (id == mRefitFactoryId) ForgetRefitRequest();
}

void BaseShipController::ForgetRefitRequest() {
    doors::RootView::OnActionDenied.Remove<&BaseShipController::OnRefitDenied>(this);
    mRefitRequest.End();
    Context& root = Context::Root();
    if (ToText(root.GetValueOrElse(BaseController::EDIT_HULL_REQUEST_CONTEXT, 0)) == Id())
        root.SetItem(BaseController::EDIT_HULL_REQUEST_CONTEXT, 0);
}

void BaseShipController::UpgradeShip() const {
    if (const std::string token = Node().GetValueOrElse("type.consumableContext.Id", "0");
        token != "0" && token != "-1")
        Comms()->UpgradeShip(Id(), token);
}

}  // namespace qd
