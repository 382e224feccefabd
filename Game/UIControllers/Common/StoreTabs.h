#pragma once
#include "Game/UIControllers/Common/StorePages.h"
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

class Tab;
class TabGroupManager;

// The tabs above each page of the store. A press opens another page instead of the present one, so pages needn't know
// each other.
class StoreTabs : public ZelBehaviour {
    DESCRIBED(StoreTabs, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    FIELD(std::string, m_Page);  // the tab of this page, such as "coins"
    DESCRIBED_END
    void ShowPage(std::string_view tab);  // to be called when the dialog shows another page by itself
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
    std::string mNext;  // the tag of the dialog that is about to open
    bool mIsReloading = false;
};

}  // namespace qd
