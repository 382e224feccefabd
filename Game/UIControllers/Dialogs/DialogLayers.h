#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

// The priority of a layer, by the name that scripts use. False for an unknown name.
[[nodiscard]] bool TryParseUILayer(std::string_view name, int& priority);
// Gives the dialog manager its layers below the interface's root and all dialogs that open by a record, and readies it.
// Once a run.
void InitUIManager(SceneObject& uiRoot);
SceneObject& GetUILayer(SceneObject& uiRoot, std::string_view name);  // the root when it has no such layer

}  // namespace qd
