#include "Game/Controllers/Combat/CombatObjectController.h"
#include "Game/Controllers/Combat/CombatController.h"

namespace qd {

Ref<CombatController> CombatObjectController::Controller() const { return static_cast<CombatController*>(Scope()); }

Ref<IBattleComms> CombatObjectController::Comms() const {
    const Ref<CombatController> battle = Controller();
    return battle ? battle->Comms() : nullptr;
}

bool CombatObjectController::IsFriendlySide() const {
    const Ref<CombatController> battle = Controller();
    return battle && battle->IsFriendlySide(mSide);
}

bool CombatObjectController::HasSoundCategory(std::string_view category) const {
    return CurrentContext() && !category.empty() && Node().GetValueOrElse("type.soundLookup", "") == category;
}

void CombatBonusNodeController::Init() {
    CombatGridPositionalController::Init();
    Write({{"depleting", 0}, {"curPow", 0}, {"cur", 1.f}, {"rem", 0.f}, {"depleted", 0}});
}

void CombatBonusNodeController::ProcessState(const comms::ModuleState& state) {
    Node().SetItem("cur", 1 - state.entity->health);
}

}  // namespace qd
