#include "Lib/Engine/UIManagement/DisplayPart.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/InterfaceArea.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

DESCRIBE(DisplayPart)

// The area that the part covers, of no size while it is hidden.
Rect DisplayPart::SeenArea() const {
    constexpr float FAINT = 0.3f;
    const auto* area = Object().Get<InterfaceArea>();
    return area && area->FinalAlpha() > FAINT ? area->WorldRect() : Rect();
}

const std::vector<Rect>& DisplayPart::Seen() {
    static std::vector<Rect> areas;
    areas.clear();
    for (const DisplayPart* part : sRunning)
        if (const Rect area = part->SeenArea(); area.width > 0) areas.push_back(area);
    return areas;
}

void DisplayPart::FindAllSeen(std::vector<Rect>& areas, const SceneObject* except) {
    constexpr float MOST = 0.9f;  // of the screen: larger ones catch what is tapped beside a dialog
    const auto first = static_cast<std::ptrdiff_t>(areas.size());
    for (const DisplayPart* part : sRunning)
        if (!except || !part->Object().IsInSubtreeOf(*except)) areas.push_back(part->SeenArea());
    HitArea::FindSeen(areas, except);
    const Vector2 screen = InterfaceRoot::All().empty() ? Vector2() : InterfaceRoot::All().front()->Size() * MOST;
    const auto isNothing = [&](const Rect& area) {
        return area.width <= 0 || (area.width > screen.x && area.height > screen.y);
    };
    areas.erase(std::remove_if(areas.begin() + first, areas.end(), isNothing), areas.end());
}

}  // namespace qd
