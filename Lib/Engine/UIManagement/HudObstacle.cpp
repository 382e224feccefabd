#include "Lib/Engine/UIManagement/HudObstacle.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/InterfaceElement.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

DESCRIBE(HudObstacle)

// The area that the widget covers, with the size 0 if the widget is hidden.
Rect HudObstacle::VisibleArea() const {
    constexpr float VISIBLE_ALPHA = 0.3f;
    const auto* area = Object().Get<InterfaceElement>();
    return area && area->FinalAlpha() > VISIBLE_ALPHA ? area->WorldRect() : Rect();
}

const std::vector<Rect>& HudObstacle::VisibleAreas() {
    static std::vector<Rect> areas;
    areas.clear();
    for (const HudObstacle* obstacle : sRunning)
        if (const Rect area = obstacle->VisibleArea(); area.width > 0) areas.push_back(area);
    return areas;
}

void HudObstacle::AddAllVisible(std::vector<Rect>& areas, const SceneObject* except) {
    // A fraction of the screen's width and height. Larger widgets aren't obstacles. They are only there to catch taps
    // beside a dialog.
    constexpr float MAX_PART_OF_SCREEN = 0.9f;
    const auto first = static_cast<std::ptrdiff_t>(areas.size());
    for (const HudObstacle* obstacle : sRunning)
        if (!except || !obstacle->Object().IsInSubtreeOf(*except)) areas.push_back(obstacle->VisibleArea());
    HitArea::AddVisible(areas, except);
    const Vector2 screen = InterfaceRoot::All().empty() ? Vector2()
                                                        : InterfaceRoot::All().front()->Size() * MAX_PART_OF_SCREEN;
    const auto isNothing = [&](const Rect& area) {
        return area.width <= 0 || (area.width > screen.x && area.height > screen.y);
    };
    areas.erase(std::remove_if(areas.begin() + first, areas.end(), isNothing), areas.end());
}

}  // namespace qd
