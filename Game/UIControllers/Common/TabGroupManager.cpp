/*
 * Runs a row of tabs and opens the page of the selected one. The tabs come from the scene or are
 * made from data paths, and `InitTabs` then numbers them, closes their pages and selects the first
 * tab to show. A click goes from `Tab::OnTabClicked` to `TabGroupManager::SelectTab`, which closes
 * the old tab, opens the new one and raises the event. `Tab::SelectTab` does the work on the page,
 * and makes it from its template if needed. `TabSlider` watches the selection from outside and
 * scrolls the row to it.
 */
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Layout/TemplateLoader.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(TabContent)
DESCRIBE(Tab)
DESCRIBE(TabGroupManager)
DESCRIBE(TabSlider)

void TabContent::OpenTab(std::string_view id) {
    // The page learns its tab when `Tab::SelectTab` first opens or closes it. Before that, this
    // does nothing.
    if (mTab && mTab->Group()) mTab->Group()->SelectTabByString(id);
}

// ---- One tab ----

void Tab::OnCreated() {
    // A missing label gets white as a filler, so that both lists have the same positions.
    for (const WeakRef<Label>& label : mLabel) mLabelDefaultColour.push_back(label ? label->GetColor() : Color::WHITE);
}

void Tab::OnZelDestroy() {
    ZelBehaviour::OnZelDestroy();
    // A page that was placed in the scene isn't destroyed here, just one that `MakeContent` made.
    if (mOwnsContent) SafeDispose(mTabContent);
}

void Tab::OnTabClicked() {
    AudioEngine::PlayBank("uitab");
    if (mGroup) mGroup->SelectTab(mIndex);
}

void Tab::MakeContent() {
    // A tab with neither a page nor a template gets here at each selection, so its trigger starts
    // each time. Once a page is made, it doesn't start again while that page exists.
    if (!mScriptTriggerKey.empty()) ScriptTriggerController::Start(mScriptTriggerKey);
    const Template* page = mContentTemplate.Get();
    if (!page || !mContentContainer) return;
    mTabContent = &AddStretched(*mContentContainer, *page);
    mOwnsContent = true;
}

// Opening makes a missing page, closing doesn't. The page is active before `OnTabContentEnabled`
// and already inactive in `OnTabContentDisabled`; `Content` still finds it, because it searches
// inactive objects too.
void Tab::SelectTab(bool selected) {
    if (mSelected) mSelected->SetSelected(selected);
    if (!mTabContent && selected) MakeContent();
    if (mTabContent) {
        mTabContent->SetActive(selected);
        if (TabContent* content = Content()) {
            // Set before the callbacks, which may use `OpenTab` and `Dialog`.
            content->mTab = this;
            content->mDialogController = content->Object().GetInAncestors<DialogController>();
            if (selected) content->OnTabContentEnabled();
            else content->OnTabContentDisabled();
        }
    }
    if (mLabelSelectedColour != Color(0, 0, 0, 0))
        for (size_t i = 0; i < mLabel.size() && i < mLabelDefaultColour.size(); ++i)
            if (mLabel[i]) mLabel[i]->SetColor(selected ? Color(mLabelSelectedColour) : mLabelDefaultColour[i]);
}

// ---- The row of tabs ----

void TabGroupManager::Init() {
    // Set before the work, because `InitTabs` leads back here through `SelectTab`.
    if (std::exchange(mIsInitialised, true)) return;
    // The search also goes through the pages, which can hold rows of their own. The level tells
    // them apart: a row of level `First` skips the `Second` tabs on its pages.
    if (mTabs.empty())
        for (Tab* tab : Object().GetAllInSubtree<Tab>(Inactive::INCLUDE))
            if (tab->mLevel == mLevel) mTabs.push_back(tab);
    InitTabs();
}

void TabGroupManager::InitTabs() {
    std::erase_if(mTabs, [](const WeakRef<Tab>& tab) { return !tab; });
    if (mTabs.empty()) return;
    // Comes before the numbering, so that an override that reorders `mTabs` also decides the
    // indices.
    SortTabs();
    for (size_t i = 0; i < mTabs.size(); ++i) {
        mTabs[i]->mIndex = static_cast<int>(i);
        mTabs[i]->mGroup = this;
        // Closes the page directly, without `OnTabContentDisabled`.
        if (mTabs[i]->mTabContent) mTabs[i]->mTabContent->SetActive(false);
    }
    SelectDefaultTab();
}

void TabGroupManager::SortTabs() {
    if (auto* table = mLayouGrid ? mLayouGrid->Get<LayoutTable>() : nullptr) table->RepositionLater();
}

void TabGroupManager::SelectTab(int index) {
    // The call may come before the first frame. `Init` may then open the default tab first, and
    // this one replaces it.
    Init();
    if (index < 0 || index >= std::ssize(mTabs) || !mTabs[static_cast<size_t>(index)]) {
        return log.Remote("ERROR.TabGroupManager.SelectTab",
            "Unable to select tab as tab is outside of valid range: ", index, " of ", mTabs.size(),
            ", Path: ", Object().Path());
    }
    // If reselection is allowed, the open page is closed and opened again, with both callbacks and
    // the event.
    if (index == mSelectedTabIndex && !mAllowReselection) return;
    const Ref<Tab> selected = mTabs[static_cast<size_t>(index)].Get();
    if (const Ref<Tab> old = GetSelectedTab()) old->SelectTab(false);
    // Set before the page opens, so that its callback finds the new tab through `GetSelectedTab`.
    mSelectedTabIndex = index;
    selected->SelectTab(true);
    OnTabSelectedEvent.Raise(*selected);
}

void TabGroupManager::SelectTabByString(std::string_view id) {
    Init();
    const Tab* tab = GetTabByString(id);
    // The start tab is now used up. A later `SelectDefaultTab` goes to `mDefaultIndex`, even if
    // `mSelectDefaultTab` was false before.
    mSelectDefaultTab = true;
    mStartTab.clear();
    SelectTab(tab ? tab->Index() : mDefaultIndex);
}

void TabGroupManager::SelectDefaultTab() {
    // Passes a copy, because `SelectTabByString` clears `mStartTab`, and through `Init` this can
    // happen before it looks for the id.
    if (!mStartTab.empty()) SelectTabByString(std::string(mStartTab));
    else if (mSelectDefaultTab && !mTabs.empty()) SelectTab(mDefaultIndex);
}

Tab* TabGroupManager::GetTabByString(std::string_view id) const {
    for (const WeakRef<Tab>& tab : mTabs)
        if (tab && tab->mTabId == id) return tab.Get();
    return nullptr;
}

Tab* TabGroupManager::GetSelectedTab() const {
    return mSelectedTabIndex >= 0 && mSelectedTabIndex < std::ssize(mTabs)
        ? mTabs[static_cast<size_t>(mSelectedTabIndex)].Get()
        : nullptr;
}

void TabGroupManager::EnableTab(std::string_view id, bool enabled) {
    Tab* tab = GetTabByString(id);
    // A tab without a button can't be disabled. If the state doesn't change, the selection stays
    // as it is.
    if (!tab || !tab->mSelected || tab->mSelected->ButtonEnabled() == enabled) return;
    tab->mSelected->SetButtonEnabled(enabled);
    if (enabled || tab != GetSelectedTab()) return;
    const auto canOpen = [](const WeakRef<Tab>& other) {
        return other && (!other->mSelected || other->mSelected->ButtonEnabled());
    };
    // With the default index 0, disabling the open tab 2 leads to tab 0. If tab 0 is the one
    // disabled, the first tab that can open follows. If there is none, the disabled tab stays
    // selected.
    if (mDefaultIndex >= 0 && mDefaultIndex < std::ssize(mTabs) && canOpen(mTabs[static_cast<size_t>(mDefaultIndex)]))
        return SelectDefaultTab();
    const auto other = std::ranges::find_if(mTabs, canOpen);
    if (other != mTabs.end()) SelectTab((*other)->Index());
}

void TabGroupManager::OnFrame() {
    const Tab* open = GetSelectedTab();
    const bool isHidden = mLeavesHidden && open && !open->Object().IsActive();
    // If the open tab was hidden, another one is selected in the next frame. Until then, the dialog may select one
    // itself.
    if (!std::exchange(mIsHidden, isHidden) || !isHidden) return;
    // If no tab is visible, the hidden one stays selected and the search runs again in the next
    // frame.
    const auto shown = std::ranges::find_if(
        mTabs, [](const WeakRef<Tab>& other) { return other && other->Object().IsActive(); });
    if (shown != mTabs.end()) SelectTab((*shown)->Index());
}

void TabGroupManager::OnShow() {
    const Tab* tab = GetSelectedTab();
    if (TabContent* content = tab ? tab->Content() : nullptr) content->OnShow();
}

void TabSlider::OnFrame() {
    constexpr float NEXT = 40;  // the width of the part of the next tab that is visible, in units of the interface
    Tab* tab = mTabs->GetSelectedTab();
    // Scrolls once per selected tab. After that the row is left alone, so the player can scroll it
    // freely.
    if (mShown.Get() != tab) mIsLaidOut = false;
    else if (mIsLaidOut) return;
    // tabs get their positions at the end of their first frame, so this waits for the second
    const bool hasWaited = std::exchange(mShown, tab).Get() == tab;
    if (!tab || !hasWaited) return;
    mIsLaidOut = true;
    const Rect seen = mView->GetPanel()->LocalRect(), place = tab->Object().Get<Widget>()->WorldRect();
    // Both sides are widened by `NEXT` to show a part of the neighbours. If the view shows 0 to
    // 400 and the tab is at 380 to 480, `to` is 520 and the row moves by -120. The tab is then at
    // 260 to 360, with 40 left for the next one.
    const float from = mView->Object().ToLocal({place.Min(), 0}).x - NEXT,
                to = mView->Object().ToLocal({place.Max(), 0}).x + NEXT;
    if (from < seen.x) mView->MoveRelative({seen.x - from, 0});
    else if (to > seen.Max().x) mView->MoveRelative({seen.Max().x - to, 0});
    // The first and last tabs have no neighbour on one side, so the extra 40 can move the row too
    // far. This takes it back.
    mView->RestrictWithinBounds(ScrollView::Speed::INSTANT);
}

// ---- Tabs that are made from data ----

Ref<Tab> TabGroupManager::MakeTab(const std::string& path) {
    const Template* made = mTabTemplate.Get();
    SceneObject& rows = mLayouGrid ? *mLayouGrid : Object();
    SceneObject* object = made ? &AddRowTo(rows, *made) : nullptr;
    auto* tab = object ? object->Get<Tab>() : nullptr;
    // `InitTabsFromData` skips a null tab, and after `ReloadTabs` it is removed in `InitTabs`.
    if (!tab) return nullptr;
    if (tab->mContextPath) tab->mContextPath->SetPath(path);
    tab->mTabId = path.substr(path.rfind('.') + 1);
    // With the level of its own row, the tab isn't collected by an outer row that has another
    // level.
    tab->mLevel = mLevel;
    // Dragging a tab scrolls the row if the view is inside this group. A view around the whole
    // group is not used.
    if (auto* view = rows.GetInAncestors<ScrollView>();
        view && view->Object().GetInAncestors<TabGroupManager>() == this)
        object->GetOrAdd<DragScroll>().SetScrollView(view);
    return tab;
}

void TabGroupManager::InitTabsFromData(const std::vector<std::string>& paths) {
    // Keeps `Init` from collecting tabs from the scene later.
    mIsInitialised = true;
    mTabs.clear();
    for (const std::string& path : paths)
        if (Ref<Tab> tab = MakeTab(path)) mTabs.push_back(tab);
    InitTabs();
}

void TabGroupManager::ReloadTabs(const std::vector<std::string>& paths) {
    // Must come before `mTabs` changes, because the selected tab is found by its index there.
    if (const Ref<Tab> old = GetSelectedTab()) old->SelectTab(false);
    // Without this, a row that doesn't allow reselection wouldn't open its new tab 0 if the old
    // selection was 0 too.
    mSelectedTabIndex = -1;
    std::vector<WeakRef<Tab>> tabs;
    // Kept tabs are taken out of `mTabs`, so those that remain there are destroyed below. Old tabs
    // A, B, C with the paths C, D, A keep C and A, make D and destroy B. A path that comes twice
    // gets a second tab.
    for (const std::string& path : paths) {
        const auto kept = std::ranges::find_if(mTabs,
            [&](const WeakRef<Tab>& tab) { return tab && tab->mContextPath && tab->mContextPath->Path() == path; });
        if (kept == mTabs.end()) tabs.push_back(MakeTab(path));
        else tabs.push_back(std::exchange(*kept, nullptr));
    }
    for (const WeakRef<Tab>& tab : mTabs)
        if (tab) tab->Object().Destroy();
    mTabs = std::move(tabs);
    // Moving the tabs to the end one after the other gives the order of `mTabs`: A, C, D becomes
    // A, D, C, then A, C, D, then C, D, A.
    for (const WeakRef<Tab>& tab : mTabs)  // new tabs may belong between the old ones
        if (tab) tab->Object().SetIndex(tab->Object().Parent()->Children().size() - 1);
    // Numbers the tabs again and selects as at the start, so the tab that was open before may not
    // be the one that opens.
    InitTabs();
}

}  // namespace qd
