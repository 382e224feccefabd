#pragma once
#include "Platform/Assets/Assets.h"
#include "Platform/Models/Model.h"

namespace qd {

class SceneObject;

// Returns a template of the model. To show the model, copy it. If the model has clips, the root gets an animator. All
// copies share the meshes, materials and clips. Main thread only.
Ref<SceneObject> MakeTemplate(const Model& model);

extern const AssetKind MODEL_KIND;  // loads models as such templates

}  // namespace qd
