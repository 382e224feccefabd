#include "Game/UIControllers/Common/StoreTabs.h"
#include "Game/Doors/DialogStacking.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/StoreFlow.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(StoreTabs)

void StoreTabs::OnCreated() {
    m_Tabs->OnTabSelectedEvent.Add<&StoreTabs::ResponseOnTab>(this);
    doors::RootView::OnBaseChanged.Add<&StoreTabs::Refresh>(this);
    UIManager::Inst().OnDialogTagLoaded.Add<&StoreTabs::ResponseOnDialog>(this);
}

void StoreTabs::Refresh() {
    mPages = StorePages::List();
    StorePages::CountNew(mPages, m_Page);
    std::vector<std::string> tabs;
    for (const Ref<StorePageItemData>& page : mPages) tabs.push_back("/" + page->TabContextPath);
    if (tabs == mTabPaths) return;
    mTabPaths = tabs;
    m_Tabs->SetStartTab(m_Page);
    mIsReloading = true;  // a tab is selected by code and not by the player
    m_Tabs->ReloadTabs(mTabPaths);
    mIsReloading = false;
}

void StoreTabs::ShowPage(std::string_view tab) {
    m_Page = tab;
    StorePages::CountNew(mPages, m_Page);
    if (m_Tabs->GetTabByString(tab)) m_Tabs->SelectTabByString(tab);
}

// Closes other pages of the store. Otherwise the player would see them until the next page opens.
static void ClosePagesBehind(const DialogController& shown) {
    constexpr int LARGE_DIALOGS = 50;
    const DialogQueue* queue = UIManager::Inst().FindQueueWithPriority(LARGE_DIALOGS);
    if (!queue) return;
    for (const Ref<DialogPackage>& package : std::vector(queue->Packages())) {
        const Ref<DialogController> other = package->Dialog();
        auto* page = dynamic_cast<StoreFlowPage*>(other.Get());
        if (page && other.Get() != &shown) page->CloseForNextPage();
    }
}

void StoreTabs::ResponseOnTab(Tab& tab) {
    if (mIsReloading || tab.mTabId == m_Page) return;
    const auto page = std::ranges::find(mPages, tab.mContextPath->Path(),
        [](const Ref<StorePageItemData>& each) { return "/" + each->TabContextPath; });
    auto* dialog = Object().GetInAncestors<DialogController>();
    if (page == mPages.end() || !dialog) return;
    const Ref<StorePageItemData> wanted = *page;
    // The tab of the present page stays selected until the other page is open.
    if (m_Tabs->GetTabByString(m_Page)) m_Tabs->SelectTabByString(std::string(m_Page));
    CloseDialogsBeforeStore(dialog);
    ClosePagesBehind(*dialog);
    mNext = wanted->DialogTag;
    const bool isComing = StorePages::Open(*wanted);
    // One dialog can show several categories of the market. The present dialog closes only if another one opens.
    const auto* shown = dynamic_cast<const StoreFlowPage*>(dialog);
    if (isComing && shown && shown->DialogTag() != wanted->DialogTag) Leave();
}

void StoreTabs::ResponseOnDialog(std::string_view tag) {
    if (!mNext.empty() && tag == mNext) Leave();
}

void StoreTabs::Leave() {
    mNext.clear();
    if (auto* page = dynamic_cast<StoreFlowPage*>(Object().GetInAncestors<DialogController>()))
        page->CloseForNextPage();
}

}  // namespace qd
