// Meshes that a scene writes itself, in the layers of its view.
#pragma once
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Scene/SceneObject.h"
#include <span>

namespace qd {

// Adds an object with this mesh below `parent`, and draws it in that layer of the view, which must be there.
SceneObject& AddSceneMesh(
    SceneObject& parent, std::string_view layer, const Ref<Material>& look, const Ref<Mesh>& mesh);
// A round spot of one colour that becomes stronger or weaker from ring to ring, the first one in its middle or around a
// hole. Over much of a picture that takes a quarter of the time that a texture does.
struct ColorRing {
    float Radius, Strength;
};
// Adds such a spot to a mesh. Parts that lie wholly outside of `seen` are left out.
void AddColorRings(Mesh& mesh, const Vector2& middle, float radius, Color32 color, std::span<const ColorRing> rings,
    const Rect& seen = {-1e9f, -1e9f, 2e9f, 2e9f});
// The material for soft spots of light that are added to the picture. One spot covers a whole quad.
Ref<Material> MakeLightLook();

}  // namespace qd
