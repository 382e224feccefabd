#pragma once
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Math/Color.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class Texture;

// Light of a base that is added to its picture: pools around the buildings, their lamps, sparks where something is built, carts on
// the roads of the platform. Its owner says what stands where; the rest moves by itself. Main thread.
class DeckLights : public Disposable {
public:
    enum class Activity { AT_REST, WORKS, IS_BUILT, IS_DARK };
    struct Building {
        Vector2 Cell{}, Size{};                         // in cells
        Color32 Lamps;
        Activity Does = Activity::AT_REST;
    };
    DeckLights(const IsoCartXForms& iso, SceneObject& scene);
    void Dispose() override;
    void SetBuildings(std::vector<Building> buildings);
    void Update(float dt);
private:
    Ref<Mesh> AddMesh(std::string_view layer, const Ref<Texture>& picture);
    void DrawPools();
    void DrawLamps(class SpriteWriter& writer) const;
    void DrawSparks(class SpriteWriter& writer) const;
    void DrawCarts(class SpriteWriter& writer) const;
    const IsoCartXForms mIso;
    WeakRef<SceneObject> mScene;
    std::vector<Ref<SceneObject>> mObjects;
    Ref<Mesh> mPools, mBelow, mAbove;                   // the first one rests
    std::vector<Building> mBuildings;
    float mTime = 0;
};

}  // namespace qd
