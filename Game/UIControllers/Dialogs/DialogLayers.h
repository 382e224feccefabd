#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Finds the priority of a layer by its name in scripts. Returns false for an unknown name.
[[nodiscard]] bool TryParseUILayer(std::string_view name, int& priority);
// Called once, when the game starts. Gives the dialog manager its layers below the interface's root, and all dialogs
// that can be opened by a record.
void InitUIManager(SceneObject& uiRoot);
SceneObject& GetUILayer(SceneObject& uiRoot, std::string_view name);  // returns the root if there is no such layer

}  // namespace qd
