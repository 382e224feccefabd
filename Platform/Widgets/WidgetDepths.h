// Functions with which dialogs change the depths of a whole subtree. Within one panel, widgets with the same depth are
// drawn in the order of the hierarchy.
#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

class Template;

// Returns a depth that is in front of all widgets in the object's subtree.
int NextDepth(const SceneObject& object, Inactive inactive = Inactive::SKIP);
// Adds `offset` to the depths of all panels in the subtree, or, if there are none, to those of its widgets.
void AdjustDepth(SceneObject& object, int offset);
// Gives the widgets the depths 0, 1, 2, … in the order in which they are drawn. Widgets with the same depth still have
// the same one afterwards.
void NormalizeDepths(SceneObject& object);
// Finds a mistake in content: widgets that are behind another panel, although their depth or place says that they
// should be in front. A panel is always in front of everything that the panel around it draws. Each entry names the
// widget and the panel.
std::vector<std::string> FindHiddenWidgets(const SceneObject& object);
SceneObject& AddChild(SceneObject& parent, const Template& content);  // the child gets its parent's place and layer

}  // namespace qd
