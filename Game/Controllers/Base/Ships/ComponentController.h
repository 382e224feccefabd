#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Ships/Components.h"

namespace qd {

// An item that can be put into a slot of a ship or building, such as a shield, a hangar or a skin. Its node in the data
// tree says in which ship or building and in which slot the item is.
class ComponentController : public BaseObjectController, public IComponentController {
    using Text = std::string_view;
public:
    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;
    const ObjectController& AsObject() const override { return *this; }
    bool IsShield() const override { return mIsShield; }
    bool IsWeapon() const override { return mIsWeapon; }
    bool IsHangar() const override { return mIsHangar; }
    bool IsModuleSkin() const override { return mIsModuleSkin; }
    bool DoIdleAnimation() const override { return true; }
    void OnEquippedTo(IComponentController& holder, Text slotId) override;
    void OnUnequippedFrom(IComponentController& holder, Text slotId) override;
    // reserves the component for `holder` without putting it into a slot
    void ForceEquip(IComponentController& holder);
    bool IsEquipped() const { return !mEquippedTo.empty(); }

    // The paths of all ships and buildings that have an item of this type.
    static std::vector<std::string> GetEquippedListOfType(const BaseController& base, Text itemType);
protected:
    // Whether an unsaved design can hold this component. Usually it can't: the component stays in its ship or building
    // until the player orders the design.
    virtual bool CountsDesigns() const { return false; }
    virtual void OnHoldersChanged() {}
    void ClearHolders();
    const std::vector<WeakRef<IComponentController>>& Holders() const { return mEquippedTo; }
private:
    bool mIsShield = false, mIsWeapon = false, mIsHangar = false, mIsModuleSkin = false;
    int mMaxCharges = -1;  // how often the component's ability can be used; -1: it has no ability
    std::vector<WeakRef<IComponentController>> mEquippedTo;
};

// A component that shoots. The definition has its range, and boosters of its building change the range.
template <std::derived_from<ComponentController> T> class WeaponOf : public T, public IWeaponComponentController {
public:
    void Init() override {
        T::Init();
        ReadRange();
    }
    void UpdateWeaponBoosters(IModuleController& module) override {
        std::string category;
        if (!this->CurrentContext() || !this->Node().TryGetValue("type.boostCategory", category)) return;
        ReadRange();
        module.CalculateRange(category, this->Node().GetValueOrElse("type.boostCategoryType", ""), RangeMin, RangeMax);
    }
    std::string SlotName() const {
        return this->CurrentContext() ? this->Node().GetValueOrElse("fullSlotId", "") : std::string();
    }
    float RangeMin = 0, RangeMax = 0;
private:
    void ReadRange() {
        RangeMin = this->Node().GetValueOrElse("type.rangeMin", 0.f);
        RangeMax = this->Node().GetValueOrElse("type.rangeMax", 0.f);
    }
};
class WeaponComponentController : public WeaponOf<ComponentController> {};

}  // namespace qd
