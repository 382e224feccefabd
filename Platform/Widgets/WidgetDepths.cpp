/*
 * Works out and rewrites the depths of the widgets and panels below an object, and checks content
 * for widgets that end up behind an inner panel. The order of drawing follows from three things in
 * turn: the panel's depth, the widget's own depth and the place in the object tree. The functions
 * keep no state; they walk the tree anew on each call.
 */
#include "Platform/Widgets/WidgetDepths.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Anchor.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

int NextDepth(const SceneObject& object, Inactive inactive) {
    // Starting from 0 means that an empty subtree gives 0, and so do widgets with negative depths
    // only. Depths 0, 3 and 3 give 4.
    int next = 0;
    for (const Widget* widget : object.GetAllInSubtree<Widget>(inactive)) next = std::max(next, widget->Depth() + 1);
    return next;
}

void AdjustDepth(SceneObject& object, int offset) {
    // Inactive objects are shifted too, so that they still fit in with the others when they are
    // activated later.
    const auto panels = object.GetAllInSubtree<Panel>(Inactive::INCLUDE);
    for (Panel* panel : panels) panel->SetDepth(panel->Depth() + offset);
    if (panels.empty())
        for (Widget* widget : object.GetAllInSubtree<Widget>(Inactive::INCLUDE))
            widget->SetDepth(widget->Depth() + offset);
}

struct PlacedWidget {
    Widget* Shown;
    // The depth of its panel, then its own. An inactive widget doesn't have a panel yet.
    std::pair<int, int> Depth;
};

static void ListWidgetsWithDepth(const SceneObject& object, int panelDepth, std::vector<PlacedWidget>& placed) {
    // The parameter is a copy, so the new depth holds for this object and its children but not for
    // its siblings.
    if (const Panel* panel = object.Get<Panel>()) panelDepth = panel->Depth();
    for (Widget* widget : object.GetAll<Widget>()) placed.push_back({widget, {panelDepth, widget->Depth()}});
    for (const Ref<SceneObject>& child : object.Children()) ListWidgetsWithDepth(*child, panelDepth, placed);
}

void NormalizeDepths(SceneObject& object) {
    const Panel* panel = object.GetInAncestors<Panel>();
    std::vector<PlacedWidget> widgets;
    ListWidgetsWithDepth(object, panel ? panel->Depth() : 0, widgets);
    // Pairs compare the panel's depth first. The sort must be stable, because widgets with equal
    // pairs have to stay in tree order.
    std::ranges::stable_sort(widgets, {}, &PlacedWidget::Depth);
    int depth = -1, last = 0;
    for (const PlacedWidget& placed : widgets) {
        // The depth rises when the old one differs from that of the widget before: (0, 5), (0, 5),
        // (0, 9), (1, 2) become 0, 0, 1, 2. The start at -1 makes the first widget 0 whatever its
        // old depth was.
        if (depth < 0 || placed.Depth.second != last) ++depth;
        last = placed.Depth.second;
        placed.Shown->SetDepth(depth);
    }
}

std::vector<std::string> FindHiddenWidgets(const SceneObject& object) {
    std::vector<std::string> found;
    const auto widgets = object.GetAllInSubtree<Widget>();
    for (const Panel* panel : object.GetAllInSubtree<Panel>())
        for (const Widget* widget : widgets) {
            const Panel* own = widget->GetPanel();
            const SceneObject &place = widget->Object(), &other = panel->Object();
            // Skips widgets that can't be covered by this panel or have nothing to show: those
            // without a panel, those that this panel draws itself, plain `Widget`s and fully
            // transparent ones.
            if (!own || own == panel || typeid(*widget) == typeid(Widget) || widget->FinalAlpha() <= 0) continue;
            // Only a panel nested in the widget's own panel counts, and neither of the two objects
            // may contain the other.
            if (!other.IsInSubtreeOf(own->Object()) || place.IsInSubtreeOf(other) || other.IsInSubtreeOf(place))
                continue;
            // With equal depths the object that comes later in the tree is meant to be in front.
            const bool isMeantInFront = widget->Depth() != panel->Depth() ? widget->Depth() > panel->Depth()
                                                                          : other.IsBefore(place);
            if (isMeantInFront && panel->IsInFrontOf(*own) && panel->WorldRect().Overlaps(widget->WorldRect()))
                found.push_back(place.Path() + " lies behind " + other.Path());
        }
    return found;
}

SceneObject& AddChild(SceneObject& parent, const Template& content) {
    SceneObject& child = content.Instantiate(&parent);
    child.SetLocalPosition(Vector3(0));
    child.SetLocalRotation(Quaternion(1, 0, 0, 0));
    child.SetLocalScale(Vector3(1));
    child.SetLayer(parent.Layer());
    // Comes after the resets above, which would otherwise overwrite a position set by the anchor.
    if (auto* anchor = child.Get<Anchor>()) anchor->UpdateNow();
    return child;
}

}  // namespace qd
