#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include <algorithm>

namespace qd {

// A column of widgets in the head-up display. If a widget is hidden, the widgets below it move up. Widgets that are at
// the same height in the template stay at the same height.
class HudStack : public ZelBehaviour {
    DESCRIBED(HudStack, ZelBehaviour)
    FIELD(std::vector<WeakRef<SceneObject>>, m_Parts);  // from top to bottom
    DESCRIBED_END
protected:
    void OnFirstFrame() override {
        for (const WeakRef<SceneObject>& part : m_Parts) mPlaces.push_back(part->LocalPosition().y);
        CloseUp();
    }

    void OnFrame() override {
        if (TimeManager::TimeFifthSecondPassed) CloseUp();
    }
private:
    void CloseUp() const {
        std::vector<float> slots = mPlaces, taken;
        slots.erase(std::ranges::unique(slots).begin(), slots.end());
        for (size_t i = 0; i < m_Parts.size(); ++i) {
            if (!m_Parts[i] || !m_Parts[i]->IsActiveInHierarchy()) continue;
            if (taken.empty() || taken.back() != mPlaces[i]) taken.push_back(mPlaces[i]);
            const Vector3 place = m_Parts[i]->LocalPosition();
            m_Parts[i]->SetLocalPosition({place.x, slots[taken.size() - 1], place.z});
        }
    }

    std::vector<float> mPlaces;
};
DESCRIBE(HudStack)

}  // namespace qd
