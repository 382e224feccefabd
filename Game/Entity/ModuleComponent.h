#pragma once
#include "Game/Entity/ControlledEntity.h"

namespace qd {

class Module;

// A part that can be seen on its building, such as the head of a turret. Its picture has frames for all directions. In
// a base it turns now and then, in a battle it turns to its target.
class ModuleComponent : public ControlledEntity {
public:
    // `place` is the part's position, measured from the position of the building.
    void InitComponent(Module& module, ObjectController& component, const Vector2& place);
    void SetDirection(float degrees);
    void Render(const Vector2& position) override;
protected:
    void OnDisplayLoad(Ref<GfxDisplay> display, std::string_view url) override;
private:
    void LookAround(float dt);
    void AimAt(float degrees) { mAim = degrees; }
    void TurnToAim(float dt);
    WeakRef<Module> mModule;
    float mDirection = 0, mTurnSpeed = 0, mTurnTime = 0, mPause = 0;  // angles in degrees, times in seconds
    std::optional<float> mAim;  // the direction in degrees to which the part turns in a battle
    bool mIsIdle = false;
};

}  // namespace qd
