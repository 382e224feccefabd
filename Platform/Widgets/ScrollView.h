#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

class Panel;
class ScrollBar;

enum class ScrollMovement { VERTICAL, HORIZONTAL, BOTH };

// Lets the player scroll the content of its object's panel with a finger, the mouse wheel or scroll bars. After a drag,
// the content moves on for a while. Content that was dragged too far returns. If this component is disabled, only code
// can scroll. Main thread only.
class ScrollView : public Component {
    DESCRIBED(ScrollView, Component)
    FIELD(ScrollMovement, m_Movement) = ScrollMovement::VERTICAL;
    FIELD(WeakRef<ScrollBar>, m_HorizontalBar);
    FIELD(WeakRef<ScrollBar>, m_VerticalBar);
    // A shadow at the lower end, visible if there is more content below. Only works together with `m_VerticalBar`.
    FIELD(WeakRef<SceneObject>, m_Shade);
    // Which part of the content `ResetPosition` shows; (0, 1) is the top left.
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

    void MoveRelative(const Vector2& way);  // moves the content by this many units, even beyond its bounds
    void Scroll(float notches);             // scrolls by steps of the mouse wheel; positive numbers scroll up
    void ResetPosition();
    enum class Speed { INSTANT, SMOOTH };
    bool RestrictWithinBounds(Speed speed);  // returns false if the content was already within its bounds
    void KeepPlace();                        // must be called after the size or place of the content has changed
    void UpdateScrollBars();
    Vector2 Position() const;  // from 0 (top or left) to 1 (bottom or right), as scroll bars show it
    void SetPosition(const Vector2& value);
    // How much of the content is hidden to the left and above, in units.
    Vector2 ScrollOffset() const;
    bool NeedsToScroll() const;

    // After a drag, the content moves on and becomes slower. In all, it moves by `Momentum` × `MomentumAmount` / 10
    // units.
    Vector2 Momentum() const { return mVelocity / MOMENTUM_RATE; }
    void SetMomentum(const Vector2& value) { mVelocity = value * MOMENTUM_RATE; }
    float MomentumAmount() const { return m_MomentumAmount; }
    void Stop();  // stops the content, also if a spring is moving it
    bool IsDragging() const { return mIsDragging; }

    Event<> OnDragStarted;
    Event<> OnDragFinished;  // the finger was lifted; `Momentum` says how the content moves on
    Event<> OnStopped;       // the content has stopped after a drag, or after the mouse wheel was turned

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
    struct ScrollBounds;
    ScrollBounds GetScrollBounds() const;
    // Returns the movement that brings the content back into its bounds after it has moved by `moved`.
    Vector2 Overscroll(const Vector2& moved = Vector2(0)) const;
    void Glide(float time);
    void OnPressed(bool isDown);
    void OnBarChanged();
    void OnLaidOut();
    void FollowContent();

    Vector2 mVelocity{0}, mDragged{0};
    bool mIsDragging = false;
    bool mIsMoving = false;
    bool mIsAtStart = true;
    bool mIsPlaced = false;  // whether the content's first position was set, by this class or by other code
    bool mIsUpdatingBars = false;
    bool mHadFirstFrame = false;
    uint32_t mChangesSeen = 0;
    Vector2 mViewSeen{0}, mContentSeen{0};
};

// Lets the player scroll a scroll view by drags and the mouse wheel over another object.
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

// Moves its object smoothly to a place and then disables itself. If the object has a scroll view, its content moves,
// the visible region stays, and a touch stops the movement.
class Spring : public Component {
    DESCRIBED(Spring, Component)
    FIELD(Vector3, m_Target);
    FIELD(float, m_Strength) = 10;
    DESCRIBED_END
public:
    static Spring& Begin(SceneObject& object, const Vector3& localPlace, float strength);
    const Vector3& Target() const { return m_Target; }
    Event<> OnFinished;  // raised when the object has arrived, but not if the movement was stopped
private:
    void OnFrame() override;
};

// Moves one child of its object to the middle of the scroll view, for example one page of several. After each drag, it
// chooses the child that is nearest to the middle.
class CenterOnChild : public Component {
    DESCRIBED(CenterOnChild, Component)
    FIELD(float, m_Strength) = 8;
    DESCRIBED_END
public:
    void CenterOn(SceneObject& child);
    void Recenter();
    SceneObject* CenteredObject() const { return mCentered.Get(); }
    Event<> OnFinished;
private:
    void OnFirstFrame() override;
    void OnSpringFinished();
    WeakRef<SceneObject> mCentered;
    bool mIsOnItsWay = false;
};

}  // namespace qd
