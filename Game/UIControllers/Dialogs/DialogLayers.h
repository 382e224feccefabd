#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Finds the priority of a layer by its name in scripts. Returns false for an unknown name.
[[nodiscard]] bool TryParseUILayer(std::string_view name, int& priority);
// Called once, when the game starts. Adds the layers for dialogs to the root of the interface, and registers all
// dialogs.
void InitUIManager(SceneObject& uiRoot);
SceneObject& GetUILayer(SceneObject& uiRoot, std::string_view name);  // returns the root if there is no such layer

}  // namespace qd
