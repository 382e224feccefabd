#pragma once
#include "Platform/Assets/Assets.h"
#include "Platform/Models/Model.h"

namespace qd {

class SceneObject;

// Makes a template from a model: an object for each node, with renderers, and an animator at the root if the model has
// clips. Instantiate the template to show it. All copies share its meshes, materials and clips. Main thread.
Ref<SceneObject> MakeTemplate(const Model& model);

extern const AssetKind MODEL_KIND;  // the asset is such a template

}  // namespace qd
