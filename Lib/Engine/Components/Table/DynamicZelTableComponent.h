#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Lib/Engine/Components/Table/IZelTableDataView.h"
#include "Lib/Engine/Components/Table/ZelTableComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

class ContextLabelComponent;

class DynamicZelTableComponent;

// Base class of components that do something when the player selects an item of a list, such as a panel with the item's
// details.
class DynamixZelTableSelectedItemAction : public ZelBehaviour {
    DESCRIBED(DynamixZelTableSelectedItemAction, ZelBehaviour)
    DESCRIBED_END
public:
    const Value& CurrentSelectedData() const { return mData; }
    void SetCurrentSelectedData(Value data) { mData = std::move(data); }
    virtual void OnItemSelected(const Value& /*item, or nothing*/, std::string_view /*path*/) {}
    virtual void OnItemDoublePress(const Value&, std::string_view /*path*/) {}
    virtual void OnListChanged(DynamicZelTableComponent&) {}  // called once the rows have been created
private:
    Value mData;
};

// A list or grid. Only visible items, and a few beyond the edges, have an object in the scene, which is called a row.
// While the player scrolls, rows are used again for other items. `OnDataUpdated` creates missing rows before it
// returns. The list keeps its scroll position unless code changes it.
class DynamicZelTableComponent : public ZelTableComponent {
    DESCRIBED(DynamicZelTableComponent, ZelTableComponent)
public:
    FIELD(TemplateRef, m_TableItemTemplate);
    // Templates for other types of items. In a list with a single column, each type can have its own height.
    FIELD(std::vector<TemplateRef>, m_TableItemTypeTemplates);
    // Rows are also created for this many lines before and after the visible ones.
    FIELD(int, m_RowOverflow) = 2;
    FIELD(WeakRef<DynamixZelTableSelectedItemAction>, m_ItemAction);
    FIELD(WeakRef<SceneObject>, m_NoItemAlert);
    FIELD(std::string, m_NoItemString);
    FIELD(std::string, m_NoItemFilterString) = "[/s.sort_all_items_filtered]";
    FIELD(Vector2, m_Margin);  // the space around all items, for parts that are drawn beyond a row's edges
    // If there is a lot of empty space, items are enlarged by up to this factor.
    FIELD(float, m_MostScale) = 1;
    // To fill a horizontal list, its items become wider by up to this factor.
    FIELD(float, m_MostWidth) = 1;
    FIELD(bool, m_CenterX) = false;
    FIELD(bool, m_CenterY) = false;
    DESCRIBED_END

    // ---- Data ----

    IZelTableDataView* Data() const { return mDataView.Get(); }
    void SetData(Ref<IZelTableDataView> view);  // disposes `view` when it is no longer needed
    void AddItem(Value item);                   // call `OnDataUpdated` afterwards
    void RemoveItem(const Value& item);
    void Clear();  // keeps the scroll position
    enum class Keep { POSITION, NOTHING };
    // Call this when the data has changed. All rows get their data again.
    void OnDataUpdated(Keep keep = Keep::POSITION);
    // Shows these items: paths in the data tree, or headings. Does nothing if they are the same as before.
    void ShowItems(const std::vector<std::string>& items, Keep keep = Keep::POSITION);
    int GetNumItems() const { return mDataView ? mDataView->Count() : 0; }
    // The number of items without the player's filter. If it isn't 0, an empty list says that the filter hides all
    // items.
    void SetTotalNonFilteredItems(int count);
    void SetNoItemString(std::string_view text);

    // ---- Scrolling and visible rows ----

    void Reposition() override;
    enum class Alignment { LEFT = 0, TOP = 0, CENTRE = 1, RIGHT = 2, BOTTOM = 2 };
    // the list scrolls as soon as there are rows
    void JumpToItem(int index, Alignment align = Alignment::CENTRE);
    float ScrollPosition() const;  // from 0 (the beginning) to 1 (the end)
    void SetScrollPosition(float position);
    const std::vector<Ref<DynamicZelTableItem>>& GetAllVisualItems() const { return mVisualItems; }  // sorted by index
    DynamicZelTableItem* GetVisualWithId(int index) const;  // null if the item has no row at the moment
    DynamicZelTableItem* GetVisualWithData(const Value& data) const;
    // Calls `FlagItem` of the row that shows this item, as soon as there is one.
    void FlagObjectWithData(const Value& data);
    Vector2 ItemSize() const { return mItemDimensions; }
    // Makes one item longer than the others, by `more` units in the direction of the list; -1 for no item.
    void SetLongItem(int index, float more) { mLongItem = index, mMore = more; }
    // In a vertical grid, the first item can take two columns.
    void SetFirstIsWide(bool isWide) { mFirstIsWide = isWide; }
    // Makes another item longer, and moves it to the middle.
    void SlideToLongItem(int index, float more);

    Event<const Value&, std::string_view> OnItemSelected;  // the item's data and its path in the data tree
    Event<const Value&, std::string_view> OnItemDoublePress;
    // the event's name, the item's data and its path
    Event<std::string_view, const Value&, std::string_view> OnItemCustomEvent;
    Event<const Value&> OnItemRemoved;
    Event<SceneObject&> OnSceneObjectCreated;  // the new row

    // Selects an item as if the player had clicked it, and scrolls to its row. Returns false if the list doesn't
    // contain the item.
    bool Choose(const Value& data);

    // ---- Called by rows ----

    void OnItemClicked(const Value& data, std::string_view path);
    void OnItemDoubleClicked(const Value& data, std::string_view path);

protected:
    void OnCreated() override;
    void OnLateFrame() override { DisplayItems(); }
    void OnZelDestroy() override;
    void OnPanelChanged() override {}  // `DisplayItems` checks the panel in each frame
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
    float PlaceOf(int index, Alignment align) const;  // the scroll position at which the item is visible
    float Scrolled() const;                           // the current scroll position, in units of the interface
    // How far this line is moved because lines before it are longer than the others.
    float Before(int line) const {
        return (mLongItem >= 0 && line > LineOf(mLongItem) ? mMore : 0)
            + (mOtherHeights.empty() ? 0 : mOtherHeights[static_cast<size_t>(line)]);
    }
    float Begin(int line) const { return static_cast<float>(line) * Step()[AxisOf()] + Before(line); }
    // If the first item takes two columns, all other items move on by one cell.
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
    // how far each line is moved because lines before it have other heights
    std::vector<float> mOtherHeights;
    int mStart = 0, mEnd = -1;  // the first and the last item that have a row
    bool mIsStale = false;      // whether the data has changed, so that all rows must be updated
    std::optional<std::pair<int, Alignment>> mPendingJump;  // set if `JumpToItem` was called before there were rows
    std::optional<float> mPendingPlace;
};
using DynamicMultiZelTableComponent = DynamicZelTableComponent;

}  // namespace qd
