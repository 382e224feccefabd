// What dialogs do with the depths of whole trees. Within one panel, widgets of equal depth stand in the order of the
// hierarchy.
#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

class Template;

// A depth in front of all widgets below the object.
int NextDepth(const SceneObject& object, Inactive inactive = Inactive::SKIP);
// Moves the object's panels when there are any, else its widgets.
void AdjustDepth(SceneObject& object, int offset);
// Gives the widgets the depths 0, 1, 2, … in the order in which they are drawn. Equal ones stay equal.
void NormalizeDepths(SceneObject& object);
// Finds a mistake of content: widgets that should be in front of another panel, by their depth or place, but lie behind
// it, since a panel is in front of all that the panel around it draws. Each entry names both.
std::vector<std::string> FindHiddenWidgets(const SceneObject& object);
SceneObject& AddChild(SceneObject& parent, const Template& content);  // puts the child at its parent's place and layer

}  // namespace qd
