#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

class SceneObject;
class Template;

// Converts positions between the scene and the interface in front of it. Both have a camera that draws to the same
// screen. If a camera is missing, the result is (0, 0, 0). Main thread.
namespace WidgetHelper {
Vector3 WidgetToWorldPosition(const Vector3& position);
Vector3 WorldToWidgetPosition(const Vector3& position);
Vector3 WorldToScreenSpace(const Vector3& position);  // pixels from the lower left corner
// converts pixels of the screen to a position in the interface
Vector3 WidgetScreenSpaceToWorld(const Vector3& position);

// Moves a part of the interface in front of a position in the current view. To follow the position, call this in each
// frame.
void AttachToWorldPosition(SceneObject* object, const Vector2& entityPosition);
// Adds a dialog below the root of the interface; null when there is no template.
SceneObject* AddDialog(const Template* content);
}  // namespace WidgetHelper

}  // namespace qd
