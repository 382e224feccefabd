#include "Platform/Widgets/InterfaceArea.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(SideAnchor)
DESCRIBE_RECORD(SideAnchors)
DESCRIBE(InterfaceArea)

std::array<Vector3, 4> InterfaceArea::WorldCorners() const {
    const Rect rect = LocalRect();
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    const SceneObject& object = Object();
    return {object.ToWorld({rect.x, rect.y, 0}), object.ToWorld({rect.x, top, 0}), object.ToWorld({right, top, 0}),
        object.ToWorld({right, rect.y, 0})};
}

Rect InterfaceArea::WorldRect() const {
    const auto corners = WorldCorners();
    Vector2 min(corners[0]), max(corners[0]);
    for (const Vector3& corner : corners) {
        min = glm::min(min, Vector2(corner));
        max = glm::max(max, Vector2(corner));
    }
    return Rect::Between(min, max);
}

void InterfaceArea::SetDepth(int value) {
    if (std::exchange(m_Depth, value) != value) MarkReordered();
}

bool InterfaceArea::IsDrawnAfter(const InterfaceArea& other) const {
    return m_Depth != other.m_Depth ? m_Depth > other.m_Depth : other.Object().IsBefore(Object());
}

void InterfaceArea::SetAlpha(float value) {
    if (std::exchange(m_Alpha, value) != value) ++sAlphaChanges;
}

float InterfaceArea::FinalAlpha() const {
    if (!IsRunning()) return ParentArea() ? m_Alpha * ParentArea()->FinalAlpha() : m_Alpha;
    if (std::exchange(mAlphaSeen, sAlphaChanges) != sAlphaChanges)
        mFinalAlpha = ParentArea() ? m_Alpha * mParentArea->FinalAlpha() : m_Alpha;
    return mFinalAlpha;
}

// ---- The parent area ----

// Returns an enabled area on the object. If there are both a panel and a widget, returns the widget, or the panel if
// `wantsPanel` is true.
static InterfaceArea* FindEnabledArea(const SceneObject& object, bool wantsPanel) {
    InterfaceArea* panel = nullptr;
    for (const Ref<Component>& component : object.Components()) {
        auto* area = CastTo<InterfaceArea>(component.Get());
        if (!area || !area->IsRunning()) continue;
        if (area->AsPanel()) panel = area;
        else if (!wantsPanel) return area;
    }
    return panel;
}

InterfaceArea* InterfaceArea::FindParentArea() const {
    const SceneObject* object = &Object();
    if (!AsPanel())
        if (InterfaceArea* panel = FindEnabledArea(*object, true)) return panel;
    while ((object = object->Parent()))
        if (InterfaceArea* area = FindEnabledArea(*object, false)) return area;
    return nullptr;
}

InterfaceArea* InterfaceArea::ParentArea() const {
    if (!IsRunning()) return FindParentArea();
    if (std::exchange(mTreeSeen, sTreeChanges) != sTreeChanges) mParentArea = FindParentArea();
    return mParentArea;
}

void InterfaceArea::RaiseResized() {
    ++sChanges;
    OnDimensionsChanged.Raise();
}

void InterfaceArea::NoteChangedTree() {
    ++sChanges;
    mTreeSeen = mAlphaSeen = 0;
    // A widget without children has no influence on other areas, so nothing has to be computed again for them.
    if (Object().Children().empty() && !AsPanel()) return;
    ++sTreeChanges;
    ++sAlphaChanges;
}

void InterfaceArea::OnEnabled() {
    NoteChangedTree();
    UpdateAnchors();
}

void InterfaceArea::OnDisabled() {
    NoteChangedTree();
    UpdateAnchors();  // stops following other objects
}

void InterfaceArea::OnPlaceInTreeChanged() { NoteChangedTree(); }

}  // namespace qd
