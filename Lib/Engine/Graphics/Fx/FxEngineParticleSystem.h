#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

class FxObject;
struct FxObjectEventParams;

// Particles of an effect, created from a template file. Their z axis points in the direction in which the effect flies.
class FxEngineParticleSystem {
public:
    FxEngineParticleSystem(const FxObjectEventParams& event, const FxObject& owner);
    void Update(const FxObject& owner);  // call this once a frame
    void Reset();                        // returns the object to the pool of unused ones
    const FxObjectEventParams* Event() const { return mEvent; }
    void SetRotationOffset(const Vector3& value) { mRotationOffset = value; }
private:
    const FxObjectEventParams* mEvent;
    Ref<SceneObject> mRoot;  // null if there is nothing to show
    Vector3 mRotationOffset{0};
    bool mIsVisible = true;
};

}  // namespace qd
