#include "Lib/Engine/UIManagement/DisplayPart.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceArea.h"

namespace qd {

DESCRIBE(DisplayPart)

const std::vector<Rect>& DisplayPart::Seen() {
    constexpr float FAINT = 0.3f;
    static std::vector<Rect> areas;
    areas.clear();
    for (const DisplayPart* part : sRunning)
        if (const auto* area = part->Object().Get<InterfaceArea>(); area && area->FinalAlpha() > FAINT)
            areas.push_back(area->WorldRect());
    return areas;
}

}  // namespace qd
