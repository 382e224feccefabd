#pragma once
#include "Game/UIControllers/Common/Switches/SwitchGroup.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Tween.h"
#include <map>

namespace qd {

class SwitchCategoryManager;

// A section of a list. A click on its title folds the section, or opens it again.
class SwitchCategory : public ZelBehaviour {
    DESCRIBED(SwitchCategory, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<SwitchGroup>, mSwitchGroup);
    FIELD(WeakRef<ContextLabelComponent>, mLabel);
    FIELD(WeakRef<MultiStateButton>, mCollapseButton);  // has the states "normal" and "collapsed"
    // Changes the section's height between that of its title and that of the open section. Without this tween, the
    // section can't be folded.
    FIELD(WeakRef<HeightTween>, mCollapseTween);
    METHOD(Collapse);
    DESCRIBED_END

    SwitchCategoryManager* List() const { return mList.Get(); }
    const std::string& CategoryId() const { return mCategoryId; }
    SwitchGroup& Group() const { return *mSwitchGroup; }
    bool Selected() const { return mSwitchGroup->GetSelectedSwitch() != nullptr; }
    bool Collapsed() const { return mCollapsed; }
    virtual void Collapse();  // folds the section, or opens it again
    void SetTweenData();      // call it after entries were hidden or shown, as the height changes
protected:
    virtual void Init() {}  // called once the section's id and title are set
private:
    friend class SwitchGroup;
    friend class SwitchCategoryManager;
    void Join(SwitchCategoryManager& list, std::string_view id, std::string_view label);
    void OnTweenFinished();
    void TakeWidth();
    WeakRef<SwitchCategoryManager> mList;
    std::string mCategoryId;
    bool mCollapsed = false;
};

// A list of sections. Only one entry in the whole list is chosen.
class SwitchCategoryManager : public ZelBehaviour {
    DESCRIBED(SwitchCategoryManager, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<LayoutTable>, mSwitchList);
    FIELD(TemplateRef, mCategoryTemplate);
    FIELD(TemplateRef, mSwitchTemplate);  // for the entries; if not set, the section's own is used
    FIELD(WeakRef<DynamixZelTableSelectedItemAction>, mDetailsPanel);
    FIELD(WeakRef<Widget>, mWidth);  // the sections get this widget's width
    FIELD(bool, mSelectDefault) = true;
    DESCRIBED_END

    // Adds an entry, and its section if there is none with this id yet. Returns null if the entry exists already. The
    // label is the section's title, such as "[/objects.frigate.name]". Without a label, the title is the section's id.
    ContextSwitch* AddSwitch(std::string_view categoryId, std::string_view path, std::string_view label = {},
        ObjectController* controller = nullptr);
    void DataLoadComplete();  // call it after the last `AddSwitch`
    SwitchCategory* GetCategory(std::string_view id) const;
    ContextSwitch* GetSwitch(std::string_view categoryId, std::string_view id) const;
    ContextSwitch* GetSelectedSwitch() const;
    virtual void DeselectAll();

    Event<ContextSwitch&> OnSwitchClicked;
    Event<ContextSwitch&> OnSwitchDoubleClicked;
protected:
    // called for a new section: may give its object a name to be sorted by
    virtual void SortCategories(SwitchCategory&, ContextSwitch& /*its first entry*/) {}
    virtual void SelectDefault();  // the default entry of the first section
private:
    void Clicked(ContextSwitch& clicked) { OnSwitchClicked.Raise(clicked); }
    void DoubleClicked(ContextSwitch& clicked) { OnSwitchDoubleClicked.Raise(clicked); }
    SwitchCategory* CreateCategory(std::string_view id, std::string_view label);
    std::map<std::string, WeakRef<SwitchCategory>, std::less<>> mSwitchCategories;
};

}  // namespace qd
