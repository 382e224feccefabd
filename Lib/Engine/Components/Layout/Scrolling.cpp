#include "Lib/Engine/Components/Layout/Scrolling.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Panel.h"

namespace qd {

DESCRIBE(ListTopClip)

void ListTopClip::OnFirstFrame() {
    if (Panel* view = m_ScrollView ? m_ScrollView->GetPanel() : nullptr)
        view->OnChanged.Add<&ListTopClip::OnViewChanged>(this);
    OnViewChanged();
}

void ListTopClip::OnViewChanged() {
    const Panel* view = m_ScrollView ? m_ScrollView->GetPanel() : nullptr;
    auto* panel = Object().Get<Panel>();
    if (!view || !panel) return;
    // The clip region reaches far beyond the screen to the left, to the right and downwards. So it only hides what is
    // above `top`.
    constexpr float FAR = 4000, FADE = 34;
    const Rect place = view->WorldRect();
    const float hidden = std::max(m_ScrollView->ScrollOffset().y, 0.0f);
    const float top = Object().ToLocal({place.Max(), 0}).y - std::min(hidden, m_Room);
    panel->SetClipRegion({0, top - FAR / 2}, {FAR, FAR});
    panel->SetFade(std::min(hidden, FADE));
}

}  // namespace qd
