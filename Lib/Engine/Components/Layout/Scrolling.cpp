#include "Lib/Engine/Components/Layout/Scrolling.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Panel.h"

namespace qd {

DESCRIBE(ScrollViewPageFlipComponent)
DESCRIBE(ScrollEdge)

constexpr float FLIP_STRENGTH = 13;

void ScrollViewPageFlipComponent::SetController(IScrollViewPageFlipController* controller) {
    mController = controller;
    mOwner = controller ? dynamic_cast<ZelObject*>(controller) : nullptr;
}

void ScrollViewPageFlipComponent::OnFirstFrame() {
    if (ScrollView) ScrollView->OnDragFinished.Add<&ScrollViewPageFlipComponent::OnDragFinished>(this);
    if (PageFlipArea) PageFlipArea->SetActive(false);
}

// 0 for an end without a height.
float ScrollViewPageFlipComponent::SeenPart(const WeakRef<Widget>& area) const {
    const Panel* panel = ScrollView ? ScrollView->GetPanel() : nullptr;
    if (!area || !panel || area->Height() == 0) return 0;
    const Rect end = area->WorldRect(), view = panel->WorldRect();
    const float seen = std::min(end.y + end.height, view.y + view.height) - std::max(end.y, view.y);
    return end.height > 0 ? std::clamp(seen / end.height, 0.0f, 1.0f) : 0;
}

void ScrollViewPageFlipComponent::OnDragFinished() {
    if (mFlippingPage || !mController || !mOwner) return;
    const bool isBackward = SeenPart(TopArea) >= PercOnScreenBeforeFlip;
    if (!isBackward && SeenPart(BottomArea) < PercOnScreenBeforeFlip) return;
    const ScrollViewFlipPageResponse response = mController->OnFlipPage(!isBackward);
    if (response != ScrollViewFlipPageResponse::DoFlipAnimation) {
        ScrollView->RestrictWithinBounds(response == ScrollViewFlipPageResponse::ReturnToNormal
                ? qd::ScrollView::Speed::SMOOTH
                : qd::ScrollView::Speed::INSTANT);
        return;
    }
    mFlippingPage = true;
    if (PageFlipArea) PageFlipArea->SetActive(true);
    ScrollView->SetEnabled(false);
    ScrollView->Stop();
    const float height = ScrollView->GetPanel()->ViewSize().y * (isBackward ? -1.0f : 1.0f);
    SceneObject& moved = ScrollView->Object();
    Spring::Begin(moved, moved.LocalPosition() + Vector3(0, height, 0), FLIP_STRENGTH)
        .OnFinished.Add<&ScrollViewPageFlipComponent::OnFlipped>(this);
}

void ScrollViewPageFlipComponent::OnFlipped() {
    if (!std::exchange(mFlippingPage, false)) return;
    if (mController && mOwner) mController->OnFlipComplete();
    if (PageFlipArea) PageFlipArea->SetActive(false);
    if (!ScrollView) return;
    ScrollView->SetEnabled(true);
    ScrollView->ResetPosition();
}

void ScrollEdge::OnFirstFrame() {
    if (Panel* view = m_ScrollView ? m_ScrollView->GetPanel() : nullptr)
        view->OnChanged.Add<&ScrollEdge::OnViewChanged>(this);
    OnViewChanged();
}

void ScrollEdge::OnViewChanged() {
    const Panel* view = m_ScrollView ? m_ScrollView->GetPanel() : nullptr;
    auto* panel = Object().Get<Panel>();
    if (!view || !panel) return;
    constexpr float FAR = 4000;  // only the upper edge counts
    const Rect place = view->WorldRect();
    const float top = Object().ToLocal({place.Max(), 0}).y - std::clamp(m_ScrollView->HiddenBefore().y, 0.f, m_Room);
    panel->SetClipRegion({0, top - FAR / 2}, {FAR, FAR});
}

}  // namespace qd
