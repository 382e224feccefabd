#pragma once
#include "Game/UIControllers/Common/StorePages.h"
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

class Tab;
class TabGroupManager;

// The tabs above each page of the store. A press on a tab opens another page in place of the present one.
class StoreTabs : public ZelBehaviour {
    DESCRIBED(StoreTabs, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    FIELD(std::string, m_Page);  // the tab of this page, such as "coins"
    DESCRIBED_END
    void ShowPage(std::string_view tab);  // call this when the page changes without a press on a tab
protected:
    void OnCreated() override;
    void OnFirstFrame() override { Refresh(); }
private:
    void Refresh();
    void ResponseOnTab(Tab& tab);
    void ResponseOnDialog(std::string_view tag);
    void Leave();
    std::vector<Ref<StorePageItemData>> mPages;
    std::vector<std::string> mTabPaths;
    std::string mNext;  // the tag of the dialog that opens next
    bool mIsReloading = false;
};

}  // namespace qd
