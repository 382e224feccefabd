// Dialogs use these functions to change the depths of an object and everything below it. In a panel, widgets with the
// same depth are drawn in the order of the object tree.
#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

class Template;

// Returns the depth that a widget needs to be in front of all widgets in the object's subtree.
int NextDepth(const SceneObject& object, Inactive inactive = Inactive::SKIP);
// Adds `offset` to the depths of all panels on the object and below it in the tree. If there are none, changes the
// depths of its widgets.
void AdjustDepth(SceneObject& object, int offset);
// Gives widgets the depths 0, 1, 2 and so on, in the order in which they are drawn. Widgets that had the same depth
// still have the same one.
void NormalizeDepths(SceneObject& object);
// Finds mistakes in content: widgets that an inner panel covers, although their depth or place says that they are in
// front of it. Each entry names the widget and the inner panel.
std::vector<std::string> FindHiddenWidgets(const SceneObject& object);
SceneObject& AddChild(SceneObject& parent, const Template& content);  // the child gets its parent's position and layer

}  // namespace qd
