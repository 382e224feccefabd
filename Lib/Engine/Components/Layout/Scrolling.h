#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// The owner of a list with pages decides what a pull beyond its end does.
enum class ScrollViewFlipPageResponse { ReturnToNormal, ReturnToNormalImmediate, DoFlipAnimation };
class IScrollViewPageFlipController {
public:
    virtual ScrollViewFlipPageResponse OnFlipPage(bool forward) = 0;
    virtual void OnFlipComplete() = 0;  // the new page's rows go in now
protected:
    ~IScrollViewPageFlipController() = default;
};

// Offers the next or previous page when the end of a list is pulled into view.
class ScrollViewPageFlipComponent : public ZelBehaviour {
    DESCRIBED(ScrollViewPageFlipComponent, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<qd::ScrollView>, ScrollView);
    FIELD(WeakRef<Widget>, TopArea);
    FIELD(WeakRef<Widget>, BottomArea);
    FIELD(float, PercOnScreenBeforeFlip) = 1;   // so much of an end must be seen
    FIELD(WeakRef<SceneObject>, PageFlipArea);  // seen while a page turns
    DESCRIBED_END
    void SetController(IScrollViewPageFlipController* controller);  // null: nothing turns any more
protected:
    void OnFirstFrame() override;
private:
    void OnDragFinished();
    void OnFlipped();
    float SeenPart(const WeakRef<Widget>& area) const;
    WeakRef<ZelObject> mOwner;  // the controller, as an object
    IScrollViewPageFlipController* mController = nullptr;
    bool mFlippingPage = false;
};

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
