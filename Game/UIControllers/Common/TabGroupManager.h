#pragma once
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

class Tab;
class TabGroupManager;

// The page of a tab can contain another row of tabs. The first row has the level `First`, a row on one of its pages
// `Second`, and so on.
enum class TabGroupLevel { None, First, Second, Third, Fourth };

// Base class of a page. `OnTabContentEnabled` is called each time that the page opens, and `OnTabContentDisabled` each
// time that it closes. The page can use its tab and its dialog in both.
class TabContent : public ZelBehaviour {
    DESCRIBED(TabContent, ZelBehaviour)
    DESCRIBED_END
public:
    DialogController* Dialog() const { return mDialogController.Get(); }
    void OpenTab(std::string_view id);  // opens another page of the same row
    virtual void OnTabContentEnabled() {}
    virtual void OnTabContentDisabled() {}
    virtual void OnShow() {}  // called when the dialog becomes visible again
private:
    friend class Tab;
    WeakRef<Tab> mTab;
    WeakRef<DialogController> mDialogController;
};

// One tab with its page. The page exists from the start, or is made when the player first opens it.
class Tab : public ZelBehaviour {
    DESCRIBED(Tab, ZelBehaviour)
public:
    FIELD(WeakRef<MultiStateButton>, mSelected);
    FIELD(WeakRef<ContextPathComponent>, mContextPath);
    FIELD(TabGroupLevel, mLevel) = TabGroupLevel::None;
    FIELD(TemplateRef, mContentTemplate);
    FIELD(WeakRef<SceneObject>, mContentContainer);
    FIELD(WeakRef<SceneObject>, mTabContent);
    FIELD(std::string, mTabId);
    FIELD(std::vector<WeakRef<Label>>, mLabel);
    FIELD(ThemeColor, mLabelSelectedColour) = Color(0, 0, 0, 0);  // if transparent, the labels keep their own colours
    FIELD(std::string, mScriptTriggerKey);
    METHOD(OnTabClicked);
    DESCRIBED_END

    int Index() const { return mIndex; }
    TabGroupManager* Group() const { return mGroup.Get(); }
    TabContent* Content() const {
        return mTabContent ? mTabContent->GetInSubtree<TabContent>(Inactive::INCLUDE) : nullptr;
    }
    void SelectTab(bool selected);
    void OnTabClicked();
protected:
    void OnCreated() override;
    void OnZelDestroy() override;  // also destroys the page
private:
    friend class TabGroupManager;
    void MakeContent();
    WeakRef<TabGroupManager> mGroup;
    std::vector<Color> mLabelDefaultColour;
    int mIndex = -1;
    bool mOwnsContent = false;
};

// A row of tabs. One of them is always selected.
class TabGroupManager : public ZelBehaviour {
    DESCRIBED(TabGroupManager, ZelBehaviour)
public:
    FIELD(std::vector<WeakRef<Tab>>, mTabs);  // if empty, all tabs that this object contains are used
    FIELD(TabGroupLevel, mLevel) = TabGroupLevel::None;
    FIELD(bool, mSelectDefaultTab) = true;
    FIELD(bool, mAllowReselection) = true;
    FIELD(TemplateRef, mTabTemplate);         // the template for tabs that are made from data
    FIELD(WeakRef<SceneObject>, mLayouGrid);  // the parent of tabs that are made from data
    FIELD(int, mDefaultIndex) = 0;
    FIELD(bool, mLeavesHidden) = false;  // if the selected tab is hidden, the first visible one is selected
    DESCRIBED_END

    // this tab is selected first, instead of the default one
    void SetStartTab(std::string_view id) { mStartTab = id; }
    void SelectTab(int index);
    void SelectTabByString(std::string_view id);  // selects the default tab if no tab has this id
    void SelectDefaultTab();
    // Makes a tab for each of these paths in the data tree. The last key of a path is the tab's id.
    void InitTabsFromData(const std::vector<std::string>& paths);
    void ReloadTabs(const std::vector<std::string>& paths);  // keeps the existing tabs whose paths are in `paths`
    // If the selected tab gets disabled, selects the default tab, or the first one that is enabled.
    void EnableTab(std::string_view id, bool enabled);
    Tab* GetTabByString(std::string_view id) const;
    Tab* GetSelectedTab() const;
    const std::vector<WeakRef<Tab>>& GetTabs() const { return mTabs; }
    void OnShow();  // call this when the dialog becomes visible again

    Event<Tab&> OnTabSelectedEvent;
protected:
    void OnFirstFrame() override { Init(); }
    void OnFrame() override;
    virtual void SortTabs();
private:
    static constexpr Logger log = Log::GetLoggerForClass<TabGroupManager>();
    void Init();
    void InitTabs();
    Ref<Tab> MakeTab(const std::string& path);
    std::string mStartTab;
    int mSelectedTabIndex = -1;
    bool mIsInitialised = false, mIsHidden = false;
};

// Scrolls a row of tabs that is too long for the screen, so that the selected tab is visible.
class TabSlider : public ZelBehaviour {
    DESCRIBED(TabSlider, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<TabGroupManager>, mTabs);
    REQUIRED_FIELD(WeakRef<ScrollView>, mView);
    DESCRIBED_END
protected:
    void OnFrame() override;
private:
    WeakRef<Tab> mShown;
    bool mIsLaidOut = false;
};

}  // namespace qd
