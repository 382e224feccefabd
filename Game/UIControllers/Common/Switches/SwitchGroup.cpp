/*
 * Fills a list with entries and keeps at most one of them selected. Entries come from the scene
 * through `Init`, or from paths and controllers through `AddSwitch` and `Rebuild`; `Join` then
 * ties an entry to its group. `AllSwitchesAdded` must follow, because selection works with the
 * indices that it gives out. A click goes from the entry to `Clicked` and on to `SelectSwitch`,
 * which turns the old entry off and the new one on, informs the details panel and raises the
 * event.
 */
#include "Game/UIControllers/Common/Switches/SwitchGroup.h"
#include "Game/Controllers/ObjectController.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/UIControllers/Common/Switches/SwitchCategory.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

DESCRIBE(ContextSwitch)
DESCRIBE(SwitchGroup)

constexpr double SWITCH_DOUBLE_CLICK_SECONDS = 0.4;

// ---- One entry ----

void ContextSwitch::Join(SwitchGroup& group, std::string_view path, ObjectController* controller) {
    mSwitchGroupManager = &group;
    mController = controller;
    if (!path.empty()) mSwitchContextPath->SetPath(path);
    // Without a dot, `rfind` gives npos, and npos + 1 is 0, so the id is the whole path.
    // "ships.frigate" gives "frigate".
    if (mSwitchId.empty()) mSwitchId = path.substr(path.rfind('.') + 1);
    Init();
}

void ContextSwitch::OpenTab(std::string_view id) {
    if (mSwitchGroupManager) mSwitchGroupManager->SelectSwitchByString(id);
}

void ContextSwitch::OnSwitchClicked() {
    // A click is compared with the one just before it, so clicks at 10.0, 10.3 and 10.6 seconds
    // count as one single click and two double clicks. A negative time means that there was no
    // click yet.
    const double now = TimeManager::GetGameTimeSeconds(), last = std::exchange(mLastClickTime, now);
    if (mSwitchGroupManager) mSwitchGroupManager->Clicked(*this, last >= 0 && now - last < SWITCH_DOUBLE_CLICK_SECONDS);
}

// ---- The group ----

void SwitchGroup::OnFirstFrame() {
    if (mWidth) mWidth->OnDimensionsChanged.Add<&SwitchGroup::FitEntries>(this);
    Init();
}

void SwitchGroup::Init() {
    // The flag is set before the work, because `SelectDefaultSwitch` leads back here through
    // `SelectSwitch`.
    if (std::exchange(mInitialised, true) || !mSwitches.empty()) return;
    for (ContextSwitch* placed : Object().GetAllInSubtree<ContextSwitch>(Inactive::INCLUDE)) {
        if (placed->Group()) continue;  // belongs to another group inside this one
        placed->Join(*this, placed->ContextPath(), nullptr);
        mSwitches.emplace_back(placed);
    }
    AllSwitchesAdded();
    SelectDefaultSwitch();
}

// Compares whole paths, so "a.x" and "b.x" can be in one group. If both have the id "x",
// `GetSwitchByString` finds the first.
ContextSwitch* SwitchGroup::FindSwitchByPath(std::string_view path) const {
    const auto found = std::ranges::find_if(
        mSwitches, [&](const auto& other) { return other && other->ContextPath() == path; });
    return found == mSwitches.end() ? nullptr : found->Get();
}

ContextSwitch* SwitchGroup::AddSwitch(std::string_view path, ObjectController* controller) {
    // From now on, `Init` doesn't collect the entries that were placed in the scene.
    mInitialised = true;
    if (FindSwitchByPath(path)) return nullptr;
    const Template* made = mSwitchTemplate.Get();
    SceneObject* object = made ? &AddRowTo(Table(), *made) : nullptr;
    auto* added = object ? object->Get<ContextSwitch>() : nullptr;
    if (!added) {
        log.Remote("CRITICAL.SwitchGroup.AddSwitch",
            "The template of the entries is missing, or isn't one: ", Object().Path());
        // The row is in the table already, so it has to go again if it has no `ContextSwitch`.
        if (object) object->Destroy();
        return nullptr;
    }
    added->Join(*this, path, controller);
    // The index stays -1 until `AllSwitchesAdded`, so a click before that selects nothing.
    mSwitches.emplace_back(added);
    return added;
}

void SwitchGroup::AllSwitchesAdded() {
    // Destroyed entries leave null references. These go first, so that an index equals the
    // position in `mSwitches`, as `At` expects.
    std::erase_if(mSwitches, [](const auto& entry) { return !entry; });
    for (size_t i = 0; i < mSwitches.size(); ++i) mSwitches[i]->mIndex = static_cast<int>(i);
    FitEntries();
}

int SwitchGroup::FitEntries() {
    std::vector<Widget*> entries;
    for (const auto& entry : mSwitches)
        if (auto* widget = entry && entry->Object().IsActive() ? entry->Object().Get<Widget>() : nullptr)
            entries.push_back(widget);
    auto* table = Table().Get<LayoutTable>();
    if (!table || entries.empty()) return 0;
    const int gapX = ToInt(table->Gap().x), gapY = ToInt(table->Gap().y);
    if (mWidth) {
        // The last column needs no gap, so one gap is added to the width first. A width of 300, a
        // gap of 10 and an `mItemWidth` of 90 make 310 / 100 = 3 columns, with entries 310 / 3 -
        // 10 = 93 wide.
        const int width = mWidth->Width() + gapX,
                  columns = mItemWidth > 0 ? std::max(width / (mItemWidth + gapX), 1) : 1;
        table->SetColumns(columns);
        for (Widget* entry : entries) entry->SetWidth(width / columns - gapX);
    }
    // Rounds up: 7 entries in 3 columns need (7 + 2) / 3 = 3 lines. If an entry is 40 high and the
    // gap is 10, the result is 3 * 50 - 10 = 140. The height of the first visible entry is used
    // for all lines.
    const int columns = std::max(table->Columns(), 1),
              lines = (static_cast<int>(entries.size()) + columns - 1) / columns;
    return lines * (entries[0]->Height() + gapY) - gapY;
}

static const std::string& PathOf(const std::string& path) { return path; }

static const std::string& PathOf(const Ref<ObjectController>& controller) { return controller->FullContextStr(); }

// A plain path has no controller, so `Rebuild` doesn't reuse an entry with a controller for it.
static ObjectController* ControllerOf(const std::string&) { return nullptr; }

static ObjectController* ControllerOf(const Ref<ObjectController>& controller) { return controller.Get(); }

// Reuses an old entry if both its path and its controller match. With the old entries A and B, the
// items B, C, B keep B, make C, skip the second B and destroy A.
template <class Items> void SwitchGroup::Rebuild(const Items& items) {
    // Must come before the exchange, because the selected entry is looked up in `mSwitches`.
    Deselect();
    const auto old = std::exchange(mSwitches, {});
    for (const auto& item : items) {
        const auto kept = std::ranges::find_if(old, [&](const auto& entry) {
            return entry && entry->ContextPath() == PathOf(item) && entry->Controller() == ControllerOf(item);
        });
        if (kept == old.end()) AddSwitch(PathOf(item), ControllerOf(item));
        else if (!FindSwitchByPath(PathOf(item))) mSwitches.push_back(*kept);
    }
    // An entry also goes if its path is still in use, but by a new entry with another controller.
    for (const auto& entry : old)
        if (entry && FindSwitchByPath(entry->ContextPath()) != entry.Get()) entry->Object().Destroy();
    size_t place = 0;
    // Puts kept and new rows in the order of the items. Entries with another parent stay where
    // they are.
    for (const auto& entry : mSwitches)
        if (entry->Object().Parent() == &Table()) entry->Object().SetIndex(place++);
    AllSwitchesAdded();
    SelectDefaultSwitch();
}

void SwitchGroup::InitSwitchesFromData(const std::vector<std::string>& paths) { Rebuild(paths); }

void SwitchGroup::InitSwitchesFromControllers(const std::vector<Ref<ObjectController>>& controllers) {
    Rebuild(controllers);
}

// ---- Choosing an entry ----

void SwitchGroup::Deselect() {
    if (const Ref<ContextSwitch> old = GetSelectedSwitch()) old->SelectSwitch(false);
    mSelectedTabIndex = -1;
}

void SwitchGroup::Choose(int index) {
    const Ref<ContextSwitch> chosen = At(index);
    Deselect();
    // Set before the entry is told, so that an override of `SelectSwitch` finds the new entry
    // through `GetSelectedSwitch`.
    mSelectedTabIndex = index;
    chosen->SelectSwitch(true);
    if (const Ref<DynamixZelTableSelectedItemAction> panel = mDetailsPanel.Get();
        panel && !chosen->ContextPath().empty())
        panel->OnItemSelected(Value(chosen->ContextPath()), chosen->ContextPath());
}

void SwitchGroup::SelectSwitch(int index) {
    Init();
    if (!At(index)) return;
    // If nothing is selected here, the selected entry may be in another section, so the whole list
    // is cleared. Otherwise `Choose` turns the old entry off.
    if (mCategory && !GetSelectedSwitch() && mCategory->List()) mCategory->List()->DeselectAll();
    Choose(index);
    if (const Ref<ContextSwitch> chosen = GetSelectedSwitch()) OnSwitchClicked.Raise(*chosen);
}

void SwitchGroup::Clicked(ContextSwitch& clicked, bool isDouble) {
    if (isDouble) OnSwitchDoubleClicked.Raise(clicked);
    else SelectSwitch(clicked.Index());
}

void SwitchGroup::SelectSwitchByString(std::string_view id) {
    const ContextSwitch* found = GetSwitchByString(id);
    SelectSwitch(found ? found->Index() : mDefaultIndex);
}

void SwitchGroup::SelectDefaultSwitch() {
    // Returns before `mStartTab` is used up, so it still counts when entries arrive later.
    if (mSwitches.empty()) return;
    // The start tab works once, even if `mSelectDefaultTab` is false. Later rebuilds go to
    // `mDefaultIndex`.
    if (!mStartTab.empty()) SelectSwitchByString(std::exchange(mStartTab, {}));
    else if (mSelectDefaultTab) SelectSwitch(mDefaultIndex);
}

ContextSwitch* SwitchGroup::GetSwitchByString(std::string_view id) const {
    const auto found = std::ranges::find_if(
        mSwitches, [&](const auto& entry) { return entry && entry->SwitchId() == id; });
    return found == mSwitches.end() ? nullptr : found->Get();
}

// Leaves the selection alone: a selected entry stays selected, and `SelectSwitch` doesn't check
// whether the button is enabled.
void SwitchGroup::EnableSwitch(std::string_view id, bool enabled) {
    if (const ContextSwitch* found = GetSwitchByString(id)) found->mSelected->SetButtonEnabled(enabled);
}

}  // namespace qd
