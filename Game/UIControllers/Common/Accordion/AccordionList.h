#pragma once
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

class AccordionListManager;
class ScrollView;

// An entry: a title that can always be seen, and what is below it while it is open.
class AccordionListItem : public ZelBehaviour {
    DESCRIBED(AccordionListItem, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mContextPath);
    REQUIRED_FIELD(WeakRef<HeightTween>, mBGTweener);  // of the whole, from the title's height
    REQUIRED_FIELD(WeakRef<Widget>, mContent);
    FIELD(WeakRef<MultiStateButton>, mMenuItemButton);  // with looks "normal" and "open", or one
    FIELD(int, mBottomPadding) = 28;
    FIELD(bool, mInteractable) = true;  // else it never opens
    FIELD(std::string, mFilterType);    // none: it is always listed
    METHOD(OnListItemClicked);
    DESCRIBED_END
    // The name by which its list knows it: the last key of its path.
    const std::string& RawName() const { return mRawName; }
    const std::string& ContextPath() const { return mContextPath->Path(); }
    bool IsOpen() const { return mOpen; }
    void OnListItemClicked();
protected:
    void OnCreated() override;
    virtual void SetUpTab() {}  // called once it knows its path
private:
    friend class AccordionListManager;
    void SetOpen(bool isOpen);
    void OnTweenFinished() { mContent->Object().SetActive(mOpen); }
    WeakRef<AccordionListManager> mList;
    std::string mRawName;
    bool mOpen = false;
};

class AccordionListManager : public ZelBehaviour {
    DESCRIBED(AccordionListManager, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, mListItemTable);
    FIELD(TemplateRef, mListItemTemplate);
    FIELD(WeakRef<ScrollView>, mListScroller);  // brings an entry that opens into view
    FIELD(bool, mSingleSelection) = true;       // one is open at a time
    FIELD(std::string, mDefaultKey);            // the name of the one that is open at first
    DESCRIBED_END

    // Lists an entry for each path, in that order. When called again, entries that stay are kept as they are.
    void InitListFromData(const std::vector<std::string>& paths);
    AccordionListItem* AddListItem(std::string_view path);  // null when there is one of its name
    void SelectItem(std::string_view name);                 // opens it, or closes an open one
    void CloseCurrentSelected();                            // all that are open
    void FilterByType(std::string_view type);               // lists only these and those without a type; again: all
    AccordionListItem* GetItemByName(std::string_view name) const;
    AccordionListItem* GetSelectedItem() const;  // the first one that is open
    Event<AccordionListItem&> OnItemToggled;
protected:
    void OnFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<AccordionListManager>();
    std::vector<WeakRef<AccordionListItem>> mListItems;
    WeakRef<AccordionListItem> mShown;  // that should be in view while it opens
    std::string mFilter;
};

}  // namespace qd
