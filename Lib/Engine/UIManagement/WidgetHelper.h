#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

class SceneObject;
class Template;

// Converts places between the scene and the interface in front of it: both cameras draw to the same screen. Without a
// camera, the result is (0, 0, 0). Main thread.
namespace WidgetHelper {
Vector3 WidgetToWorldPosition(const Vector3& position);
Vector3 WorldToWidgetPosition(const Vector3& position);
Vector3 WorldToScreenSpace(const Vector3& position);        // pixels from the lower left corner
Vector3 WidgetScreenSpaceToWorld(const Vector3& position);  // from such a pixel to its place in the interface

// Moves a part of the interface over a place of the view that is shown. A part that is to follow the place needs this
// in each frame.
void AttachToWorldPosition(SceneObject* object, const Vector2& entityPosition);
// Adds a dialog below the root of the interface; null when there is no template.
SceneObject* AddDialog(const Template* content);
}  // namespace WidgetHelper

}  // namespace qd
