#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"
#include "Platform/Templates/Template.h"

namespace qd {

// Adds the content below `place` and gives it the same size, unless it has anchors of its own.
SceneObject& AddFilling(SceneObject& place, const Template& content);

}  // namespace qd
