#include "Platform/Widgets/FitContent.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

DESCRIBE(FitContent)
DESCRIBE(ShrinkToFit)

float ShrinkToFit::Wanted() const {
    const auto* own = Object().Get<Widget>();
    const float width = BoundsBelow(*m_Content).value_or(Rect()).width, room = own ? static_cast<float>(own->Width()) - m_Reserved : width;
    return width > room && room > 0 ? std::max(room / width, 0.3f) : 1;
}

void FitContent::OnEnabled() { Join(); }

Vector2 FitContent::Wanted() const {
    const auto* own = Object().Get<Widget>();
    Vector2 size(own->Width(), own->Height());
    if (!m_Content || !m_Content->IsActiveInHierarchy()) return size;
    const auto* content = m_Content->Get<Widget>();
    const Rect rect = content ? content->LocalRect() : BoundsBelow(*m_Content).value_or(Rect());
    const Vector2 fitting = glm::clamp(glm::ceil(rect.Size() + m_Margin), m_Least, m_Most);
    if (m_FitsWidth) size.x = fitting.x;
    if (m_FitsHeight) size.y = fitting.y;
    return glm::max(size, Vector2(own->MinimumWidth(), own->MinimumHeight()));
}
bool FitContent::HasTargetChanged() {
    const auto* own = Object().Get<Widget>();
    return own && Wanted() != Vector2(own->Width(), own->Height());
}
void FitContent::Follow() {
    // A text that wants more than it may have becomes smaller.
    if (auto* label = m_Content ? m_Content->Get<Label>() : nullptr; label && label->Overflow() == TextOverflow::GROW && m_FitsHeight && static_cast<float>(label->Height()) + m_Margin.y > m_Most.y) {
        label->SetOverflow(TextOverflow::SHRINK);
        label->SetHeight(ToInt(m_Most.y - m_Margin.y));
    }
    Object().Get<Widget>()->Resize(Wanted());
    for (const SceneObject* place : {static_cast<const SceneObject*>(m_Content.Get()), static_cast<const SceneObject*>(Object().Parent())})
        if (auto* table = place ? place->Get<LayoutTable>() : nullptr) table->RepositionLater();
}

}  // namespace qd
