#include "Platform/Widgets/ScrollView.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/Slider.h"

namespace qd {

DESCRIBE(ScrollView)
DESCRIBE(DragScroll)
DESCRIBE(Spring)
DESCRIBE(CenterOnChild)

constexpr float RETURN_STRENGTH = 13, WHEEL_STRENGTH = 16;
// content that is beyond its bounds moves by this share of the finger's movement
constexpr float BEYOND_BOUNDS = 0.4f;
constexpr float SLOWEST = 15;         // units per second; slower content stops
constexpr float DRAG_MEMORY = 0.04f;  // seconds; the last part of a drag, which decides how fast the content moves on

static float FrameTime() { return static_cast<float>(World::Current().FrameTime()); }

// Moves the content, while the visible region stays in its place on the screen.
static void MoveContent(SceneObject& object, const Vector2& way) {
    object.SetLocalPosition(object.LocalPosition() + Vector3(way, 0));
    if (auto* panel = object.Get<Panel>(); panel && panel->IsClipping())
        panel->SetClipOffset(panel->ClipOffset() - way);
}

// ---- Position of the content ----

// the rectangles of the visible region and of the content, in the coordinates of the panel's object
struct ScrollView::ScrollBounds {
    Vector2 ViewMin, ViewMax, Min, Max;

    Vector2 Position() const {  // from 0 (top or left) to 1 (bottom or right)
        Vector2 position(0);
        const Vector2 before(ViewMin.x - Min.x, Max.y - ViewMax.y);
        for (int axis = 0; axis < 2; ++axis)
            if (!Fits(axis)) position[axis] = std::clamp(before[axis] / Hidden(axis), 0.0f, 1.0f);
        return position;
    }

    bool Fits(int axis) const { return Max[axis] - Min[axis] <= ViewMax[axis] - ViewMin[axis]; }

    float Hidden(int axis) const { return (Max[axis] - Min[axis]) - (ViewMax[axis] - ViewMin[axis]); }
};

Panel* ScrollView::GetPanel() const { return Object().Get<Panel>(); }

ScrollView::ScrollBounds ScrollView::GetScrollBounds() const {
    const Panel* panel = GetPanel();
    const Rect view = panel ? panel->LocalRect() : Rect(), content = ChildrenBounds(Object()).value_or(view);
    return {view.Min(), view.Max(), content.Min(), content.Max()};
}

Vector2 ScrollView::Overscroll(const Vector2& moved) const {
    const ScrollBounds bounds = GetScrollBounds();
    Vector2 way(0);
    for (int axis = 0; axis < 2; ++axis) {
        if (!MovesAlong(axis)) continue;
        const float toMin = bounds.ViewMin[axis] - bounds.Min[axis] - moved[axis],
                    toMax = bounds.ViewMax[axis] - bounds.Max[axis] - moved[axis];
        way[axis] = bounds.Fits(axis) ? glm::mix(toMin, toMax, m_Start[axis])
                                      : std::min(toMin, 0.0f) + std::max(toMax, 0.0f);
        if (std::abs(way[axis]) < 0.5f) way[axis] = 0;
    }
    return way;
}

bool ScrollView::NeedsToScroll() const {
    const ScrollBounds bounds = GetScrollBounds();
    return (MovesAlong(0) && !bounds.Fits(0)) || (MovesAlong(1) && !bounds.Fits(1));
}

Vector2 ScrollView::ScrollOffset() const {
    const ScrollBounds bounds = GetScrollBounds();
    return {bounds.ViewMin.x - bounds.Min.x, bounds.Max.y - bounds.ViewMax.y};
}

Vector2 ScrollView::Position() const { return GetScrollBounds().Position(); }

void ScrollView::SetPosition(const Vector2& value) {
    const ScrollBounds bounds = GetScrollBounds();
    Vector2 way(0);  // stays 0 in a direction in which all content fits
    if (!bounds.Fits(0)) way.x = bounds.ViewMin.x - bounds.Min.x - value.x * bounds.Hidden(0);
    if (!bounds.Fits(1)) way.y = bounds.ViewMax.y - bounds.Max.y + value.y * bounds.Hidden(1);
    MoveRelative(way);
}

void ScrollView::ResetPosition() {
    Stop();
    const ScrollBounds bounds = GetScrollBounds();
    MoveRelative(glm::mix(bounds.ViewMin - bounds.Min, bounds.ViewMax - bounds.Max, m_Start));
}

// ---- Movement of the content ----

void ScrollView::MoveRelative(const Vector2& way) {
    const Vector2 allowed(MovesAlong(0) ? way.x : 0, MovesAlong(1) ? way.y : 0);
    if (allowed != Vector2(0)) MoveContent(Object(), allowed);
    mIsPlaced = true;
    UpdateScrollBars();
}

bool ScrollView::RestrictWithinBounds(Speed speed) {
    const Vector2 way = Overscroll();
    if (way == Vector2(0)) return false;
    if (speed == Speed::INSTANT) MoveRelative(way);
    else Spring::Begin(Object(), Object().LocalPosition() + Vector3(way, 0), RETURN_STRENGTH);
    return true;
}

void ScrollView::KeepPlace() {
    if (mIsDragging) return;
    if (mIsAtStart && !mIsMoving) ResetPosition();
    else RestrictWithinBounds(Speed::INSTANT);
}

void ScrollView::Stop() {
    mVelocity = Vector2(0);
    if (auto* spring = Object().Get<Spring>()) spring->SetEnabled(false);
}

void ScrollView::Scroll(float notches) {
    const Vector2 step = MovesAlong(1) ? Vector2(0, -notches * m_WheelStep) : Vector2(notches * m_WheelStep, 0);
    const auto* spring = Object().Get<Spring>();
    const Vector3 from = Object().LocalPosition(),
                  next = (spring && spring->IsEnabled() ? spring->Target() : from) + Vector3(step, 0);
    Spring::Begin(Object(), next + Vector3(Overscroll(Vector2(next - from)), 0), WHEEL_STRENGTH);
}

void ScrollView::OnStartDrag() {
    if (!IsRunning()) return;
    Stop();
    mIsDragging = mIsMoving = true;
    mDragged = Vector2(0);
    OnDragStarted.Raise();
}

void ScrollView::OnDrag() {
    const InterfaceRoot* root = mIsDragging ? InterfaceRoot::Of(Object()) : nullptr;
    if (!root) return;
    Vector2 way = Pointer::Shared().Movement() * root->UnitsPerPixel();
    const Vector2 excess = Overscroll();
    for (int axis = 0; axis < 2; ++axis)
        if (way[axis] * excess[axis] < 0) way[axis] *= BEYOND_BOUNDS;
    mDragged += way;
    MoveRelative(way);
}

void ScrollView::OnEndDrag() {
    if (!std::exchange(mIsDragging, false)) return;
    for (int axis = 0; axis < 2; ++axis)
        if (!MovesAlong(axis) || std::abs(mVelocity[axis]) < SLOWEST) mVelocity[axis] = 0;
    if (Overscroll() != Vector2(0)) {
        mVelocity = Vector2(0);
        RestrictWithinBounds(Speed::SMOOTH);
    }
    OnDragFinished.Raise();
}

// A touch stops a list that is still moving. The touched object isn't clicked then.
void ScrollView::OnPressed(bool isDown) {
    const SceneObject* hit = isDown ? Pointer::Shared().LastHit().Object.Get() : nullptr;
    if (!hit || !hit->IsInSubtreeOf(Object())) return;
    if (mVelocity != Vector2(0)) Pointer::Shared().CancelClick(*hit);
    Stop();
}

void ScrollView::OnFrame() {
    const float time = FrameTime();
    if (mIsDragging) {
        if (time > 0) mVelocity = glm::mix(mVelocity, mDragged / time, 1 - std::exp(-time / DRAG_MEMORY));
        mDragged = Vector2(0);
        return;
    }
    if (mVelocity != Vector2(0)) Glide(time);
    const auto* spring = Object().Get<Spring>();
    const bool isMoving = mVelocity != Vector2(0) || (spring && spring->IsEnabled());
    if (!std::exchange(mIsMoving, isMoving) || isMoving) return;
    // A spring may move the content beyond its bounds on purpose, for example to centre a child.
    const bool isWhereSent = spring && length(spring->Target() - Object().LocalPosition()) < 0.5f;
    // Content that the player has dragged beyond its bounds moves back before `OnStopped` is raised.
    if (!isWhereSent && RestrictWithinBounds(Speed::SMOOTH)) mIsMoving = true;
    else OnStopped.Raise();
}

void ScrollView::Glide(float time) {
    const float fading = MOMENTUM_RATE * 10 / std::max(m_MomentumAmount, 1.0f), left = std::exp(-fading * time);
    const Vector2 way = mVelocity * ((1 - left) / fading);
    mVelocity *= left;
    if (length(mVelocity) < SLOWEST) mVelocity = Vector2(0);
    MoveRelative(way);
    if (Overscroll() == Vector2(0)) return;
    mVelocity = Vector2(0);
    RestrictWithinBounds(Speed::SMOOTH);
}

// ---- Bars ----

void ScrollView::UpdateScrollBars() {
    if (mIsUpdatingBars) return;
    const ScrollBounds bounds = GetScrollBounds();
    const Vector2 position = bounds.Position(), away = abs(position - Vector2(m_Start.x, 1 - m_Start.y));
    mIsAtStart = true;
    // A row that scrolls sideways may contain cards that are higher than the row. So only the directions in which the
    // view scrolls are checked.
    for (int axis = 0; axis < 2; ++axis)
        if (MovesAlong(axis) && !bounds.Fits(axis) && away[axis] >= 0.001f) mIsAtStart = false;
    if (!m_HorizontalBar && !m_VerticalBar) return;
    mIsUpdatingBars = true;
    for (int axis = 0; axis < 2; ++axis) {
        ScrollBar* bar = axis == 0 ? HorizontalBar() : VerticalBar();
        if (!bar) continue;
        bar->SetSize(bounds.Fits(axis)
                ? 1
                : (bounds.ViewMax[axis] - bounds.ViewMin[axis]) / (bounds.Max[axis] - bounds.Min[axis]));
        bar->SetValue(position[axis]);
    }
    if (m_Shade) m_Shade->SetActive(!bounds.Fits(1) && position.y < 0.999f);
    mIsUpdatingBars = false;
}

void ScrollView::OnBarChanged() {
    if (mIsUpdatingBars) return;
    Stop();
    const Vector2 position = Position();
    SetPosition({m_HorizontalBar ? m_HorizontalBar->GetValue() : position.x,
        m_VerticalBar ? m_VerticalBar->GetValue() : position.y});
}

void ScrollView::OnEnabled() {
    Pointer::Shared().OnPressed.Add<&ScrollView::OnPressed>(this);
    if (mHadFirstFrame) World::Current().During(FramePhase::DESTRUCTION).Add<&ScrollView::OnLaidOut>(this);
}

void ScrollView::OnFirstFrame() {
    for (ScrollBar* bar : {HorizontalBar(), VerticalBar()})
        if (bar) bar->OnValueChanged.Add<&ScrollView::OnBarChanged>(this);
    mHadFirstFrame = true;
    World::Current().During(FramePhase::DESTRUCTION).Add<&ScrollView::OnLaidOut>(this);
}

void ScrollView::OnLaidOut() {
    if (mIsPlaced) return FollowContent();
    if (!ChildrenBounds(Object())) return;
    ResetPosition();
    FollowContent();
}

// Called after everything else in this frame was placed. Content that is being dragged or still moves isn't corrected
// here, since it returns to its bounds later.
void ScrollView::FollowContent() {
    if (mChangesSeen == InterfaceElement::Changes()) return;
    mChangesSeen = InterfaceElement::Changes();
    const ScrollBounds bounds = GetScrollBounds();
    const Vector2 view = bounds.ViewMax - bounds.ViewMin, content = bounds.Max - bounds.Min;
    if (mViewSeen == view && mContentSeen == content) return;
    mViewSeen = view;
    mContentSeen = content;
    if (!mIsMoving && !Object().GetInSubtree<CenterOnChild>()) KeepPlace();
    UpdateScrollBars();
}

void ScrollView::OnDisabled() {
    Pointer::Shared().OnPressed.Remove<&ScrollView::OnPressed>(this);
    World::Current().During(FramePhase::DESTRUCTION).Remove<&ScrollView::OnLaidOut>(this);
    mIsDragging = false;
    mVelocity = Vector2(0);
}

// ---- Springs ----

Spring& Spring::Begin(SceneObject& object, const Vector3& localPlace, float strength) {
    auto& spring = object.GetOrAdd<Spring>();
    spring.m_Target = localPlace;
    spring.m_Strength = strength;
    spring.SetEnabled(true);
    return spring;
}

void Spring::OnFrame() {
    SceneObject& object = Object();
    const Vector3 rest = m_Target - object.LocalPosition();
    const bool isThere = length(rest) < 0.5f;
    MoveContent(object, Vector2(isThere ? rest : rest * (1 - std::exp(-m_Strength * FrameTime()))));
    if (auto* view = object.Get<ScrollView>()) view->UpdateScrollBars();
    if (!isThere) return;
    SetEnabled(false);
    OnFinished.Raise();
}

void CenterOnChild::OnFirstFrame() {
    if (auto* view = Object().GetInAncestors<ScrollView>()) view->OnDragFinished.Add<&CenterOnChild::Recenter>(this);
}

void CenterOnChild::Recenter() {
    auto* view = Object().GetInAncestors<ScrollView>();
    if (!view || !view->GetPanel()) return;
    const Vector2 middle = view->GetPanel()->LocalRect().Center() - view->Momentum() * view->MomentumAmount() / 10.0f;
    const auto distance = [&](const SceneObject& child) {
        return length(Vector2(view->Object().ToLocal(child.Position())) - middle);
    };
    SceneObject* nearest = nullptr;
    for (const Ref<SceneObject>& child : Object().Children())
        if (child->IsActive() && !child->IsBeingDestroyed() && (!nearest || distance(*child) < distance(*nearest)))
            nearest = child.Get();
    if (nearest) CenterOn(*nearest);
}

void CenterOnChild::CenterOn(SceneObject& child) {
    auto* view = Object().GetInAncestors<ScrollView>();
    if (!view || !view->GetPanel()) return;
    mCentered = &child;
    mIsOnItsWay = true;
    view->Stop();
    Vector2 way = view->GetPanel()->LocalRect().Center() - Vector2(view->Object().ToLocal(child.Position()));
    for (int axis = 0; axis < 2; ++axis)
        if (!view->MovesAlong(axis)) way[axis] = 0;
    Spring::Begin(view->Object(), view->Object().LocalPosition() + Vector3(way, 0), m_Strength)
        .OnFinished.Add<&CenterOnChild::OnSpringFinished>(this);
}

void CenterOnChild::OnSpringFinished() {
    if (std::exchange(mIsOnItsWay, false)) OnFinished.Raise();
}

}  // namespace qd
