#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Templates/WiredEvent.h"

namespace qd {

class Panel;
class ScrollBar;

enum class ScrollMovement { VERTICAL, HORIZONTAL, BOTH };

// Moves what lies in the clipping panel on its object: by finger, wheel and scroll bars. It glides on when it is let
// go, and comes back when it was pulled too far. When its content or the view gets another size, it stays within the
// new bounds, and at its start if it stood there. While it is disabled it only moves when code says so. Main thread.
class ScrollView : public Component {
    DESCRIBED(ScrollView, Component)
    FIELD(ScrollMovement, m_Movement) = ScrollMovement::VERTICAL;
    FIELD(WeakRef<ScrollBar>, m_HorizontalBar);
    FIELD(WeakRef<ScrollBar>, m_VerticalBar);
    // A shade over its lower end, seen while more lies below; needs the vertical bar.
    FIELD(WeakRef<SceneObject>, m_Shade);
    // The part of the content that `ResetPosition` shows: (0, 1) is the left top.
    FIELD(Vector2, m_Start) = Vector2(0, 1);
    FIELD(float, m_MomentumAmount) = 35;
    FIELD(float, m_WheelStep) = 90;  // units for each notch of the wheel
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

    void MoveRelative(const Vector2& way);  // moves the content, in units; it may leave the bounds
    void Scroll(float notches);             // upwards with a positive number
    void ResetPosition();
    enum class Speed { INSTANT, SMOOTH };
    bool RestrictWithinBounds(Speed speed);  // false when the content was within them already
    void KeepPlace();                        // call it after the content has got another size or place
    void UpdateScrollBars();
    Vector2 Position() const;  // from 0 at the left top to 1, as the bars show it
    void SetPosition(const Vector2& value);
    // units of the content to the left of what is seen, and above it
    Vector2 HiddenBefore() const;
    bool NeedsToScroll() const;  // there is more content than fits

    // How fast it glides. Until it stops, it still moves by momentum × amount / 10.
    Vector2 Momentum() const { return mVelocity / MOMENTUM_RATE; }
    void SetMomentum(const Vector2& value) { mVelocity = value * MOMENTUM_RATE; }
    float MomentumAmount() const { return m_MomentumAmount; }
    void Stop();  // ends momentum and springs
    bool IsDragging() const { return mIsDragging; }

    Event<> OnDragStarted;
    Event<> OnDragFinished;  // its momentum says where it is going
    Event<> OnStopped;       // the content no longer moves, after a drag or a turn of the wheel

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
    // How far the content has to move back into its bounds, once it has moved by `moved`.
    Vector2 Excess(const Vector2& moved = Vector2(0)) const;
    void Glide(float time);
    void OnPressed(bool isDown);
    void OnBarChanged();
    void OnLaidOut();
    void FollowContent();

    Vector2 mVelocity{0}, mDragged{0};
    bool mIsDragging = false;
    bool mIsMoving = false;  // true until the content has come to rest
    bool mIsAtStart = true;
    bool mIsPlaced = false;  // was given its first place, by itself or by others
    bool mIsUpdatingBars = false;
    bool mIsFollowing = false;  // true from the first frame on
    uint32_t mChangesSeen = 0;
    Vector2 mViewSeen{0}, mContentSeen{0};  // sizes of view and content when it last looked
};

// Lets drags and the wheel over its object move a scroll view that isn't above it.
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

// Eases its object to a place and then switches itself off. With a scroll view there, what is seen moves within its
// panel, and the player's touch stops it.
class Spring : public Component {
    DESCRIBED(Spring, Component)
    FIELD(Vector3, m_Target);
    FIELD(float, m_Strength) = 10;
    DESCRIBED_END
public:
    static Spring& Begin(SceneObject& object, const Vector3& localPlace, float strength);
    const Vector3& Target() const { return m_Target; }
    Event<> OnFinished;  // raised when the object has arrived, not when it was stopped
private:
    void OnFrame() override;
};

// Brings one of its object's children to the middle of the scroll view above: the nearest one after each drag.
class CenterOnChild : public Component {
    DESCRIBED(CenterOnChild, Component)
    FIELD(float, m_Strength) = 8;
    DESCRIBED_END
public:
    void CenterOn(SceneObject& child);
    void Recenter();
    SceneObject* CenteredObject() const { return mCentered.Get(); }
    Event<> OnFinished;  // raised when the child stands in the middle
private:
    void OnFirstFrame() override;
    void OnSpringFinished();
    WeakRef<SceneObject> mCentered;
    bool mIsOnItsWay = false;
};

}  // namespace qd
