#pragma once
#include "Game/UIControllers/Common/Switches/SwitchGroup.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Tween.h"
#include <map>

namespace qd {

class SwitchCategoryManager;

// A section of a list with a title, which folds when that is clicked.
class SwitchCategory : public ZelBehaviour {
    DESCRIBED(SwitchCategory, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<SwitchGroup>, mSwitchGroup);
    FIELD(WeakRef<ContextLabelComponent>, mLabel);
    FIELD(WeakRef<MultiStateButton>, mCollapseButton);  // with looks "normal" and "collapsed"
    FIELD(WeakRef<HeightTween>, mCollapseTween);        // from the title's height; none: it doesn't fold
    METHOD(Collapse);
    DESCRIBED_END

    SwitchCategoryManager* List() const { return mList.Get(); }
    const std::string& CategoryId() const { return mCategoryId; }
    SwitchGroup& Group() const { return *mSwitchGroup; }
    bool Selected() const { return mSwitchGroup->GetSelectedSwitch() != nullptr; }
    bool Collapsed() const { return mCollapsed; }
    virtual void Collapse();  // or opens it again
    void SetTweenData();      // its height, after entries were hidden or shown
protected:
    virtual void Init() {}  // called once its id and title are set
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

// A list of sections, made as entries for them come. One entry of all is chosen.
class SwitchCategoryManager : public ZelBehaviour {
    DESCRIBED(SwitchCategoryManager, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<LayoutTable>, mSwitchList);
    FIELD(TemplateRef, mCategoryTemplate);
    FIELD(TemplateRef, mSwitchTemplate);  // of their entries; none: that of the section
    FIELD(WeakRef<DynamixZelTableSelectedItemAction>, mDetailsPanel);
    FIELD(WeakRef<Widget>, mWidth);  // whose width the sections get
    FIELD(bool, mSelectDefault) = true;
    DESCRIBED_END

    // Null when it is there already. The label is the section's title, "[/objects.frigate.name]"; none: its id.
    ContextSwitch* AddSwitch(std::string_view categoryId, std::string_view path, std::string_view label = {},
        ObjectController* controller = nullptr);
    void DataLoadComplete();  // after the last `AddSwitch`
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
