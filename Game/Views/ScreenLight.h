#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Color.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class Camera;

// Light that falls into a scene from the upper left, and shade at the borders of the picture, behind the HUD's texts.
// Main thread.
class ScreenLight : public Disposable {
public:
    ScreenLight(Camera& camera, Color32 light, Color32 shade);
    void Dispose() override;
    void Update();  // call it in each frame, after the camera's own update
private:
    WeakRef<Camera> mCamera;
    Ref<SceneObject> mLight, mShade;
};

}  // namespace qd
