#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

class ScrollView;
class Template;

// Places its children from the left top of its panel, `m_Columns` in each line, and is as large as all of them
// together. It does this by itself when it is shown and when the size of the screen changes.
class ZelTableComponent : public ZelBehaviour {
public:
    enum class Direction { Vertical, Horizontal };  // lines are rows, or columns
    enum class Sorting { None, NameAscending, NameDescending };
    enum class ScaleMode { Stretch, AdjustColumns, StretchAndAdjust };  // only used by lists
    DESCRIBED(ZelTableComponent, ZelBehaviour)
public:
    FIELD(Direction, m_Direction) = Direction::Vertical;
    FIELD(int, m_Columns) = 1;       // children in a line
    FIELD(Vector2, m_Padding);       // the distance between children
    FIELD(WeakRef<Panel>, m_Panel);  // the panel that contains the table; null: the nearest one above
    FIELD(Sorting, m_Sorting) = Sorting::None;
    FIELD(WeakRef<InterfaceArea>, m_WidthRect);  // each child gets the width of this area
    FIELD(ScaleMode, m_ScaleMode) = ScaleMode::Stretch;
    FIELD(bool, m_DynamicPadding) = false;
    FIELD(WeakRef<ZelTableComponent>, m_ParentTable);  // a table around this one, which is laid out after it
    FIELD(bool, m_RepositionOnEnable) = true;
    DESCRIBED_END

    virtual void Reposition();  // lays out at once
    void RepositionIn(int frames);
    // Adds a row at the end, with the path of its data. Null when the template has no widget. Lay out the table once
    // all rows are there.
    SceneObject* AddRow(const Template& row, std::string_view path = {});
    void ClearAll();                           // removes all children; `GetChildren` no longer returns them
    std::vector<Widget*> GetChildren() const;  // the active children in their order
    int ColumnCount() const { return m_Columns; }
    void SetColumnCount(int count) { m_Columns = std::max(count, 1); }
    Widget& RootWidget();
    ScrollView* GetScrollView() const;  // the scroll view that moves the table
    Panel* GetPanel() const;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    virtual void OnPanelChanged() { AlignToPanel(); }
    virtual void AlignToPanel();
    void Finish(const Vector2& size);  // call it at the end of a layout, with the size of all children together
    Vector2 RectSize() const;          // the size of `m_WidthRect`, or 0 without one
    // Moves the left top corner of the widget to `leftTop`, whatever its pivot is.
    static void Place(Widget& widget, const Vector2& leftTop, float scale = 1);
private:
    void OnScreenResized();
    int mFramesLeft = 0;
};

}  // namespace qd
