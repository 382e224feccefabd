#include "Game/Controllers/Combat/FittedParts.h"
#include "Game/Controllers/Combat/Weapons/CombatBeamWeaponController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Controllers/Combat/Weapons/CombatStrickerController.h"

namespace qd {

CombatComponentController* FittedParts::Find(uint32_t index) const {
    const auto found = std::ranges::find(
        mComponents, index, [](const auto& component) { return component->ServerIndex(); });
    return found == mComponents.end() ? nullptr : found->Get();
}

void FittedParts::UpdateFrom(const comms::CombatEntityState& entity) {
    for (const comms::ComponentState& state : entity.components) {
        if (!Find(state.index))
            if (CombatComponentController* made = CombatComponentController::Make(mOwner, state)) Add(*made);
        if (mOwner.IsDisposed()) return;
        if (CombatComponentController* component = Find(state.index)) component->ProcessState(state);
    }
}

void FittedParts::Add(CombatComponentController& component) {
    mComponents.emplace_back(&component);
    if (component.IsWeapon()) mOwner.Node().SetItem("hasWeapon", 1);
    OnEquip.Raise(component);
}

void FittedParts::AddBeamWeapon(CombatBeamWeaponController& beam) { mBeamWeapons.emplace_back(&beam); }

void FittedParts::AddStricker(CombatStrickerController& striker) { mStrikers.emplace_back(&striker); }

void FittedParts::Update(const BattleFrame& frame) {
    for (size_t i = 0; i < mComponents.size(); ++i) mComponents[i]->Update(frame);
}

void FittedParts::Dispose() {
    for (const auto& component : std::exchange(mComponents, {})) component->Dispose();
    mBeamWeapons.clear();
    mStrikers.clear();
}

}  // namespace qd
