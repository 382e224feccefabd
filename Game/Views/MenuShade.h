#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Scene/SceneObject.h"
#include <functional>

namespace qd {

class Camera;

// An ellipse that stays light, in units of the display.
struct LitSpot {
    Vector2 Middle{};
    float Radius = 0;
    float Height = 1;  // relative to its width
};

// While a menu is open, all of the picture is darker but for what it is about. A job of a view, which lends its camera.
class MenuShade : public Disposable {
public:
    // Asked once a frame while a menu is open.
    using Finder = std::function<LitSpot()>;
    MenuShade(Camera& camera, std::string_view layer, Finder findLit);
    void Dispose() override;
    void Update(float dt);
private:
    void Write();
    const WeakRef<Camera> mCamera;
    const Finder mFindLit;
    const Ref<Mesh> mMesh = New<Mesh>();
    Ref<SceneObject> mObject;
    LitSpot mLit;
    float mStrength = 0;  // 0 to 1: it takes a moment
};

}  // namespace qd
