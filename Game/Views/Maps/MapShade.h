#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class MetaView;

// A spot on a map that stays light, where it is seen.
struct LitSpot {
    Vector2 Middle{};
    float Radius = 0;
};

// While a menu is open, all of a map is darker but for what it is about, if that is in the picture. A job of the map's
// view.
class MapShade : public Disposable {
public:
    explicit MapShade(const MetaView& view);
    void Dispose() override;
    void Update(float dt);
private:
    void Write();
    const MetaView& mView;  // which owns this
    const Ref<Mesh> mMesh = New<Mesh>();
    Ref<SceneObject> mObject;
    LitSpot mLit;
    float mStrength = 0;  // 0 to 1: it takes a moment
};

}  // namespace qd
