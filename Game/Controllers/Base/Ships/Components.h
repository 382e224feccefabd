#pragma once
#include "Game/Controllers/ObjectController.h"
#include <string>
#include <vector>

namespace qd {

// Anything that can be in a slot of a ship, fleet or building. Ships and buildings can be in slots, too.
class IComponentController {
public:
    virtual const ObjectController& AsObject() const = 0;
    virtual bool IsModule() const { return false; }
    virtual bool IsHangar() const { return false; }
    virtual bool IsShield() const { return false; }
    virtual bool IsWeapon() const { return false; }
    virtual bool IsModuleSkin() const { return false; }
    virtual bool DoIdleAnimation() const { return false; }
    // True for an unsaved design of a ship or building, whose components may still belong to a real ship or building.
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

// The functions of a building that its components and its view need.
class IModuleController {
public:
    virtual bool IsPowered() const = 0;
    virtual const std::vector<EquipedComponent>& EquipedComponents() const = 0;
    virtual IComponentController* GetComponentInSlot(std::string_view slotId) const = 0;
    // Applies the building's boosters to a weapon's range. `categories` and `types` describe the weapon, as lists with
    // commas.
    virtual void CalculateRange(
        std::string_view categories, std::string_view types, float& rangeMin, float& rangeMax) = 0;
protected:
    virtual ~IModuleController() = default;
};

class IWeaponComponentController {
public:
    // Call it when the boosters of the weapon's building have changed.
    virtual void UpdateWeaponBoosters(IModuleController& module) = 0;
protected:
    virtual ~IWeaponComponentController() = default;
};

// Writes to a component's node in which slot it is, and adds a link to the ship or building with this slot. `key` is
// the name of the link: "module" or "ship".
void WriteSlot(Context& node, std::string_view key, const IComponentController& holder, std::string_view slotId);

}  // namespace qd
