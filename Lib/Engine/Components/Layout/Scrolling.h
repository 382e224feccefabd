#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// Shows what sticks out above the first row of a list, but only while the list is at its start. After scrolling, rows
// are cut off at the upper edge of the list. Belongs on a clipping panel around the scroll view. The
// region of the scroll view itself must begin `m_Room` above the list.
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
