#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

class Panel;
class ScrollBar;

enum class ScrollMovement { VERTICAL, HORIZONTAL, BOTH };

// Scrolls the content of the clipping panel on its object, by finger, mouse wheel and scroll bars. The content
// continues to move after the finger is lifted, and returns if it was dragged too far. If the size of the content or
// the view changes, the content stays within its new bounds. If it was at its start, it stays there. While this
// component is disabled, only code can scroll it. Main thread.
class ScrollView : public Component {
    DESCRIBED(ScrollView, Component)
    FIELD(ScrollMovement, m_Movement) = ScrollMovement::VERTICAL;
    FIELD(WeakRef<ScrollBar>, m_HorizontalBar);
    FIELD(WeakRef<ScrollBar>, m_VerticalBar);
    // A shadow over its lower end, visible while there is more content below. It needs the vertical bar.
    FIELD(WeakRef<SceneObject>, m_Shade);
    // The part of the content that `ResetPosition` shows: (0, 1) is the left top.
    FIELD(Vector2, m_Start) = Vector2(0, 1);
    FIELD(float, m_MomentumAmount) = 35;
    FIELD(float, m_WheelStep) = 90;  // units for each step of the mouse wheel
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    METHOD(OnEndDrag);
    METHOD(OnScroll);
    DESCRIBED_END
public:
    Panel* GetPanel() const;
    ScrollBar* HorizontalBar() const { return m_HorizontalBar.Get(); }
    ScrollBar* VerticalBar() const { return m_VerticalBar.Get(); }
    bool MovesAlong(int axis) const {
        return m_Movement == ScrollMovement::BOTH || (m_Movement == ScrollMovement::HORIZONTAL) == (axis == 0);
    }
    void SetStart(const Vector2& value) { m_Start = value; }

    void MoveRelative(const Vector2& way);  // moves the content by so many units, even beyond its bounds
    void Scroll(float notches);  // scrolls by so many steps of the mouse wheel; a positive number scrolls upwards
    void ResetPosition();
    enum class Speed { INSTANT, SMOOTH };
    bool RestrictWithinBounds(Speed speed);  // returns false if the content was within its bounds already
    void KeepPlace();                        // call this after the size or place of the content has changed
    void UpdateScrollBars();
    Vector2 Position() const;  // from 0 at the left top to 1, as scroll bars show it
    void SetPosition(const Vector2& value);
    // Units of the content to the left of the visible part, and above it.
    Vector2 HiddenBefore() const;
    bool NeedsToScroll() const;  // whether there is more content than fits

    // The speed with which the content moves on after a drag. It will move by momentum × amount / 10 until it stops.
    Vector2 Momentum() const { return mVelocity / MOMENTUM_RATE; }
    void SetMomentum(const Vector2& value) { mVelocity = value * MOMENTUM_RATE; }
    float MomentumAmount() const { return m_MomentumAmount; }
    void Stop();  // ends momentum and springs
    bool IsDragging() const { return mIsDragging; }

    Event<> OnDragStarted;
    Event<> OnDragFinished;  // the momentum says where the content is going
    Event<> OnStopped;       // the content has stopped after a drag or a turn of the mouse wheel

    void OnStartDrag();
    void OnDrag();
    void OnEndDrag();
    void OnScroll(float notches) {
        if (IsRunning()) Scroll(notches);
    }

protected:
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    static constexpr float MOMENTUM_RATE = 10;
    struct Room;
    Room GetRoom() const;
    // How far the content would have to move back into its bounds after moving by `moved`.
    Vector2 Excess(const Vector2& moved = Vector2(0)) const;
    void Glide(float time);
    void OnPressed(bool isDown);
    void OnBarChanged();
    void OnLaidOut();
    void FollowContent();

    Vector2 mVelocity{0}, mDragged{0};
    bool mIsDragging = false;
    bool mIsMoving = false;  // true until the content has stopped
    bool mIsAtStart = true;
    bool mIsPlaced = false;  // whether its first place was set, by itself or by other code
    bool mIsUpdatingBars = false;
    bool mIsFollowing = false;  // true after the first frame
    uint32_t mChangesSeen = 0;
    Vector2 mViewSeen{0}, mContentSeen{0};  // the sizes of view and content at the last check
};

// Lets drags and the mouse wheel over its object move a scroll view that isn't an ancestor.
class DragScroll : public Component {
    DESCRIBED(DragScroll, Component)
    FIELD(WeakRef<ScrollView>, m_ScrollView);
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    METHOD(OnEndDrag);
    METHOD(OnScroll);
    DESCRIBED_END
public:
    void SetScrollView(ScrollView* value) { m_ScrollView = value; }
    void OnStartDrag() {
        if (IsRunning() && m_ScrollView) m_ScrollView->OnStartDrag();
    }
    void OnDrag() {
        if (m_ScrollView) m_ScrollView->OnDrag();
    }
    void OnEndDrag() {
        if (m_ScrollView) m_ScrollView->OnEndDrag();
    }
    void OnScroll(float notches) {
        if (IsRunning() && m_ScrollView) m_ScrollView->OnScroll(notches);
    }
};

// Moves its object smoothly to a place and then disables itself. If there is a scroll view on the object, its panel
// still shows the same part of the screen, and the player's touch stops the movement.
class Spring : public Component {
    DESCRIBED(Spring, Component)
    FIELD(Vector3, m_Target);
    FIELD(float, m_Strength) = 10;
    DESCRIBED_END
public:
    static Spring& Begin(SceneObject& object, const Vector3& localPlace, float strength);
    const Vector3& Target() const { return m_Target; }
    Event<> OnFinished;  // raised when the object has arrived, but not if it was stopped
private:
    void OnFrame() override;
};

// Scrolls one of its object's children to the middle of the scroll view around it: after each drag, the nearest one.
class CenterOnChild : public Component {
    DESCRIBED(CenterOnChild, Component)
    FIELD(float, m_Strength) = 8;
    DESCRIBED_END
public:
    void CenterOn(SceneObject& child);
    void Recenter();
    SceneObject* CenteredObject() const { return mCentered.Get(); }
    Event<> OnFinished;  // raised when the child is in the middle
private:
    void OnFirstFrame() override;
    void OnSpringFinished();
    WeakRef<SceneObject> mCentered;
    bool mIsOnItsWay = false;
};

}  // namespace qd
