#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// Shows what reaches beyond the upper edge of a list, such as the glow of its first row, while the list is at its
// start. After scrolling, rows are cut off at the edge. Put this component on a clipping panel around the scroll view.
// The scroll view must begin `m_Room` above the list.
class ListTopClip : public ZelBehaviour {
    DESCRIBED(ListTopClip, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<qd::ScrollView>, m_ScrollView);
    FIELD(float, m_Room) = 0;  // in units of the interface
    DESCRIBED_END
protected:
    void OnFirstFrame() override;
private:
    void OnViewChanged();
};

}  // namespace qd
