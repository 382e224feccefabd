#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Ships/Components.h"

namespace qd {

// An item that can be put into slots of ships or modules: a shield, a hangar, a skin. Its node says in which slots it
// is.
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
    void ForceEquip(IComponentController& holder);  // reserves the component for `holder` without a slot
    bool IsEquipped() const { return !mEquippedTo.empty(); }

    // The paths of all ships and modules that have an item of this type.
    static std::vector<std::string> GetEquippedListOfType(const BaseController& base, Text itemType);
protected:
    // Whether an unsaved design counts as a holder of this component. Most components only appear in the design, and
    // stay with the ship or module that has them.
    virtual bool CountsDesigns() const { return false; }
    virtual void OnHoldersChanged() {}
    void ClearHolders();
    const std::vector<WeakRef<IComponentController>>& Holders() const { return mEquippedTo; }
private:
    bool mIsShield = false, mIsWeapon = false, mIsHangar = false, mIsModuleSkin = false;
    int mMaxCharges = -1;  // how often its ability can be used; -1: it has none
    std::vector<WeakRef<IComponentController>> mEquippedTo;
};

// A component that shoots. Its range is that of its definition, changed by the boosters of the module that holds it.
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
