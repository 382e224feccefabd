#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/WidgetDepths.h"
#include <numeric>

namespace qd {

DESCRIBE(DynamicZelTableItem)
DESCRIBE(DynamicZelTableClickableItem)
DESCRIBE(DynamicZelTableToggleItem)
DESCRIBE(DynamicZelTableHeading)
DESCRIBE(DynamicZelTableContextOnlyItem)
DESCRIBE(DynamicZelTableContextButton)
DESCRIBE(DynamixZelTableSelectedItemAction)
DESCRIBE(DynamicZelTableComponent)

// ---- Rows ----

std::string DynamicZelTableItem::Path() const {
    ContextPathComponent* path = PathComponent();
    return path ? path->FullContextPath() : std::string();
}

std::string DynamicZelTableItem::ItemAt(const SceneObject& part) {
    const auto* row = part.GetInAncestors<DynamicZelTableItem>();
    if (row && !row->Data().Text().empty()) return std::string(row->Data().Text());
    if (const auto* record = row ? row->Data().Object<ZelObject>() : nullptr)
        return fmt::format("{}", static_cast<const void*>(record));
    auto* path = part.GetInAncestors<ContextPathComponent>();
    return path ? path->FullContextPath() : "";
}

void DynamicZelTableItem::SetData(int id, const Value& data) {
    mId = id;
    mData = data;
    OnCreate();
}

void DynamicZelTableItem::ReturnToPool() {
    OnReturn();
    mId = -1;  // the row keeps its data, so `TakeRow` can use it again for the same item
}

void DynamicZelTableClickableItem::OnPressed() {
    // a copy, since the row may get another item during the call
    if (Table()) Table()->OnItemClicked(Value(Data()), Path());
}

void DynamicZelTableHeading::OnCreate() { m_Text->SetText(Data().Text()); }

void DynamicZelTableContextOnlyItem::OnCreate() { Object().GetOrAdd<ContextPathComponent>().SetPath(Data().Text()); }

void DynamicZelTableContextButton::OnCreate() {
    Object().GetOrAdd<ContextPathComponent>().SetPath(Data().Text());
    if (Table()) Table()->OnItemSelected.Add<&DynamicZelTableContextButton::OnItemSelected>(this);
}

void DynamicZelTableContextButton::OnDoubleClick() {
    if (Table()) Table()->OnItemDoubleClicked(Value(Data()), Path());
}

void DynamicZelTableContextButton::OnItemSelected(const Value&, std::string_view path) {
    if (!m_VisiblySelectButtonOnPress || Id() < 0) return;
    if (path == Path()) Select();
    else Deselect();
}

// ---- Data ----

void DynamicZelTableComponent::OnCreated() {
    ZelTableComponent::OnCreated();
    UpdateNoItemAlert();
}

void DynamicZelTableComponent::OnZelDestroy() {
    ZelTableComponent::OnZelDestroy();
    SafeDispose(mDataView);
}

void DynamicZelTableComponent::SetData(Ref<IZelTableDataView> view) {
    if (mDataView && mDataView != view) mDataView->Dispose();
    mDataView = std::move(view);
    if (mDataView) mDataView->Table = this;
    UpdateNoItemAlert();
}

void DynamicZelTableComponent::AddItem(Value item) {
    if (!mDataView) SetData(New<ArrayZelTableDataView>());
    mDataView->AddItem(std::move(item));
    UpdateNoItemAlert();
}

void DynamicZelTableComponent::RemoveItem(const Value& removed) {
    if (!mDataView || !mDataView->Contains(removed)) return;
    const Value item = removed;  // a copy, since `removed` may refer to data of the row that is removed
    mDataView->RemoveItem(item);
    OnDataUpdated();
    OnItemRemoved.Raise(item);
}

void DynamicZelTableComponent::Clear() {
    mFlaggedItems.clear();
    if (mDataView) mDataView->Clear();
    while (!mVisualItems.empty()) ReturnRow(Ref(mVisualItems.back()));
    mIsStale = true;
    UpdateNoItemAlert();
}

void DynamicZelTableComponent::OnDataUpdated(Keep keep) {
    mIsStale = true;
    if (keep == Keep::NOTHING) ScrollTo(0);
    Reposition();
    UpdateNoItemAlert();
    CheckSelection();
}

void DynamicZelTableComponent::ShowItems(const std::vector<std::string>& items, Keep keep) {
    bool isSame = mDataView && keep == Keep::POSITION && std::ssize(items) == GetNumItems();
    for (int i = 0; isSame && i < GetNumItems(); ++i)
        isSame = mDataView->GetItem(i).Text() == items[static_cast<size_t>(i)];
    if (isSame) return;
    Clear();
    for (const std::string& item : items) AddItem(item);
    OnDataUpdated(keep);
}

void DynamicZelTableComponent::SetTotalNonFilteredItems(int count) {
    mTotalNonFilteredItems = count;
    UpdateNoItemAlert();
}

void DynamicZelTableComponent::SetNoItemString(std::string_view text) {
    m_NoItemString = text;
    UpdateNoItemAlert();
}

void DynamicZelTableComponent::UpdateNoItemAlert() {
    if (!m_NoItemAlert) return;
    const bool isEmpty = GetNumItems() == 0;
    m_NoItemAlert->SetActive(isEmpty);
    // The empty list would cover a button in `m_NoItemAlert`.
    const ScrollView* view = GetScrollView();
    if (auto* area = view ? view->Object().Get<HitArea>() : nullptr) area->SetEnabled(!isEmpty);
    auto* label = m_NoItemAlert->GetInSubtree<ContextLabelComponent>(Inactive::INCLUDE);
    const std::string& text = mTotalNonFilteredItems < 1 ? m_NoItemString : m_NoItemFilterString;
    if (label && label->GetText() != text) label->SetText(text);
}

// ---- Sizes ----

// The largest scale at which all items are visible without scrolling.
float DynamicZelTableComponent::FittingScale(const Vector2& item) const {
    constexpr float STEP = 0.05f;
    const Panel* panel = GetPanel();
    const bool isGrid = AxisOf() == 1;
    if (m_MostScale <= 1 || !panel || (isGrid && m_ScaleMode == ScaleMode::Stretch) || GetNumItems() == 0) return 1;
    const Vector2 room = Vector2(RectSize().x, panel->ViewSize().y) - 2.0f * m_Margin + m_Padding;
    for (float scale = m_MostScale; scale > 1; scale -= STEP) {
        const Vector2 cells = glm::max(glm::floor(room / (item * scale + m_Padding)), Vector2(1, 0));
        if (cells.x * cells.y >= static_cast<float>(GetNumItems())) return scale;
    }
    return 1;
}

// The width of the items at which they fill a horizontal list.
float DynamicZelTableComponent::FillingWidth(float width) const {
    const Panel* panel = GetPanel();
    if (m_MostWidth <= 1 || !panel || AxisOf() == 1 || GetNumItems() == 0) return width;
    const float room = panel->ViewSize().x - 2 * m_Margin.x + m_Padding.x;
    const float even = std::floor(room / static_cast<float>(GetNumItems()) - m_Padding.x);
    return std::clamp(even, width, std::floor(width * m_MostWidth));
}

// Computes the size of an item and how many items fit into a line.
void DynamicZelTableComponent::Measure() {
    const Template* row = m_TableItemTemplate.Get();
    if (!row && !m_TableItemTypeTemplates.empty()) row = m_TableItemTypeTemplates[0].Get();
    const auto* widget = row ? row->Root().Get<Widget>() : nullptr;
    const int across = 1 - AxisOf();
    Vector2 item = widget ? Vector2(widget->Width(), widget->Height()) : Vector2(0);
    const float scale = FittingScale(item);
    item *= scale;
    if (const float room = RectSize()[across] - 2 * m_Margin[across]; room > 0) {
        const int fitting = std::max(
            static_cast<int>((m_Padding[across] + room) / std::max(m_Padding[across] + item[across], 1.0f)), 1);
        if (m_ScaleMode != ScaleMode::Stretch) m_Columns = fitting;
        const float count = static_cast<float>(m_Columns);
        if (m_ScaleMode != ScaleMode::AdjustColumns || m_Columns == 1)
            item[across] = std::floor((room - m_Padding[across] * (count - 1)) / count);
        else if (m_DynamicPadding) m_Padding[across] = std::floor((room - count * item[across]) / (count - 1));
    }
    item.x = FillingWidth(item.x);
    if (mItemDimensions != item || mScale != scale) mIsStale = true;
    mScale = scale;
    mItemDimensions = item;
    const int count = GetNumItems(), lines = Lines();
    Vector2 items;
    items[across] = static_cast<float>(std::min(m_Columns, std::max(count + Extra(), 1)));
    items[AxisOf()] = static_cast<float>(lines);
    mContentSize = count == 0 ? Vector2(0) : items * Step() - m_Padding + m_Margin * 2.0f;
    mOtherHeights.clear();
    if (m_TableItemTypeTemplates.empty() || m_Columns > 1 || AxisOf() == 0)
        return void(mContentSize[AxisOf()] += Before(lines));
    mOtherHeights.push_back(0);
    for (int index = 0; index < count; ++index) {
        const Template* other = RowFor(index);
        const auto* shown = other ? other->Root().Get<Widget>() : nullptr;
        mOtherHeights.push_back(mOtherHeights.back() + (shown ? static_cast<float>(shown->Height()) - item.y : 0));
    }
    mContentSize[AxisOf()] += Before(lines);
}

void DynamicZelTableComponent::Reposition() {
    Measure();
    Finish(mContentSize);
    if (ScrollView* view = GetScrollView()) view->KeepPlace();
    DisplayItems();
}

void DynamicZelTableComponent::AlignToPanel() {
    const Panel* panel = GetPanel();
    if (!panel) return;
    const Vector2 view = panel->ViewSize();
    mPanelDimensions = view;
    const float x = m_CenterX ? -mContentSize.x / 2 : -view.x / 2, y = m_CenterY ? mContentSize.y / 2 : view.y / 2;
    if (m_Panel || panel->IsClipping())
        Object().SetLocalPosition({panel->ClipCenter().x + x, panel->ClipCenter().y + y, Object().LocalPosition().z});
}

// ---- Scrolling and visible rows ----

float DynamicZelTableComponent::Scrolled() const {
    const Panel* panel = GetPanel();
    if (!panel) return 0;
    return AxisOf() == 1 ? -panel->ClipOffset().y : panel->ClipOffset().x;
}

void DynamicZelTableComponent::DisplayItems() {
    const Panel* panel = GetPanel();
    if (!panel || !mDataView || mItemDimensions[AxisOf()] <= 0) return;
    // `Reposition` calls this function again, with the new size
    if (panel->ViewSize() != mPanelDimensions) return Reposition();
    const int count = GetNumItems();
    const float from = Scrolled() - m_Margin[AxisOf()], to = from + mPanelDimensions[AxisOf()];
    const auto firstLine = [&](auto isBefore) {
        int low = 0, high = Lines();
        while (low < high) {
            const int middle = std::midpoint(low, high);
            isBefore(middle) ? low = middle + 1 : high = middle;
        }
        return low;
    };
    const int first = firstLine([&](int line) { return Begin(line + 1) <= from; }),
              last = firstLine([&](int line) { return Begin(line) < to; });
    const int start = std::clamp((first - m_RowOverflow) * m_Columns - Extra(), 0, count),
              end = std::clamp((last + m_RowOverflow) * m_Columns - Extra(), start, count) - 1;
    const bool isStale = std::exchange(mIsStale, false);
    if (start == mStart && end == mEnd && !isStale) return;
    mStart = start;
    mEnd = end;

    for (size_t i = mVisualItems.size(); i-- > 0;) {
        const Ref<DynamicZelTableItem> row = mVisualItems[i];
        const bool isOut = !row || row->Id() < start || row->Id() > end;
        if (isOut || (isStale && (!m_TableItemTypeTemplates.empty() || row->Data() != mDataView->GetItem(row->Id()))))
            ReturnRow(row);
    }
    // a row may change `mEnd` when it gets its data
    for (int index = start; index <= end && index <= mEnd; ++index) {
        const size_t place = static_cast<size_t>(index - start);
        if (place < mVisualItems.size() && mVisualItems[place]->Id() == index) {
            if (isStale) ShowItem(index, place);
        } else {
            const Ref<DynamicZelTableItem> row = TakeRow(index);
            if (!row) return;
            mVisualItems.insert(
                mVisualItems.begin() + static_cast<ptrdiff_t>(std::min(place, mVisualItems.size())), row);
            ShowItem(index, place);
        }
    }
    if (mDataView) mDataView->OnVisualsChanged();
    if (const auto place = std::exchange(mPendingPlace, std::nullopt)) SetScrollPosition(*place);
    if (const auto jump = std::exchange(mPendingJump, std::nullopt)) JumpToItem(jump->first, jump->second);
}

void DynamicZelTableComponent::ShowItem(int index, size_t place) {
    if (place >= mVisualItems.size()) return;
    const Ref<DynamicZelTableItem> row = mVisualItems[place];
    SceneObject& object = row->Object();
    const Value data = mDataView->GetItem(index);
    if (auto* widget = object.Get<Widget>()) {
        const int line = LineOf(index), inLine = CellOf(index) % m_Columns;
        const Vector2 cell = m_Direction == Direction::Vertical ? Vector2(inLine, line) : Vector2(line, inLine);
        const float more = index == 0 && Extra() ? Step().x : 0;
        if (AxisOf() == 1) widget->SetWidth(ToInt((mItemDimensions.x + more) / mScale));
        else widget->SetHeight(ToInt(mItemDimensions.y / mScale));
        if (m_MostWidth > 1) widget->SetWidth(ToInt(mItemDimensions.x / mScale));
        Vector2 corner = cell * Step() + m_Margin;
        corner[AxisOf()] += Before(line);
        if (m_MostScale > 1) object.SetLocalScale(Vector3(mScale, mScale, 1));
        Place(*widget, corner * Vector2(1, -1), mScale);
    }
    object.SetActive(true);
    if (row->Data() != data) HitArea::NoteItemChange(object);
    row->SetData(index, data);
    if (m_ItemAction && !m_ItemAction->CurrentSelectedData().IsNone() && m_ItemAction->CurrentSelectedData() == data)
        row->Select();
    else row->Deselect();
    if (const auto flagged = std::ranges::find(mFlaggedItems, data); flagged != mFlaggedItems.end()) {
        mFlaggedItems.erase(flagged);
        row->FlagItem();
    }
}

static std::string_view TypeOf(const Template* row) {
    const auto* item = row ? row->Root().Get<DynamicZelTableItem>() : nullptr;
    return item ? item->GetDataType() : std::string_view();
}

const Template* DynamicZelTableComponent::RowFor(int index) const {
    if (m_TableItemTypeTemplates.empty()) return m_TableItemTemplate.Get();
    const std::string type = mDataView->GetType(index);
    const auto other = std::ranges::find(
        m_TableItemTypeTemplates, type, [](const TemplateRef& row) { return TypeOf(row.Get()); });
    return (other == m_TableItemTypeTemplates.end() ? m_TableItemTemplate : *other).Get();
}

Ref<DynamicZelTableItem> DynamicZelTableComponent::TakeRow(int index) {
    const Template* found = RowFor(index);
    const std::string_view type = TypeOf(found);
    // If the list changes, each item keeps its row, so the player can finish a press on it.
    const Value item = mDataView->GetItem(index);
    const auto isSeen = [&](const Value& other) {
        for (int i = mStart; i <= mEnd && i < GetNumItems(); ++i)
            if (mDataView->GetItem(i) == other) return true;
        return false;
    };
    auto best = mPool.end();
    for (auto parked = mPool.begin(); parked != mPool.end(); ++parked) {
        if (!*parked || (*parked)->GetDataType() != type) continue;
        const bool isItsOwn = (*parked)->Data() == item;
        if (isItsOwn || (best == mPool.end() && !isSeen((*parked)->Data()))) best = parked;
        if (isItsOwn) break;
    }
    if (best != mPool.end()) {
        Ref<DynamicZelTableItem> row = *best;
        mPool.erase(best);
        return row;
    }
    SceneObject* object = found ? &AddChild(Object(), *found) : nullptr;
    auto* row = object ? object->Get<DynamicZelTableItem>() : nullptr;
    DebugUtils::Assert(row, "DynamicZelTables must be populated by DynamicZelTableItems. ", Object().Path());
    if (!row) return object ? object->Destroy() : void(), nullptr;
    row->mTable = this;
    AdjustDepth(*object, RootWidget().Depth() + 1);
    OnSceneObjectCreated.Raise(*object);
    return row;
}

void DynamicZelTableComponent::ReturnRow(const Ref<DynamicZelTableItem>& returned) {
    // a copy, since `returned` may be an element of the list that changes here
    const Ref<DynamicZelTableItem> row = returned;
    std::erase(mVisualItems, row);
    if (!row) return;
    row->Object().SetActive(false);
    row->ReturnToPool();
    mPool.push_back(row);
}

DynamicZelTableItem* DynamicZelTableComponent::GetVisualWithId(int index) const {
    const auto found = std::ranges::find(
        mVisualItems, index, [](const Ref<DynamicZelTableItem>& row) { return row->Id(); });
    return found == mVisualItems.end() ? nullptr : found->Get();
}

DynamicZelTableItem* DynamicZelTableComponent::GetVisualWithData(const Value& data) const {
    for (const Ref<DynamicZelTableItem>& row : mVisualItems)
        if (row->Data() == data) return row.Get();
    return nullptr;
}

void DynamicZelTableComponent::FlagObjectWithData(const Value& data) {
    if (DynamicZelTableItem* row = GetVisualWithData(data)) row->FlagItem();
    else mFlaggedItems.push_back(data);
}

// ---- Scrolling

static constexpr float SLIDE_STRENGTH = 10;

void DynamicZelTableComponent::ScrollTo(float units) {
    ScrollView* view = GetScrollView();
    if (!view) return;
    view->Stop();
    const float way = units - Scrolled();
    view->MoveRelative(AxisOf() == 1 ? Vector2(0, way) : Vector2(-way, 0));
}

float DynamicZelTableComponent::ScrollPosition() const {
    const ScrollView* view = GetScrollView();
    return view ? view->Position()[AxisOf()] : 0;
}

void DynamicZelTableComponent::SetScrollPosition(float position) {
    if (mVisualItems.empty()) {
        mPendingPlace = position;
        return;
    }
    ScrollTo(position * std::max(mContentSize[AxisOf()] - mPanelDimensions[AxisOf()], 0.0f));
    DisplayItems();
}

void DynamicZelTableComponent::JumpToItem(int index, Alignment align) {
    if (mVisualItems.empty()) {
        mPendingJump = {index, align};
        return;
    }
    ScrollTo(PlaceOf(index, align));
    DisplayItems();
}

float DynamicZelTableComponent::PlaceOf(int index, Alignment align) const {
    index = std::clamp(index, 0, std::max(GetNumItems() - 1, 0));  // the list may have become shorter
    const int axis = AxisOf();
    const float hidden = std::max(mContentSize[axis] - mPanelDimensions[axis], 0.0f),
                line = static_cast<float>(LineOf(index));
    const float size = mItemDimensions[axis] + (index == mLongItem ? mMore : 0),
                before = (mPanelDimensions[axis] - size) * static_cast<float>(align) / 2;
    return std::clamp(m_Margin[axis] + line * Step()[axis] + Before(LineOf(index)) - before, 0.0f, hidden);
}

void DynamicZelTableComponent::SlideToLongItem(int index, float more) {
    const float before = Before(LineOf(index));
    SetLongItem(index, more);
    // Half of the growth is added to the scrolled distance, so that the item seems to grow in both directions.
    ScrollTo(Scrolled() + Before(LineOf(index)) - before + more / 2);
    OnDataUpdated();
    ScrollView* view = GetScrollView();
    if (!view || mVisualItems.empty()) return JumpToItem(index);
    const float way = PlaceOf(index, Alignment::CENTRE) - Scrolled();
    Spring::Begin(view->Object(),
        view->Object().LocalPosition() + (AxisOf() == 1 ? Vector3(0, way, 0) : Vector3(-way, 0, 0)), SLIDE_STRENGTH);
}

// ---- Selection ----

void DynamicZelTableComponent::OnItemClicked(const Value& data, std::string_view path) {
    // comes first, since the calls below may create rows, which ask `m_ItemAction` what is selected
    if (m_ItemAction) m_ItemAction->SetCurrentSelectedData(data);
    if (m_ItemAction) m_ItemAction->OnItemSelected(data, path);
    OnItemSelected.Raise(data, path);
}

bool DynamicZelTableComponent::Choose(const Value& data) {
    int index = 0;
    while (index < GetNumItems() && mDataView->GetItem(index) != data) ++index;
    if (index == GetNumItems()) return false;
    JumpToItem(index);
    const DynamicZelTableItem* row = GetVisualWithData(data);
    const size_t start = data.Text().starts_with("/") ? 1 : 0;
    const std::string path = row ? row->Path() : std::string(data.Text().substr(start));
    OnItemClicked(data, path);
    return true;
}

void DynamicZelTableComponent::OnItemDoubleClicked(const Value& data, std::string_view path) {
    if (m_ItemAction) m_ItemAction->OnItemDoublePress(data, path);
    OnItemDoublePress.Raise(data, path);
}

void DynamicZelTableComponent::CheckSelection() {
    if (!m_ItemAction) return;
    const bool isKept = m_ItemAction->CurrentSelectedData().IsNone()
        || (mDataView && mDataView->Contains(m_ItemAction->CurrentSelectedData()));
    if (!isKept) m_ItemAction->OnItemSelected({}, {});
    if (m_ItemAction) m_ItemAction->OnListChanged(*this);
}

}  // namespace qd
