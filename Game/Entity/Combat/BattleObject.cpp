#include "Game/Entity/Combat/BattleObject.h"

namespace qd {

void BattleObject::UpdateController() {
    ControlledEntity::UpdateController();
    if (const CombatWorldPositionable* object = WorldPosController()) OnControllerPositionUpdated(object->Position());
}

void BattleObject::RegisterForControllerEvents() {
    ControlledEntity::RegisterForControllerEvents();
    if (CombatWorldPositionable* object = WorldPosController())
        object->OnPositionUpdated.Add<&BattleObject::OnControllerPositionUpdated>(this);
}

}  // namespace qd
