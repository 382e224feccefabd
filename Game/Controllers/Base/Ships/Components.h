#pragma once
#include "Game/Controllers/ObjectController.h"
#include <string>
#include <vector>

namespace qd {

// Anything that can be in a slot of a ship, fleet or module. Ships and modules can be in slots, too.
class IComponentController {
public:
    virtual const ObjectController& AsObject() const = 0;
    virtual bool IsModule() const { return false; }
    virtual bool IsHangar() const { return false; }
    virtual bool IsShield() const { return false; }
    virtual bool IsWeapon() const { return false; }
    virtual bool IsModuleSkin() const { return false; }
    virtual bool DoIdleAnimation() const { return false; }
    // true: an unsaved design, which takes no components from ships or modules
    virtual bool IsEditPreview() const { return false; }
    virtual void OnEquippedTo(IComponentController& holder, std::string_view slotId) = 0;
    virtual void OnUnequippedFrom(IComponentController& holder, std::string_view slotId) = 0;
protected:
    virtual ~IComponentController() = default;
};

struct EquipedComponent {
    std::string SlotId;
    Ref<IComponentController> Component;
};

// The functions of a module that its components and its picture need.
class IModuleController {
public:
    virtual bool IsPowered() const = 0;
    virtual const std::vector<EquipedComponent>& EquipedComponents() const = 0;
    virtual IComponentController* GetComponentInSlot(std::string_view slotId) const = 0;
    // Applies the module's boosters to the range of a weapon. `categories` and `types` are those of the weapon, as
    // lists with commas.
    virtual void CalculateRange(
        std::string_view categories, std::string_view types, float& rangeMin, float& rangeMax) = 0;
protected:
    virtual ~IModuleController() = default;
};

class IWeaponComponentController {
public:
    // called when the boosters of the weapon's module have changed
    virtual void UpdateWeaponBoosters(IModuleController& module) = 0;
protected:
    virtual ~IWeaponComponentController() = default;
};

// Writes to a component's node in which slot of `holder` the component is. `key` is "module" or "ship".
void WriteSlot(Context& node, std::string_view key, const IComponentController& holder, std::string_view slotId);

}  // namespace qd
