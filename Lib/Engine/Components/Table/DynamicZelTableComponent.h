#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Lib/Engine/Components/Table/IZelTableDataView.h"
#include "Lib/Engine/Components/Table/ZelTableComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

class ContextLabelComponent;

class DynamicZelTableComponent;

// Base of components that follow the selection of a list, such as a panel that shows the selected item.
class DynamixZelTableSelectedItemAction : public ZelBehaviour {
    DESCRIBED(DynamixZelTableSelectedItemAction, ZelBehaviour)
    DESCRIBED_END
public:
    const Value& CurrentSelectedData() const { return mData; }
    void SetCurrentSelectedData(Value data) { mData = std::move(data); }
    virtual void OnItemSelected(const Value& /*item, or nothing*/, std::string_view /*path*/) {}
    virtual void OnItemDoublePress(const Value&, std::string_view /*path*/) {}
    virtual void OnListChanged(DynamicZelTableComponent&) {}  // called when the rows of the list exist
private:
    Value mData;
};

// A list or grid of any length. Only items on the screen, and a few beyond its edges, have rows, which are reused while
// the list scrolls. All rows are there when `OnDataUpdated` returns. The list keeps its scroll position unless code
// changes it.
class DynamicZelTableComponent : public ZelTableComponent {
    DESCRIBED(DynamicZelTableComponent, ZelTableComponent)
public:
    FIELD(TemplateRef, m_TableItemTemplate);
    // Rows for other kinds of items. In a list with a single column, each kind has its own height.
    FIELD(std::vector<TemplateRef>, m_TableItemTypeTemplates);
    FIELD(int, m_RowOverflow) = 2;  // how many lines beyond each edge of the visible part have rows
    FIELD(WeakRef<DynamixZelTableSelectedItemAction>, m_ItemAction);
    FIELD(WeakRef<SceneObject>, m_NoItemAlert);  // seen while the list is empty
    FIELD(std::string, m_NoItemString);
    FIELD(std::string, m_NoItemFilterString) = "[/s.sort_all_items_filtered]";
    FIELD(Vector2, m_Margin);  // room around all items, for what sticks out of a row or glows
    // If there are so few items that much of the list would be empty, they are enlarged, by this factor at most.
    FIELD(float, m_MostScale) = 1;
    // If the items of a horizontal list don't reach its end, they are made wider, by this factor at most.
    FIELD(float, m_MostWidth) = 1;
    FIELD(bool, m_CenterX) = false;
    FIELD(bool, m_CenterY) = false;
    DESCRIBED_END

    // ---- Data ----

    IZelTableDataView* Data() const { return mDataView.Get(); }
    void SetData(Ref<IZelTableDataView> view);  // the table takes over `view`, and disposes it
    void AddItem(Value item);                   // the item isn't seen before `OnDataUpdated`
    void RemoveItem(const Value& item);
    void Clear();  // removes all items, but keeps the scroll position for what comes next
    enum class Keep { POSITION, NOTHING };
    // call this when the data has changed: all visible rows get their data again
    void OnDataUpdated(Keep keep = Keep::POSITION);
    // Shows only these items, which are paths or headings. Nothing happens if the list is the same as before.
    void ShowItems(const std::vector<std::string>& items, Keep keep = Keep::POSITION);
    int GetNumItems() const { return mDataView ? mDataView->Count() : 0; }
    void SetTotalNonFilteredItems(int count);  // the number before filtering, which tells why the list is empty
    void SetNoItemString(std::string_view text);

    // ---- Scrolling and visible rows ----

    void Reposition() override;
    enum class Alignment { LEFT = 0, TOP = 0, CENTRE = 1, RIGHT = 2, BOTTOM = 2 };
    void JumpToItem(int index, Alignment align = Alignment::CENTRE);  // if there are no rows yet, this happens later
    float ScrollPosition() const;                                     // from 0 to 1
    void SetScrollPosition(float position);
    const std::vector<Ref<DynamicZelTableItem>>& GetAllVisualItems() const { return mVisualItems; }  // sorted by index
    DynamicZelTableItem* GetVisualWithId(int index) const;  // null while it isn't on screen
    DynamicZelTableItem* GetVisualWithData(const Value& data) const;
    void FlagObjectWithData(const Value& data);  // calls `FlagItem` of its row, now or when the row appears
    Vector2 ItemSize() const { return mItemDimensions; }
    // Makes one item longer than the others by `more` units, in the direction of the list; -1: none.
    void SetLongItem(int index, float more) { mLongItem = index, mMore = more; }
    // The first item of a vertical grid takes two columns.
    void SetFirstIsWide(bool isWide) { mFirstIsWide = isWide; }
    // Makes another item the long one, and moves it from its present place to the middle.
    void SlideToLongItem(int index, float more);

    Event<const Value&, std::string_view> OnItemSelected;  // the item's data and path
    Event<const Value&, std::string_view> OnItemDoublePress;
    // the event's name, then the item's data and path
    Event<std::string_view, const Value&, std::string_view> OnItemCustomEvent;
    Event<const Value&> OnItemRemoved;
    Event<SceneObject&> OnSceneObjectCreated;  // a new row

    // Selects an item as if the player had pressed it: the list scrolls to its row, and listeners are told. False when
    // the list doesn't have the item.
    bool Choose(const Value& data);

    // ---- Called by rows ----

    void OnItemClicked(const Value& data, std::string_view path);
    void OnItemDoubleClicked(const Value& data, std::string_view path);

protected:
    void OnCreated() override;
    void OnLateFrame() override { DisplayItems(); }
    void OnZelDestroy() override;
    void OnPanelChanged() override {}  // `DisplayItems` looks at the panel each frame
    void AlignToPanel() override;
private:
    void Measure();
    float FittingScale(const Vector2& item) const;
    float FillingWidth(float width) const;
    Vector2 Step() const { return mItemDimensions + m_Padding; }
    void DisplayItems();
    void ShowItem(int index, size_t place);
    const Template* RowFor(int index) const;
    Ref<DynamicZelTableItem> TakeRow(int index);
    void ReturnRow(const Ref<DynamicZelTableItem>& row);
    void UpdateNoItemAlert();
    void CheckSelection();
    void ScrollTo(float units);
    float PlaceOf(int index, Alignment align) const;  // how far the list has to be scrolled to show the item
    float Scrolled() const;                           // how far the list is scrolled, in units
    // How much more space than usual the lines before this one need.
    float Before(int line) const {
        return (mLongItem >= 0 && line > LineOf(mLongItem) ? mMore : 0)
            + (mOtherHeights.empty() ? 0 : mOtherHeights[static_cast<size_t>(line)]);
    }
    float Begin(int line) const { return static_cast<float>(line) * Step()[AxisOf()] + Before(line); }
    // If the first item is wide, it takes two cells, so the following items are one cell further.
    int Extra() const { return mFirstIsWide && m_Columns > 1 && AxisOf() == 1 && GetNumItems() > 0 ? 1 : 0; }
    int CellOf(int index) const { return index > 0 ? index + Extra() : 0; }
    int LineOf(int index) const { return CellOf(index) / m_Columns; }
    int Lines() const { return (GetNumItems() + Extra() + m_Columns - 1) / m_Columns; }
    int AxisOf() const { return m_Direction == Direction::Vertical ? 1 : 0; }

    Ref<IZelTableDataView> mDataView;
    std::vector<Ref<DynamicZelTableItem>> mVisualItems, mPool;
    std::vector<Value> mFlaggedItems;
    Vector2 mItemDimensions{0}, mContentSize{0}, mPanelDimensions{0};
    int mTotalNonFilteredItems = 0, mLongItem = -1;
    float mMore = 0, mScale = 1;
    bool mFirstIsWide = false;
    // if lines have different heights: the additional space that all lines before a line need
    std::vector<float> mOtherHeights;
    int mStart = 0, mEnd = -1;                              // the items that have rows
    bool mIsStale = false;                                  // the rows' data changed
    std::optional<std::pair<int, Alignment>> mPendingJump;  // a jump that is done when there are rows
    std::optional<float> mPendingPlace;
};
using DynamicMultiZelTableComponent = DynamicZelTableComponent;

}  // namespace qd
