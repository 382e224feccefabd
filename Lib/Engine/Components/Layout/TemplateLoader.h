#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"
#include "Platform/Templates/Template.h"

namespace qd {

// Adds the objects of a template to `place`. They are as large as `place`, unless they have anchors of their own.
SceneObject& AddStretched(SceneObject& place, const Template& content);

}  // namespace qd
