#include "Game/Entity/Module.h"
#include "Game/Controllers/Base/Ships/ComponentController.h"
#include "Game/Data/MapObjectParams.h"
#include "Game/Entity/ModuleComponent.h"
#include "Lib/Engine/Entity/EntityManager.h"

namespace qd {

void Module::Init() {
    BaseObject::Init();
    if (const auto* module = dynamic_cast<const IModuleController*>(Controller()))
        for (const EquipedComponent& entry : std::vector(module->EquipedComponents())) OnEquipComponent(entry);
}

void Module::Dispose() {
    mSlotComponents.clear();  // `BaseObject::Dispose` disposes the parts
    SafeDispose(mRange);
    mShield.Hide();
    BaseObject::Dispose();
}

// Whether a part is drawn on its building. Unless the part's definition says otherwise, only weapons are.
static bool IsSeen(const IComponentController& component, const ObjectController& object) {
    if (component.IsHangar() || component.IsShield() || component.IsModuleSkin()) return false;
    return EqualIgnoringCase(
        object.Node().GetValueOrElse("type.visible", component.IsWeapon() ? "true" : "false"), "true");
}

void Module::OnEquipComponent(const EquipedComponent& entry) {
    if (!FindDummy(entry.SlotId)) return;  // the building's look has no place for that slot
    if (const auto old = mSlotComponents.find(entry.SlotId); old != mSlotComponents.end()) {
        old->second->Dispose();
        mSlotComponents.erase(old);
    }
    auto* object = dynamic_cast<ObjectController*>(entry.Component.Get());
    if (!object || !IsSeen(*entry.Component, *object)) return;
    constexpr std::string_view BEFORE = "component/", AFTER = "/descriptor.txt";
    std::string look = object->Node().GetValueOrElse("type.descriptor", "");
    if (look.starts_with(BEFORE)) look.erase(0, BEFORE.size());
    if (look.ends_with(AFTER)) look.resize(look.size() - AFTER.size());
    EntityManager::Inst().Register<ModuleComponent>("ModuleComponent");
    EntityManager::Inst().LoadParams("GameAssets/ModuleComponents/" + look + ".template",
        EntityManager::EntityCall::Make<&Module::OnEquipLoaded>(this, entry.SlotId, object));
}

void Module::OnEquipLoaded(Ref<Entity> entity, std::string_view slot, ObjectController& component) {
    const auto* module = dynamic_cast<const IModuleController*>(Controller());
    const Vector3* place = FindDummy(slot);
    const Ref<ModuleComponent> part = dynamic_cast<ModuleComponent*>(entity.Get());
    if (!part || !place || !module) return;
    // another part was fitted to the slot while the picture of this one was loading
    if (dynamic_cast<const ObjectController*>(module->GetComponentInSlot(slot)) != &component) return;
    part->SetOption(NoEvents);
    mSlotComponents.insert_or_assign(std::string(slot), part);
    AddChild(part);
    part->Init();
    part->InitComponent(*this, component, Vector2(*place));
}

// ---- Shield and range ----

void Module::RenderShield() {
    const auto* module = IsShieldSeen() ? dynamic_cast<const IModuleController*>(Controller()) : nullptr;
    if (module)
        mShield.Update(*module, dynamic_cast<const ModuleParams*>(GetVisualParams()),
            {AbsArea().x, AbsArea().y, Area().width, Area().height}, IsShieldUp());
    else mShield.Hide();
}

ModuleFireArcMesh::Ranges Module::WeaponRange() const {
    const auto* module = dynamic_cast<const IModuleController*>(Controller());
    ModuleFireArcMesh::Ranges range;
    if (!module) return range;
    for (const EquipedComponent& entry : module->EquipedComponents())
        if (const auto* weapon = dynamic_cast<const WeaponComponentController*>(entry.Component.Get()))
            range.Add(weapon->RangeMin, weapon->RangeMax);
    return range;
}

void Module::RenderRange() {
    const ModuleFireArcMesh::Ranges range = IsRangeSeen() ? WeaponRange() : ModuleFireArcMesh::Ranges();
    if (range.Max > 0 && !mRange) mRange = New<ModuleRange>(RangeLook());
    if (mRange) mRange->Update(range, range.Max > 0 ? OnGrid()->GridSize() : Vector2(0), AbsArea().Center(), *Iso());
}

void Module::Render(const Vector2& position) {
    BaseObject::Render(position);
    RenderShield();
    RenderRange();
}

}  // namespace qd
