#pragma once
#include "Platform/Base/Object.h"
#include <string>
#include <vector>

namespace qd {

// What can stand in a slot of a ship, fleet or module; ships and modules can, too.
class IComponentController {
public:
    virtual bool IsHangar() const { return false; }
    virtual bool IsShield() const { return false; }
    virtual bool IsWeapon() const { return false; }
    virtual bool IsModuleSkin() const { return false; }
    virtual bool DoIdleAnimation() const { return false; }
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
protected:
    virtual ~IModuleController() = default;
};

}  // namespace qd
