#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

class SceneObject;
class Template;

// Convert positions between the scene and the interface in front of it, which have different cameras. If one is
// missing, the result is (0, 0, 0). Main thread.
namespace WidgetHelper {
Vector3 WidgetToWorldPosition(const Vector3& position);
Vector3 WorldToWidgetPosition(const Vector3& position);
Vector3 WorldToScreenSpace(const Vector3& position);  // in pixels from the lower left corner
// Converts pixels of the screen to a position in the interface.
Vector3 WidgetScreenSpaceToWorld(const Vector3& position);

// Moves a part of the interface to a position in the current view. If that position moves, call this in each frame.
void AttachToWorldPosition(SceneObject* object, const Vector2& entityPosition);
// Null if `content` is null.
SceneObject* AddDialog(const Template* content);
}  // namespace WidgetHelper

}  // namespace qd
