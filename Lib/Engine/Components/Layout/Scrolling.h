#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// What sticks out of a list's first row is seen above the list only while it stands at its start: rows that have moved
// on aren't. Lies on a clipping panel around the scroll view, whose own region has that room.
class ScrollEdge : public ZelBehaviour {
    DESCRIBED(ScrollEdge, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<qd::ScrollView>, m_ScrollView);
    FIELD(float, m_Room) = 0;  // units above the list
    DESCRIBED_END
protected:
    void OnFirstFrame() override;
private:
    void OnViewChanged();
};

}  // namespace qd
