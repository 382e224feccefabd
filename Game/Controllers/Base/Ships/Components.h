#pragma once
#include "Game/Controllers/ObjectController.h"
#include <string>
#include <vector>

namespace qd {

// What can stand in a slot of a ship, fleet or module; ships and modules can, too.
class IComponentController {
public:
    virtual const ObjectController& AsObject() const = 0;
    virtual bool IsModule() const { return false; }
    virtual bool IsHangar() const { return false; }
    virtual bool IsShield() const { return false; }
    virtual bool IsWeapon() const { return false; }
    virtual bool IsModuleSkin() const { return false; }
    virtual bool DoIdleAnimation() const { return false; }
    virtual bool IsEditPreview() const { return false; }  // an unsaved design, which takes its components from nobody
    virtual void OnEquippedTo(IComponentController& holder, std::string_view slotId) = 0;
    virtual void OnUnequippedFrom(IComponentController& holder, std::string_view slotId) = 0;
protected:
    virtual ~IComponentController() = default;
};

struct EquipedComponent {
    std::string SlotId;
    Ref<IComponentController> Component;
};

// A module, as its components and its picture know it.
class IModuleController {
public:
    virtual bool IsPowered() const = 0;
    virtual const std::vector<EquipedComponent>& EquipedComponents() const = 0;
    virtual IComponentController* GetComponentInSlot(std::string_view slotId) const = 0;
    // Applies the module's boosters to the range of a weapon. Its categories and types are lists with commas.
    virtual void CalculateRange(
        std::string_view categories, std::string_view types, float& rangeMin, float& rangeMax) = 0;
protected:
    virtual ~IModuleController() = default;
};

class IWeaponComponentController {
public:
    virtual void UpdateWeaponBoosters(IModuleController& module) = 0;  // the boosters of its module have changed
protected:
    virtual ~IWeaponComponentController() = default;
};

// Writes to a component's node in which slot of `holder` it stands; `key` is "module" or "ship".
void WriteSlot(Context& node, std::string_view key, const IComponentController& holder, std::string_view slotId);

}  // namespace qd
