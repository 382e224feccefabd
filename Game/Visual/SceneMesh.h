// Meshes that a scene writes itself, in the layers of its view.
#pragma once
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Below `parent`, and gone with it. The mesh is its renderer's; the view's layer must be there.
SceneObject& AddSceneMesh(
    SceneObject& parent, std::string_view layer, const Ref<Material>& look, const Ref<Mesh>& mesh);
// For soft spots of light that are added to the picture: one covers its whole quad.
Ref<Material> MakeLightLook();

}  // namespace qd
