// What stands in the slots of a module.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/ComponentController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"

namespace qd {

static const Context* TypeOf(const EquipedComponent& entry) {
    const auto* object = dynamic_cast<const ObjectController*>(entry.Component.Get());
    return object && object->CurrentContext() ? object->CurrentContext()->Exists("type") : nullptr;
}

IComponentController* ModuleController::GetComponentInSlot(Text slotId) const {
    const auto found = std::ranges::find(mEquipedComponents, slotId, &EquipedComponent::SlotId);
    return found == mEquipedComponents.end() ? nullptr : found->Component.Get();
}

void ModuleController::ResponseOnInstancePropertyEquip(LineSubject, Text slotId, Text componentId) {
    const Ref<BaseController> base = Controller();
    const Ref<ComponentController> component = base ? base->FindObj<ComponentController>(componentId) : nullptr;
    if (component) return EquipComponent(slotId, *component);
    log.Error(Id(), ": Unable to find component '", componentId, "', for equipping to slot: ", slotId);
    log.Remote("CRITICAL.ModuleController.ResponseOnInstancePropertyEquip", "Unable to find component when equipping to a module controller. (See log for more info)");
}
void ModuleController::EquipComponent(Text slotId, IComponentController& component) {
    const Ref<IComponentController> last = GetComponentInSlot(slotId);
    if (last.Get() == &component) return;
    const EquipedComponent entry{std::string(slotId), &component};
    component.OnEquippedTo(*this, slotId);
    if (last) {
        OnEquipmentChange.Raise({entry.SlotId, last}, entry);
        OnComponentUnEquipped(*last);
        last->OnUnequippedFrom(*this, slotId);
    }
    if (IsDisposed()) return component.OnUnequippedFrom(*this, slotId);
    const auto place = std::ranges::find(mEquipedComponents, slotId, &EquipedComponent::SlotId);
    if (place == mEquipedComponents.end()) mEquipedComponents.push_back(entry);
    else *place = entry;
    Node().Get("slots")->SetItem(slotId, ">/" + dynamic_cast<ObjectController&>(component).FullContextStr());
    UpdateWeaponBoosters();
    OnComponentEquipped(entry);
}
void ModuleController::ResponseOnPersistentComponents(LineSubject, std::optional<Text> ids) {
    for (Text id : Split(ids.value_or(""), ';')) {
        const Ref<BaseController> base = Controller();
        const Ref<ComponentController> component = base ? base->FindObj<ComponentController>(id) : nullptr;
        if (!component) continue;
        mReservedComponents.push_back(component);
        component->ForceEquip(*this);
    }
}
void ModuleController::OnEquippedTo(IComponentController& holder, Text slotId) {
    if (CurrentContext()) WriteSlot(*CurrentContext(), "module", holder, slotId);
}

// ---- What may stand there ----

std::map<std::string, int> ModuleController::CreateEquipmentTally() const {
    std::map<std::string, int> tally;
    for (const EquipedComponent& entry : mEquipedComponents) {
        const Context* type = TypeOf(entry);
        const std::string name = type ? type->GetValueOrElse("type", "") : std::string();
        if (!name.empty() && name != "EmptyHullComponent") ++tally[name];
    }
    return tally;
}
std::vector<std::string> ModuleController::GetSlotTypes() const {
    const std::string all = CurrentContext() ? Node().GetValueOrElse("type.slotTypes", "") : std::string();
    std::vector<std::string> types;
    if (all.empty()) return types;
    for (Text type : Split(all, ','))
        if (std::ranges::find(types, type) == types.end()) types.emplace_back(type);
    return types;
}
int ModuleController::GetNumSlotType(Text slotType) const { return CurrentContext() ? Node().GetValueOrElse("type." + std::string(slotType), 0) : 0; }

bool ModuleController::CanEquipItem(Text itemId) const {
    if (itemId == "EmptyModuleComponent") return true;
    const Context* item = Context::Root().Exists("objects." + std::string(itemId));
    return item && (item->GetValueOrElse("consumableContext.displayCount", 0) > 0 || item->GetValueOrElse("cb", 0) == 1 || item->GetValueOrElse("numFree", 0) > 0);
}
bool ModuleController::CanEquipSkin(const Context& skin) const {
    const Context* modules = skin.Exists("modules");
    const std::string type = CurrentContext() ? Node().GetValueOrElse("type", "") : std::string();
    return modules && !type.empty() && modules->GetRawValue(type);
}
bool ModuleController::EquipToModule(Text moduleId, Text slotId, Text itemId) {
    if (!CanEquipItem(itemId) || !Comms()) return false;
    Comms()->Equip(moduleId, slotId, itemId);
    return true;
}

// ---- Boosters ----

void ModuleController::UpdateWeaponBoosters() {
    mRangeMax.Set(0);
    for (const EquipedComponent& entry : std::vector(mEquipedComponents))
        if (auto* weapon = dynamic_cast<IWeaponComponentController*>(entry.Component.Get())) weapon->UpdateWeaponBoosters(*this);
}
void ModuleController::CalculateRange(Text categories, Text types, float& rangeMin, float& rangeMax) {
    // A booster without a list fits all.
    const auto fits = [](const std::string& wanted, Text present) {
        const auto list = Split(present, ',');
        const auto has = [&](Text one) { return !one.empty() && std::ranges::find(list, one) != list.end(); };
        return wanted.find_first_not_of(',') == Text::npos || std::ranges::any_of(Split(wanted, ','), has);
    };
    struct { float Flat = 0, Kept = 1; } low, high;
    const auto apply = [&](const Context& booster) {
        low.Flat += booster.GetValueOrElse("weaponBoost_rangeMin", 0.f);
        high.Flat += booster.GetValueOrElse("weaponBoost_rangeMax", 0.f);
        low.Kept *= 1 - booster.GetValueOrElse("weaponBoost_rangeMinPercent", 0.f);
        high.Kept *= 1 - booster.GetValueOrElse("weaponBoost_rangeMaxPercent", 0.f);
    };
    for (const EquipedComponent& entry : mEquipedComponents) {
        const Context* type = TypeOf(entry);
        if (type && type->GetValueOrElse("category", "") == "weaponbooster" && fits(type->GetValueOrElse("boostCategory", ""), categories)
            && fits(type->GetValueOrElse("boostCategoryType", ""), types)) apply(*type);
    }
    const std::string hidden = CurrentContext() ? Node().GetValueOrElse("type.hiddenEquipment", "") : std::string();
    if (const Context* booster = hidden.empty() ? nullptr : Context::Root().Exists("objects." + hidden)) apply(*booster);
    rangeMin = low.Flat + (2 - low.Kept) * rangeMin;
    rangeMax = high.Flat + (2 - high.Kept) * rangeMax;
    mRangeMax.Set(std::max(mRangeMax.Get(), rangeMax));
}

}  // namespace qd
