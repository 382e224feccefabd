#include "Platform/Widgets/InterfaceElement.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(SideAnchor)
DESCRIBE_RECORD(SideAnchors)
DESCRIBE(InterfaceElement)

std::array<Vector3, 4> InterfaceElement::WorldCorners() const {
    const Rect rect = LocalRect();
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    const SceneObject& object = Object();
    return {object.ToWorld({rect.x, rect.y, 0}), object.ToWorld({rect.x, top, 0}), object.ToWorld({right, top, 0}),
        object.ToWorld({right, rect.y, 0})};
}

Rect InterfaceElement::WorldRect() const {
    const auto corners = WorldCorners();
    Vector2 min(corners[0]), max(corners[0]);
    for (const Vector3& corner : corners) {
        min = glm::min(min, Vector2(corner));
        max = glm::max(max, Vector2(corner));
    }
    return Rect::Between(min, max);
}

void InterfaceElement::SetDepth(int value) {
    if (std::exchange(m_Depth, value) != value) MarkReordered();
}

bool InterfaceElement::IsDrawnAfter(const InterfaceElement& other) const {
    return m_Depth != other.m_Depth ? m_Depth > other.m_Depth : other.Object().IsBefore(Object());
}

void InterfaceElement::SetAlpha(float value) {
    if (std::exchange(m_Alpha, value) != value) ++sAlphaChanges;
}

float InterfaceElement::FinalAlpha() const {
    if (!IsRunning()) return ParentElement() ? m_Alpha * ParentElement()->FinalAlpha() : m_Alpha;
    if (std::exchange(mAlphaSeen, sAlphaChanges) != sAlphaChanges)
        mFinalAlpha = ParentElement() ? m_Alpha * mParentElement->FinalAlpha() : m_Alpha;
    return mFinalAlpha;
}

// ---- The parent element ----

// Returns an enabled element on the object. If there are both a panel and a widget, returns the widget, or the panel if
// `wantsPanel` is true.
static InterfaceElement* FindEnabledElement(const SceneObject& object, bool wantsPanel) {
    InterfaceElement* panel = nullptr;
    for (const Ref<Component>& component : object.Components()) {
        auto* element = CastTo<InterfaceElement>(component.Get());
        if (!element || !element->IsRunning()) continue;
        if (element->AsPanel()) panel = element;
        else if (!wantsPanel) return element;
    }
    return panel;
}

InterfaceElement* InterfaceElement::FindParentElement() const {
    const SceneObject* object = &Object();
    if (!AsPanel())
        if (InterfaceElement* panel = FindEnabledElement(*object, true)) return panel;
    while ((object = object->Parent()))
        if (InterfaceElement* element = FindEnabledElement(*object, false)) return element;
    return nullptr;
}

InterfaceElement* InterfaceElement::ParentElement() const {
    if (!IsRunning()) return FindParentElement();
    if (std::exchange(mTreeSeen, sTreeChanges) != sTreeChanges) mParentElement = FindParentElement();
    return mParentElement;
}

void InterfaceElement::RaiseResized() {
    ++sChanges;
    OnDimensionsChanged.Raise();
}

void InterfaceElement::NoteChangedTree() {
    ++sChanges;
    mTreeSeen = mAlphaSeen = 0;
    // A widget without children has no influence on other elements, so nothing has to be computed again for them.
    if (Object().Children().empty() && !AsPanel()) return;
    ++sTreeChanges;
    ++sAlphaChanges;
}

void InterfaceElement::OnEnabled() {
    NoteChangedTree();
    UpdateAnchors();
}

void InterfaceElement::OnDisabled() {
    NoteChangedTree();
    UpdateAnchors();  // stops following other objects
}

void InterfaceElement::OnPlaceInTreeChanged() { NoteChangedTree(); }

}  // namespace qd
