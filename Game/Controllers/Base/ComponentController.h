#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Components.h"

namespace qd {

// An item that stands in slots of ships or modules: a shield, a hangar, a skin. Its node says where.
class ComponentController : public BaseObjectController, public IComponentController {
    using Text = std::string_view;
public:
    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool IsShield() const override { return mIsShield; }
    bool IsWeapon() const override { return mIsWeapon; }
    bool IsHangar() const override { return mIsHangar; }
    bool IsModuleSkin() const override { return mIsModuleSkin; }
    bool DoIdleAnimation() const override { return true; }
    void OnEquippedTo(IComponentController& holder, Text slotId) override;
    void OnUnequippedFrom(IComponentController& holder, Text slotId) override;
    void ForceEquip(IComponentController& holder);      // promised to it, without a slot yet

    // The nodes of all that have such an item in a slot.
    static std::vector<std::string> GetEquippedListOfType(const BaseController& base, Text itemType);
private:
    bool mIsShield = false, mIsWeapon = false, mIsHangar = false, mIsModuleSkin = false;
    int mMaxCharges = -1;                               // of its ability; it has none
    std::vector<WeakRef<IComponentController>> mEquippedTo;
};

class WeaponComponentController : public ComponentController, public IWeaponComponentController {
public:
    void Init() override;
    void UpdateWeaponBoosters(IModuleController& module) override;
    std::string SlotName() const { return CurrentContext() ? Node().GetValueOrElse("fullSlotId", "") : std::string(); }
    float RangeMin = 0, RangeMax = 0;                   // with its boosters
private:
    void ReadRange();
};

}  // namespace qd
