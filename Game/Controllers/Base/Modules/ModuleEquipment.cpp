#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/ComponentController.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Game/Utils/Stats/WeaponRange.h"

namespace qd {

void ModuleController::ResponseOnInstancePropertyEquip(LineSubject, Text slotId, Text componentId) {
    const Ref<BaseController> base = Controller();
    const Ref<ComponentController> component = base ? base->FindObj<ComponentController>(componentId) : nullptr;
    if (component) return EquipComponent(slotId, *component);
    log.Error(Id(), ": Unable to find component '", componentId, "', for equipping to slot: ", slotId);
    log.Remote("CRITICAL.ModuleController.ResponseOnInstancePropertyEquip",
        "Unable to find component when equipping to a module controller. (See log for more info)");
}

void ModuleController::EquipComponent(Text slotId, IComponentController& component) {
    const Ref<IComponentController> last = GetComponentInSlot(slotId);
    if (last.Get() == &component) return;
    const EquipedComponent entry{std::string(slotId), &component};
    component.OnEquippedTo(*this, slotId);
    if (last) OnEquipmentChange.Raise({entry.SlotId, last}, entry);
    if (IsDisposed()) return component.OnUnequippedFrom(*this, slotId);
    mEquipment.Put(entry);
    if (last && !mEquipment.Has(*last)) {  // a component that was moved to another slot is still equipped
        OnComponentUnEquipped(*last);
        last->OnUnequippedFrom(*this, slotId);
    }
    Node().Get("slots")->SetItem(slotId, ">/" + dynamic_cast<ObjectController&>(component).FullContextStr());
    UpdateWeaponBoosters();
    const bool isArmed = std::ranges::any_of(mEquipment.Entries(), [](const EquipedComponent& each) {
        return dynamic_cast<const IWeaponComponentController*>(each.Component.Get()) != nullptr;
    });
    Node().SetItem("isUnarmed", !isArmed && Node().GetValueOrElse("type.category", "") == "turret" ? 1 : 0);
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

// ---- Allowed equipment ----

bool ModuleController::CanEquipItem(Text itemId) const {
    if (itemId == EMPTY_COMPONENT) return true;
    const Context* item = Context::Root().Exists("objects." + std::string(itemId));
    return item && CanEquip(*item);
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
    for (const EquipedComponent& entry : std::vector(mEquipment.Entries()))
        if (auto* weapon = dynamic_cast<IWeaponComponentController*>(entry.Component.Get()))
            weapon->UpdateWeaponBoosters(*this);
}

void ModuleController::CalculateRange(Text categories, Text types, float& rangeMin, float& rangeMax) {
    WeaponRange range(categories, types);
    for (const EquipedComponent& entry : mEquipment.Entries()) range.AddBooster(TypeOf(entry));
    if (CurrentContext()) range.AddHidden(Node());
    range.Apply(rangeMin, rangeMax);
    mRangeMax.Set(std::max(mRangeMax.Get(), rangeMax));
}

}  // namespace qd
