/*
 * Lays out the children of a table from the upper left corner, with y falling below zero. Requests
 * to arrange them later go through a countdown in `OnFrame`, which ends in `Reposition`. That
 * places each active child in turn, then `Finish` gives the table's own widget the total size,
 * aligns it to the panel and has the tables around it arranged again. Adding or removing rows
 * doesn't start a layout by itself.
 */
#include "Lib/Engine/Components/Table/ZelTableComponent.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(ZelTableComponent)

void ZelTableComponent::OnCreated() {
    // `Reposition` ends a line when its counter equals this number, so with 0 no line would ever
    // end.
    m_Columns = std::max(m_Columns, 1);
    InterfaceRoot::OnScreenResized.Add<&ZelTableComponent::OnScreenResized>(this);
    if (Panel* panel = GetPanel()) panel->OnChanged.Add<&ZelTableComponent::OnPanelChanged>(this);
}

void ZelTableComponent::OnEnabled() {
    // not at once, since the children are enabled after this component
    if (m_RepositionOnEnable) RepositionIn(0);
}

// Other areas, which take a few frames to change, may influence the size of `m_WidthRect`.
void ZelTableComponent::OnScreenResized() { RepositionIn(4); }

// At least 1, because 0 means that nothing is waiting. A new call replaces the countdown that is
// running, so several calls before it ends lead to one layout.
void ZelTableComponent::RepositionIn(int frames) { mFramesLeft = std::max(frames, 1); }

void ZelTableComponent::OnFrame() {
    if (mFramesLeft > 0 && --mFramesLeft == 0) Reposition();
}

Widget& ZelTableComponent::RootWidget() { return Object().GetOrAdd<Widget>(); }

Panel* ZelTableComponent::GetPanel() const { return m_Panel ? m_Panel.Get() : Object().GetInAncestors<Panel>(); }

ScrollView* ZelTableComponent::GetScrollView() const {
    const Panel* panel = GetPanel();
    // A scroll view on the panel's object takes precedence over a nearer one among the table's
    // ancestors.
    ScrollView* onPanel = panel ? panel->Object().Get<ScrollView>() : nullptr;
    return onPanel ? onPanel : Object().GetInAncestors<ScrollView>();
}

Vector2 ZelTableComponent::RectSize() const {
    if (!m_WidthRect) return Vector2(0);
    const auto* panel = dynamic_cast<const Panel*>(m_WidthRect.Get());
    const Rect rect = m_WidthRect->LocalRect();
    return panel ? panel->ViewSize() : Vector2(rect.width, rect.height);
}

// ---- Rows ----

SceneObject* ZelTableComponent::AddRow(const Template& row, std::string_view path) {
    SceneObject& object = AddChild(Object(), row);
    auto* widget = object.Get<Widget>();
    DebugUtils::Assert(widget, "The root of a table's row needs a widget: ", row.Root().Name());
    if (!widget) return object.Destroy(), nullptr;
    if (const auto* own = Object().Get<Widget>(); own && own->Depth()) AdjustDepth(object, own->Depth());
    if (!path.empty()) object.GetOrAdd<ContextPathComponent>().SetPath(path);
    // The row needs its own link if the nearest scroll view above it isn't the one that the table
    // uses.
    ScrollView* scrollView = GetScrollView();
    if (scrollView && object.GetInAncestors<ScrollView>() != scrollView)
        object.GetOrAdd<DragScroll>().SetScrollView(scrollView);
    return &object;
}

void ZelTableComponent::ClearAll() {
    // Loops over a copy, so that destroying a child can't disturb the loop. Children are made
    // inactive first, since `GetChildren` then leaves them out at once.
    for (const Ref<SceneObject>& child : std::vector(Object().Children())) {
        child->SetActive(false);
        child->Destroy();
    }
}

std::vector<Widget*> ZelTableComponent::GetChildren() const {
    std::vector<Widget*> children;
    for (const Ref<SceneObject>& child : Object().Children())
        if (auto* widget = child && child->IsActive() ? child->Get<Widget>() : nullptr) children.push_back(widget);
    const auto name = [](const Widget* widget) -> const std::string& { return widget->Object().Name(); };
    // Names are compared as text, so "10" comes before "2". Children with equal names keep their
    // order.
    if (m_Sorting == Sorting::NameAscending) std::ranges::stable_sort(children, std::less(), name);
    else if (m_Sorting == Sorting::NameDescending) std::ranges::stable_sort(children, std::greater(), name);
    return children;
}

// ---- Layout ----

void ZelTableComponent::Place(Widget& widget, const Vector2& leftTop, float scale) {
    // `rect` is relative to the pivot. A widget of 100 x 40 with a central pivot has x = -50 and y
    // = -20, so for `leftTop` (10, -10) its position becomes (60, -30).
    const Rect rect = widget.LocalRect();
    const float z = widget.Object().LocalPosition().z;
    widget.Object().SetLocalPosition({leftTop.x - rect.x * scale, leftTop.y - (rect.y + rect.height) * scale, z});
}

void ZelTableComponent::Reposition() {
    const bool isVertical = m_Direction == Direction::Vertical;
    const float width = RectSize().x;
    Vector2 next(m_Padding.x, -m_Padding.y), size(0);
    int inLine = 0;
    for (Widget* widget : GetChildren()) {
        // Set before the size is read, so that the layout uses the new width.
        if (width > 0) widget->SetWidth(ToInt(width));
        const Vector2 child(widget->Width(), widget->Height());
        Place(*widget, next);
        // `next.y` is negative, so subtracting it adds the distance from the top.
        size = glm::max(size, Vector2(next.x + child.x, child.y - next.y));
        const bool endsLine = ++inLine == m_Columns;
        if (endsLine) inLine = 0;
        // With 2 columns, padding 10 and children of 100 x 40, the places are (10, -10), (120,
        // -10) and (10, -60). The step to the next line uses the size of the line's last child, so
        // the children of a line should be equally high, or equally wide if the direction is
        // horizontal.
        if (isVertical)
            next = endsLine ? Vector2(m_Padding.x, next.y - child.y - m_Padding.y)
                            : Vector2(next.x + child.x + m_Padding.x, next.y);
        else
            next = endsLine ? Vector2(next.x + child.x + m_Padding.x, -m_Padding.y)
                            : Vector2(next.x, next.y - child.y - m_Padding.y);
    }
    Finish(size);
}

void ZelTableComponent::Finish(const Vector2& size) {
    Widget& root = RootWidget();
    root.SetPivot({0, 1});
    // Must be compared before `SetSize` overwrites the old size.
    const bool isOther = root.Width() != ToInt(size.x) || root.Height() != ToInt(size.y);
    root.SetSize(ToInt(size.x), ToInt(size.y));
    AlignToPanel();
    // The tables around this one don't notice that its size has changed.
    if (auto* around = isOther ? Object().GetInAncestors<LayoutTable>() : nullptr) around->RepositionLater();
    // The parent does the same with its own parent, so this chain must not lead back to this
    // table.
    if (m_ParentTable) m_ParentTable->Reposition();
}

void ZelTableComponent::AlignToPanel() {
    // Uses the field and not `GetPanel`, so a table whose panel is merely found among its
    // ancestors stays where it is.
    const Panel* panel = m_Panel.Get();
    if (!panel) return;
    const Vector2 view = panel->ViewSize();
    Object().SetLocalPosition(
        {panel->ClipCenter().x - view.x / 2, panel->ClipCenter().y + view.y / 2, Object().LocalPosition().z});
}

}  // namespace qd
