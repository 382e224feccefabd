#pragma once
#include "Game/UIControllers/Common/StorePages.h"
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

class Tab;
class TabGroupManager;

// The tabs over each page of the store, one for each page that there is. A press opens that page in place of the
// present one; so pages don't know each other.
class StoreHead : public ZelBehaviour {
    DESCRIBED(StoreHead, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    FIELD(std::string, m_Page);  // the tab of the page below: "coins"
    DESCRIBED_END
    void ShowPage(std::string_view tab);  // the dialog shows another one by itself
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
    std::string mNext;  // the tag of a dialog that is on its way
    bool mIsReloading = false;
};

}  // namespace qd
