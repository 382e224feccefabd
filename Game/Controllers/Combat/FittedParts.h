#pragma once
#include "Game/Controllers/Combat/CombatObjectController.h"

namespace qd {

class CombatBeamWeaponController;
class CombatComponentController;
class CombatStrickerController;

// The parts in the slots of a ship or building, such as weapons, and its beams and squadrons.
class FittedParts {
public:
    explicit FittedParts(CombatObjectController& owner) : mOwner(owner) {}
    // Creates the parts that this message from the server mentions for the first time.
    void UpdateFrom(const comms::CombatEntityState& entity);
    void Update(const BattleFrame& frame);
    void Dispose();

    const std::vector<Ref<CombatComponentController>>& Components() const { return mComponents; }
    CombatComponentController* Find(uint32_t index) const;
    const std::vector<WeakRef<CombatBeamWeaponController>>& BeamWeapons() const { return mBeamWeapons; }
    const std::vector<WeakRef<CombatStrickerController>>& Strikers() const { return mStrikers; }
    void AddBeamWeapon(CombatBeamWeaponController& beam);
    void AddStricker(CombatStrickerController& striker);

    Event<CombatComponentController&> OnEquip;
private:
    void Add(CombatComponentController& component);
    CombatObjectController& mOwner;
    std::vector<Ref<CombatComponentController>> mComponents;
    std::vector<WeakRef<CombatBeamWeaponController>> mBeamWeapons;
    std::vector<WeakRef<CombatStrickerController>> mStrikers;
};

}  // namespace qd
