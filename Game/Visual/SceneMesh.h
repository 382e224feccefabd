// Adds meshes to the layers of a view, for example marks on the ground and soft lights.
#pragma once
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Scene/SceneObject.h"
#include <span>

namespace qd {

// Adds an object with this mesh to `parent`, and draws it in this layer of the view, which must exist.
SceneObject& AddSceneMesh(
    SceneObject& parent, std::string_view layer, const Ref<Material>& look, const Ref<Mesh>& mesh);
// A round spot of light or colour consists of such rings, from the middle to the edge. `Strength` is how much of the
// colour is seen at this radius. This is faster to draw than a texture of the same size.
struct ColorRing {
    float Radius, Strength;
};
// Adds a round spot, which consists of these rings, to a mesh. Parts that lie wholly outside of `seen` are left out.
void AddColorRings(Mesh& mesh, const Vector2& middle, float radius, Color32 color, std::span<const ColorRing> rings,
    const Rect& seen = {-1e9f, -1e9f, 2e9f, 2e9f});
// The material for soft spots of light that are added to the picture. Each spot fills one quad.
Ref<Material> MakeLightLook();

}  // namespace qd
