#pragma once
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

class AccordionListManager;
class ScrollView;

// An entry of the list: a title that is always visible, and a part below it that is visible while the entry is open.
class AccordionListItem : public ZelBehaviour {
    DESCRIBED(AccordionListItem, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mContextPath);
    // changes the height of the entry when it opens or closes; a closed entry is as high as its title
    REQUIRED_FIELD(WeakRef<HeightTween>, mBGTweener);
    REQUIRED_FIELD(WeakRef<Widget>, mContent);
    FIELD(WeakRef<MultiStateButton>, mMenuItemButton);  // has the states "normal" and "open", or only one state
    FIELD(int, mBottomPadding) = 28;
    FIELD(bool, mInteractable) = true;  // false: the entry never opens
    FIELD(std::string, mFilterType);    // if empty, the entry is listed with any filter
    METHOD(OnListItemClicked);
    DESCRIBED_END
    // the last key of the entry's path
    const std::string& RawName() const { return mRawName; }
    const std::string& ContextPath() const { return mContextPath->Path(); }
    bool IsOpen() const { return mOpen; }
    void OnListItemClicked();
protected:
    void OnCreated() override;
    virtual void SetUpTab() {}  // called when the entry has got its path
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
    FIELD(WeakRef<ScrollView>, mListScroller);
    FIELD(bool, mSingleSelection) = true;
    FIELD(std::string, mDefaultKey);
    DESCRIBED_END

    // Makes an entry for each path, in the given order. Existing entries are kept.
    void InitListFromData(const std::vector<std::string>& paths);
    // returns null if the list has an entry with this name already
    AccordionListItem* AddListItem(std::string_view path);
    void SelectItem(std::string_view name);  // opens the entry, or closes it if it is open
    void CloseCurrentSelected();
    // Shows only the entries of this type and those without a type. A second call with the same type shows all entries.
    void FilterByType(std::string_view type);
    AccordionListItem* GetItemByName(std::string_view name) const;
    AccordionListItem* GetSelectedItem() const;  // the first entry that is open
    Event<AccordionListItem&> OnItemToggled;
protected:
    void OnFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<AccordionListManager>();
    std::vector<WeakRef<AccordionListItem>> mListItems;
    WeakRef<AccordionListItem> mShown;  // the entry that is opening; the list scrolls so that it stays visible
    std::string mFilter;
};

}  // namespace qd
