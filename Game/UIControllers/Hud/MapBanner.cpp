#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Anchor.h"
#include "Platform/Widgets/InterfaceElement.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

// A panel at the top of a map that shows what is happening there. While the panel of the mission is open, this panel
// moves to its left, or below it if the screen is too narrow.
class MapBanner : public ZelBehaviour {
    DESCRIBED(MapBanner, ZelBehaviour)
    FIELD(Vector2, m_Place);  // where the panel usually is, measured from the middle of the screen's upper edge
    DESCRIBED_END
protected:
    void OnFirstFrame() override { UpdatePlace(); }

    void OnFrame() override {
        if (TimeManager::TimeFifthSecondPassed) UpdatePlace();
    }
private:
    void UpdatePlace() {
        // how far the notices reach from the left edge of the screen, and the mission from the right edge
        constexpr float NOTICES_END = 292, MISSION_BEGINS = 498;
        constexpr float LOWER = 152;  // how much lower the panel is if it is below the mission
        const auto* element = Object().Get<InterfaceElement>();
        auto* anchor = Object().Get<Anchor>();
        if (!element || !anchor) return;
        Vector2 place = m_Place;
        if (Context::Root().GetValueOrElse("hud.flyoutState", "") == "missions") {
            const float half = InterfaceRoot::Of(Object())->Size().x / 2, own = element->LocalRect().width / 2,
                        beside = std::min(m_Place.x, half - MISSION_BEGINS - own);
            if (beside - own >= NOTICES_END - half) place.x = beside;
            else place.y -= LOWER;
        }
        if (std::exchange(mHangsAt, place) == place) return;
        anchor->SetOffset(place);
        anchor->UpdateNow();
    }

    Vector2 mHangsAt = Vector2(0);
};
DESCRIBE(MapBanner)

}  // namespace qd
