#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// Shows what sticks out above a list's first row, but only at the start of the list: rows that are scrolled away are
// cut off at its edge. Lies on a clipping panel around the scroll view, whose own region has that room.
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
