/*
 * Keeps a widget's size, pivot and colour, and its membership of the panel that draws it. The
 * setters here compare the new value with the old one and tell the panel only about a real change,
 * so that setting the same value costs no redraw. When the widget is enabled or moved in the tree,
 * it looks for the nearest panel above it and joins that; when disabled, it leaves. `JoinPanel`
 * keeps `mPanel` and the panel's own list of widgets in step.
 */
#include "Platform/Widgets/Widget.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Panel.h"

namespace qd {

DESCRIBE(Widget)

bool Widget::StoreSize(int width, int height) {
    if (width == m_Width && height == m_Height) return false;
    m_Width = width;
    m_Height = height;
    MarkChanged();
    return true;
}

void Widget::SetSize(int width, int height) {
    // The minimum is applied before the comparison, so asking twice for a size that is too small
    // raises the event at most once.
    if (!StoreSize(std::max(width, MinimumWidth()), std::max(height, MinimumHeight()))) return;
    SizeChanged();
    RaiseResized();
}

void Widget::SetPivot(const Vector2& value) {
    if (std::exchange(m_Pivot, value) != value) MarkChanged();
}

void Widget::SetColor(const Color& value) {
    if (m_Color == value) return;
    m_Color = value;
    MarkChanged();
}

void Widget::SetLocalRect(const Rect& rect) {
    SceneObject& object = Object();
    // The object has to sit where the pivot lies in the rectangle: with corner (10, 20), size 100
    // x 40 and pivot 0.5, that is (60, 40). Scale and rotation then turn this offset into the
    // parent's space.
    const Vector3 place(rect.Min() + m_Pivot * rect.Size(), 0);
    object.SetLocalPosition(object.LocalPosition() + object.LocalRotation() * (object.LocalScale() * place));
    Resize(rect.Size());
}

bool Widget::IsInFrontOf(const Widget& other) const {
    if (mPanel != other.mPanel) return mPanel && (!other.mPanel || mPanel->IsInFrontOf(*other.mPanel));
    return IsDrawnAfter(other);
}

void Widget::MarkChanged() {
    if (mPanel) mPanel->MarkChanged();
}

void Widget::MarkReordered() {
    if (mPanel) mPanel->MarkWidgetsReordered();
}

Panel* Widget::FindPanel() const {
    InterfaceElement* element = ParentElement();
    while (element && !element->AsPanel()) element = element->ParentElement();
    return element ? element->AsPanel() : nullptr;
}

void Widget::JoinPanel(Panel* panel) {
    if (mPanel && mPanel != panel) {
        std::erase(mPanel->mWidgets, this);
        // Must come before `mPanel` changes, because it reports to the panel that `mPanel` points
        // to, here the one being left.
        MarkReordered();
    }
    if (panel && mPanel != panel) panel->mWidgets.push_back(this);
    mPanel = panel;
    MarkReordered();
}

void Widget::OnEnabled() {
    InterfaceElement::OnEnabled();
    JoinPanel(FindPanel());
}

void Widget::OnDisabled() {
    InterfaceElement::OnDisabled();
    JoinPanel(nullptr);
}

void Widget::OnPlaceInTreeChanged() {
    InterfaceElement::OnPlaceInTreeChanged();
    JoinPanel(FindPanel());
}

}  // namespace qd
