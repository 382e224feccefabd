/*
 * Adapts widgets to the room that their content needs or has: `ShrinkToFit` scales content,
 * `FitContent` resizes a widget around it, and `HiddenIfCutOff` disables a widget that reaches
 * beyond the screen. In each, `HasTargetChanged` compares the wanted state with the present one,
 * and `Follow` applies it.
 */
#include "Platform/Widgets/FitContent.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

DESCRIBE(FitContent)
DESCRIBE(ShrinkToFit)
DESCRIBE(HiddenIfCutOff)

ShrinkToFit::Fit ShrinkToFit::Wanted() const {
    constexpr float STILL_READ = 0.75f, GAP = 16;
    const auto* own = Object().Get<Widget>();
    const auto* text = m_Content->Get<Label>();
    const float width = text ? static_cast<float>(text->Width()) : ChildrenBounds(*m_Content).value_or(Rect()).width,
                beside = m_Beside && m_Beside->IsActiveInHierarchy() ? ChildrenBounds(*m_Beside).value_or(Rect()).width
                                                                     : 0,
                all = own ? static_cast<float>(own->Width()) : width,
                room = all - m_Reserved - (beside > 0 ? beside + GAP : 0);
    // Empty content keeps the scale 1, which also avoids a division by zero.
    const auto scaleIn = [&](float place) {
        return width > 0 && place > 0 ? std::clamp(place / width, m_LeastScale, m_MostScale) : 1;
    };
    // If the text would get too small beside its neighbour, it is raised and may use the full
    // width. With 200 for both widths and a neighbour of 64, the room is 200 - 64 - 16 = 120. The
    // scale 0.6 is below 0.75, so a set `m_Rise` applies.
    return m_Rise > 0 && room < all && scaleIn(room) < STILL_READ ? Fit{scaleIn(all), m_Rise} : Fit{scaleIn(room), 0};
}

bool ShrinkToFit::HasTargetChanged() {
    if (!m_Content) return false;
    const Fit wanted = Wanted();
    return std::abs(wanted.Scale - m_Content->LocalScale().x) > 0.002f
        || (m_Rise > 0 && wanted.Rise != m_Content->LocalPosition().y);
}

void ShrinkToFit::Follow() {
    const Fit wanted = Wanted();
    m_Content->SetLocalScale(Vector3(wanted.Scale));
    // Without a rise, the content's own height above the origin is left alone.
    if (m_Rise > 0)
        m_Content->SetLocalPosition({m_Content->LocalPosition().x, wanted.Rise, m_Content->LocalPosition().z});
}

void FitContent::OnEnabled() { Join(); }

float FitContent::HeightUntil(const SceneObject& other) const {
    const Rect own = Object().Get<Widget>()->LocalRect();
    const std::optional<Rect> there = BoundsOf(other, Object());
    if (!there) return m_Most.y;
    // A pivot in the lower half means growth upwards, so the distance runs from the own bottom to
    // the other's bottom; otherwise it runs from top to top.
    return Object().Get<Widget>()->Pivot().y < 0.5f ? there->y - own.y : own.Max().y - there->Max().y;
}

Vector2 FitContent::Wanted() const {
    const auto* own = Object().Get<Widget>();
    Vector2 size(own->Width(), own->Height());
    if (!m_Content || !m_Content->IsActiveInHierarchy()) return size;
    const auto* content = m_Content->Get<Widget>();
    const Rect rect = content ? content->LocalRect() : ChildrenBounds(*m_Content).value_or(Rect());
    const auto* foot = m_Below && m_Below->IsActiveInHierarchy() ? m_Below->Get<Widget>() : nullptr;
    const Vector2 room = m_Margin + Vector2(0, foot ? foot->Height() : 0);
    Vector2 most = m_Most;
    if (m_StopsBefore && m_StopsBefore->IsActiveInHierarchy())
        most.y = std::clamp(std::floor(HeightUntil(*m_StopsBefore)), m_Least.y, m_Most.y);
    // Rounded up so that no fraction is cut off: content 90.2 high, a margin of 20 and a foot of
    // 30 give 141, within the limits.
    const Vector2 fitting = glm::clamp(glm::ceil(rect.Size() + room), m_Least, most);
    if (m_FitsWidth) size.x = fitting.x;
    if (m_FitsHeight) size.y = fitting.y;
    // The widget's own minimum wins, even over `m_Most`.
    return glm::max(size, Vector2(own->MinimumWidth(), own->MinimumHeight()));
}

bool FitContent::HasTargetChanged() {
    const auto* own = Object().Get<Widget>();
    return own && Wanted() != Vector2(own->Width(), own->Height());
}

void FitContent::Follow() {
    // If the text needs more height than `m_Most` allows, its letters become smaller.
    if (auto* label = m_Content ? m_Content->Get<Label>() : nullptr; label && label->Overflow() == TextOverflow::GROW
        && m_FitsHeight && static_cast<float>(label->Height()) + m_Margin.y > m_Most.y) {
        // With at most 300 and a margin of 20, a label 350 high is set to 280. This precedes
        // `Wanted`, which measures the label again.
        label->SetOverflow(TextOverflow::SHRINK);
        label->SetHeight(ToInt(m_Most.y - m_Margin.y));
    }
    Object().Get<Widget>()->Resize(Wanted());
    for (const SceneObject* place :
        {static_cast<const SceneObject*>(m_Content.Get()), static_cast<const SceneObject*>(Object().Parent())})
        if (auto* table = place ? place->Get<LayoutTable>() : nullptr) table->RepositionLater();
}

bool HiddenIfCutOff::IsWhole() const {
    const InterfaceRoot* root = InterfaceRoot::Of(Object());
    const Rect place = Object().Get<Widget>()->WorldRect();
    const Vector2 edge = root ? root->Size() * 0.5f : Vector2(0);
    // The root's origin is its centre, so a width of 1280 reaches from -640 to 640. Without a
    // root, the widget counts as whole.
    return !root || (place.x >= -edge.x && place.y >= -edge.y && place.Max().x <= edge.x && place.Max().y <= edge.y);
}

bool HiddenIfCutOff::HasTargetChanged() {
    const auto* own = Object().Get<Widget>();
    return own && own->IsEnabled() != IsWhole();
}

void HiddenIfCutOff::Follow() { Object().Get<Widget>()->SetEnabled(IsWhole()); }

}  // namespace qd
