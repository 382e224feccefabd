#pragma once
#include "Game/UIControllers/Common/Switches/SwitchGroup.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Tween.h"
#include <map>

namespace qd {

class SwitchCategoryManager;

// A section of a list. A click on its title closes or opens the section.
class SwitchCategory : public ZelBehaviour {
    DESCRIBED(SwitchCategory, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<SwitchGroup>, mSwitchGroup);
    FIELD(WeakRef<ContextLabelComponent>, mLabel);
    FIELD(WeakRef<MultiStateButton>, mCollapseButton);  // has the states "normal" and "collapsed"
    // Changes the section's height. If this tween isn't set, the section is always open.
    FIELD(WeakRef<HeightTween>, mCollapseTween);
    METHOD(Collapse);
    DESCRIBED_END

    SwitchCategoryManager* List() const { return mList.Get(); }
    const std::string& CategoryId() const { return mCategoryId; }
    SwitchGroup& Group() const { return *mSwitchGroup; }
    bool Selected() const { return mSwitchGroup->GetSelectedSwitch() != nullptr; }
    bool Collapsed() const { return mCollapsed; }
    virtual void Collapse();  // closes or opens the section
    void SetTweenData();      // call this after entries were hidden or shown, to fit the section's height
protected:
    virtual void Init() {}  // called when the section has its id and title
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

// A list with sections. The player chooses one entry in the whole list.
class SwitchCategoryManager : public ZelBehaviour {
    DESCRIBED(SwitchCategoryManager, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<LayoutTable>, mSwitchList);
    FIELD(TemplateRef, mCategoryTemplate);
    FIELD(TemplateRef, mSwitchTemplate);  // the template for entries; if not set, each section uses its own
    FIELD(WeakRef<DynamixZelTableSelectedItemAction>, mDetailsPanel);
    FIELD(WeakRef<Widget>, mWidth);  // all sections become as wide as this widget
    FIELD(bool, mSelectDefault) = true;
    DESCRIBED_END

    // Adds an entry to a section, and adds the section if needed. Returns null if the entry exists already. `label` is
    // the title of the section, such as "[/objects.frigate.name]". If it is empty, the title is the section's id.
    ContextSwitch* AddSwitch(std::string_view categoryId, std::string_view path, std::string_view label = {},
        ObjectController* controller = nullptr);
    void DataLoadComplete();  // call this after the last `AddSwitch`
    SwitchCategory* GetCategory(std::string_view id) const;
    ContextSwitch* GetSwitch(std::string_view categoryId, std::string_view id) const;
    ContextSwitch* GetSelectedSwitch() const;
    virtual void DeselectAll();

    Event<ContextSwitch&> OnSwitchClicked;
    Event<ContextSwitch&> OnSwitchDoubleClicked;
protected:
    // Called for each new section. Sections are sorted by the names of their objects, which a subclass can set here.
    virtual void SortCategories(SwitchCategory&, ContextSwitch& /*its first entry*/) {}
    virtual void SelectDefault();
private:
    void Clicked(ContextSwitch& clicked) { OnSwitchClicked.Raise(clicked); }
    void DoubleClicked(ContextSwitch& clicked) { OnSwitchDoubleClicked.Raise(clicked); }
    SwitchCategory* CreateCategory(std::string_view id, std::string_view label);
    std::map<std::string, WeakRef<SwitchCategory>, std::less<>> mSwitchCategories;
};

}  // namespace qd
