#include "Lib/Engine/Components/Layout/TemplateLoader.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Widget.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

SceneObject& AddStretched(SceneObject& place, const Template& content) {
    SceneObject& object = AddChild(place, content);
    if (const auto* below = place.GetInAncestors<Widget>(); below && below->Depth())
        AdjustDepth(object, below->Depth());
    if (auto* element = object.Get<InterfaceElement>(); element && !element->Anchors().AreSet()) {
        SideAnchors& sides = element->Anchors();
        sides.Left.Set(&place, 0, 0);
        sides.Right.Set(&place, 1, 0);
        sides.Bottom.Set(&place, 0, 0);
        sides.Top.Set(&place, 1, 0);
        element->UpdateAnchors();
    }
    return object;
}

}  // namespace qd
