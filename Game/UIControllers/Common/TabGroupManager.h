// The pages of a dialog and the row of tabs that chooses between them.
#pragma once
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

class Tab;
class TabGroupManager;

// Rows of tabs may lie inside the pages of others; each has a level of its own.
enum class TabGroupLevel { None, First, Second, Third, Fourth };

// Base of a page. Each opening and closing is told once, the first opening too; tab and dialog are known by then.
class TabContent : public ZelBehaviour {
    DESCRIBED(TabContent, ZelBehaviour)
    DESCRIBED_END
public:
    DialogController* Dialog() const { return mDialogController.Get(); }
    void OpenTab(std::string_view id);  // another page of its group
    virtual void OnTabContentEnabled() {}
    virtual void OnTabContentDisabled() {}
    virtual void OnShow() {}  // its dialog is shown again
private:
    friend class Tab;
    WeakRef<Tab> mTab;
    WeakRef<DialogController> mDialogController;
};

// One tab with its page, which is there already or is made when it is opened for the first time.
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
    FIELD(ThemeColor, mLabelSelectedColour) = Color(0, 0, 0, 0);  // none: the labels keep their colours
    FIELD(std::string, mScriptTriggerKey);
    METHOD(OnTabClicked);
    DESCRIBED_END

    int Index() const { return mIndex; }
    TabGroupManager* Group() const { return mGroup.Get(); }
    TabContent* Content() const { return mTabContent ? mTabContent->GetBelow<TabContent>(Inactive::INCLUDE) : nullptr; }
    void SelectTab(bool selected);
    void OnTabClicked();
protected:
    void OnCreated() override;
    void OnZelDestroy() override;  // and its page
private:
    friend class TabGroupManager;
    void MakeContent();
    WeakRef<TabGroupManager> mGroup;
    std::vector<Color> mLabelDefaultColour;
    int mIndex = -1;
    bool mOwnsContent = false;
};

// Exactly one of its tabs is selected.
class TabGroupManager : public ZelBehaviour {
    DESCRIBED(TabGroupManager, ZelBehaviour)
public:
    FIELD(std::vector<WeakRef<Tab>>, mTabs);  // none: all below it
    FIELD(TabGroupLevel, mLevel) = TabGroupLevel::None;
    FIELD(bool, mSelectDefaultTab) = true;
    FIELD(bool, mAllowReselection) = true;
    FIELD(TemplateRef, mTabTemplate);         // for tabs that are made from data
    FIELD(WeakRef<SceneObject>, mLayouGrid);  // where they stand
    FIELD(int, mDefaultIndex) = 0;
    FIELD(bool, mLeavesHidden) = false;  // when the open one is no longer shown, the first that is opens
    DESCRIBED_END

    void SetStartTab(std::string_view id) { mStartTab = id; }  // opens in place of the default one, once
    void SelectTab(int index);
    void SelectTabByString(std::string_view id);  // the default one when there is none of that id
    void SelectDefaultTab();
    void InitTabsFromData(const std::vector<std::string>& paths);  // a tab each; its id is the path's last key
    void ReloadTabs(const std::vector<std::string>& paths);        // keeps those that are still wanted
    // When this disables the open one, the default one opens, or the first that can.
    void EnableTab(std::string_view id, bool enabled);
    Tab* GetTabByString(std::string_view id) const;
    Tab* GetSelectedTab() const;
    const std::vector<WeakRef<Tab>>& GetTabs() const { return mTabs; }
    void OnShow();  // its dialog is shown again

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

// Where tabs can be more than there is room for, the chosen one is brought to where it is seen.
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
