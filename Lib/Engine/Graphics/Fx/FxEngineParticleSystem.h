#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

class FxObject;
struct FxObjectEventParams;

// Particles that an effect emits, made from a template. Their z axis is the direction in which the effect flies.
class FxEngineParticleSystem {
public:
    FxEngineParticleSystem(const FxObjectEventParams& event, const FxObject& owner);
    void Update(const FxObject& owner);  // once a frame
    void Reset();                        // gives the template's instance back
    const FxObjectEventParams* Event() const { return mEvent; }
    void SetRotationOffset(const Vector3& value) { mRotationOffset = value; }
private:
    const FxObjectEventParams* mEvent;
    Ref<SceneObject> mRoot;  // null when there is nothing to show
    Vector3 mRotationOffset{0};
    bool mIsVisible = true;
};

}  // namespace qd
