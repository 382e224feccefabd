#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Scene/SceneObject.h"
#include <functional>

namespace qd {

class Camera;

// An ellipse that isn't darkened, in units of the display.
struct LitSpot {
    Vector2 Middle{};
    float Radius = 0;
    float Height = 1;  // relative to its width
};

// Darkens the picture while a menu is open, except for the menu's object. The view with this object owns the shade, and
// calls `Update`.
class MenuShade : public Disposable {
public:
    // Finds the part that isn't darkened. Called once a frame while a menu is open.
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
    float mStrength = 0;  // from 0 to 1, as the shade fades in and out
};

}  // namespace qd
