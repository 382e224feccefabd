#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

class ScrollView;
class Template;

// Arranges its children in lines of `m_Columns` each, beginning in the upper left corner. The table becomes as large as
// all children together.
class ZelTableComponent : public ZelBehaviour {
public:
    enum class Direction { Vertical, Horizontal };  // `Vertical`: lines are rows; `Horizontal`: lines are columns
    enum class Sorting { None, NameAscending, NameDescending };
    enum class ScaleMode { Stretch, AdjustColumns, StretchAndAdjust };  // only used by `DynamicZelTableComponent`
    DESCRIBED(ZelTableComponent, ZelBehaviour)
public:
    FIELD(Direction, m_Direction) = Direction::Vertical;
    FIELD(int, m_Columns) = 1;  // the number of children in a line
    FIELD(Vector2, m_Padding);  // the distance between two children
    // the panel that contains the table, or null for the nearest one among the ancestors
    FIELD(WeakRef<Panel>, m_Panel);
    FIELD(Sorting, m_Sorting) = Sorting::None;
    FIELD(WeakRef<InterfaceElement>, m_WidthRect);  // each child becomes as wide as this element
    FIELD(ScaleMode, m_ScaleMode) = ScaleMode::Stretch;
    FIELD(bool, m_DynamicPadding) = false;
    // a table that contains this one, and is arranged again after it
    FIELD(WeakRef<ZelTableComponent>, m_ParentTable);
    FIELD(bool, m_RepositionOnEnable) = true;
    DESCRIBED_END

    virtual void Reposition();
    void RepositionIn(int frames);
    // Adds a row at the end. `path` is the path of the row's data in the data tree. Call `Reposition` after the last
    // row. If the template has no widget, adds nothing and returns null.
    SceneObject* AddRow(const Template& row, std::string_view path = {});
    void ClearAll();
    std::vector<Widget*> GetChildren() const;  // only active children
    int ColumnCount() const { return m_Columns; }
    void SetColumnCount(int count) { m_Columns = std::max(count, 1); }
    Widget& RootWidget();
    ScrollView* GetScrollView() const;
    Panel* GetPanel() const;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    virtual void OnPanelChanged() { AlignToPanel(); }
    virtual void AlignToPanel();
    void Finish(const Vector2& size);  // call this after arranging the children, with the size of all together
    Vector2 RectSize() const;          // the size of `m_WidthRect`, or zero if there is none
    // Moves the upper left corner of the widget to `leftTop`, wherever its pivot is.
    static void Place(Widget& widget, const Vector2& leftTop, float scale = 1);
private:
    void OnScreenResized();
    int mFramesLeft = 0;
};

}  // namespace qd
