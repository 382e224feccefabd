#include "Game/Entity/ControlledEntity.h"
#include "Lib/Engine/Entity/ISceneView.h"

namespace qd {

ControllerEntities* ControllerEntities::Current() { return dynamic_cast<ControllerEntities*>(ISceneView::Current()); }

void ControllerEntities::RegisterControllerToEntity(const ObjectController& controller, ControlledEntity& entity) {
    mEntities[&controller] = &entity;
}

void ControllerEntities::RemoveControllerToEntityMapping(
    const ObjectController& controller, const ControlledEntity& entity) {
    if (GetEntityFromController(controller) == &entity) mEntities.erase(&controller);
}

ControlledEntity* ControllerEntities::GetEntityFromController(const ObjectController& controller) const {
    const auto found = mEntities.find(&controller);
    return found == mEntities.end() ? nullptr : found->second.Get();
}

void ControlledEntity::InitController(ObjectController& controller) {
    Detach();
    SetController(&controller);
    if (ControllerEntities* entities = ControllerEntities::Current()) {
        entities->RegisterControllerToEntity(controller, *this);
        RegisterForControllerEvents();
    }
    UpdateController();
}

void ControlledEntity::Detach() {
    if (!mController) return;
    if (ControllerEntities* entities = ControllerEntities::Current())
        entities->RemoveControllerToEntityMapping(*mController, *this);
    mController->OnDisposed.Remove<&ControlledEntity::OnControllerDisposed>(this);
    SetController(nullptr);
}

void ControlledEntity::RegisterForControllerEvents() {
    mController->OnDisposed.Add<&ControlledEntity::OnControllerDisposed>(this);
}

void ControlledEntity::Dispose() {
    if (std::exchange(mIsDisposing, true)) return;
    OnDisposing.Raise(*this);
    OnDisposed.Raise();
    Detach();
    Visual::Dispose();
}

}  // namespace qd
