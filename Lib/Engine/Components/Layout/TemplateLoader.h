#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A part below that widget, as large as it unless the part has anchors of its own.
SceneObject& AddFilling(SceneObject& place, const Template& content);

}  // namespace qd
