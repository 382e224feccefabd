#pragma once
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

class ObjectController;
class SwitchCategory;
class SwitchGroup;

// An entry of a `SwitchGroup`. It shows an object of the data tree, and may have that object's controller. Entries with
// code of their own derive from this class.
class ContextSwitch : public ZelBehaviour {
    DESCRIBED(ContextSwitch, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<MultiStateButton>, mSelected);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mSwitchContextPath);
    FIELD(std::string, mSwitchId);  // the entry's id; if empty, the last key of its path
    METHOD(OnSwitchClicked);
    DESCRIBED_END

    const std::string& SwitchId() const { return mSwitchId; }
    const std::string& ContextPath() const { return mSwitchContextPath->Path(); }
    ObjectController* Controller() const { return mController.Get(); }
    SwitchGroup* Group() const { return mSwitchGroupManager.Get(); }
    int Index() const { return mIndex; }
    bool Selected() const { return mSelected->Selected(); }
    virtual void SelectSwitch(bool selected) { mSelected->SetSelected(selected); }
    void OpenTab(std::string_view id);  // chooses another entry of the group
    void OnSwitchClicked();
protected:
    virtual void Init() {}  // called once the entry's path, controller and group are set
private:
    friend class SwitchGroup;
    void Join(SwitchGroup& group, std::string_view path, ObjectController* controller);
    WeakRef<SwitchGroup> mSwitchGroupManager;
    WeakRef<ObjectController> mController;
    int mIndex = -1;
    double mLastClickTime = -1;  // in seconds of the game's time, to find double clicks
};

// A group of entries of which at most one is chosen. It consists of the entries below it in the template, or of entries
// that are made from data.
class SwitchGroup : public ZelBehaviour {
    DESCRIBED(SwitchGroup, ZelBehaviour)
public:
    FIELD(TemplateRef, mSwitchTemplate);
    FIELD(WeakRef<SceneObject>, mLayoutTable);  // the entries' parent; if not set, its own object
    FIELD(WeakRef<DynamixZelTableSelectedItemAction>, mDetailsPanel);  // shows the chosen entry
    FIELD(bool, mSelectDefaultTab) = true;                             // an entry is chosen at the beginning
    FIELD(std::string, mStartTab);  // the id of that entry; if empty, `mDefaultIndex` is used
    FIELD(int, mDefaultIndex) = 0;
    FIELD(WeakRef<Widget>, mWidth);  // the entries share this widget's width; if not set, each has its own
    FIELD(int, mItemWidth) = 0;      // the width of a column; the entries get as many columns as fit; 0: one column
    DESCRIBED_END

    // Shows an entry for each path or controller, in this order. Entries that exist already keep their rows. The
    // default entry is chosen.
    void InitSwitchesFromData(const std::vector<std::string>& paths);
    void InitSwitchesFromControllers(const std::vector<Ref<ObjectController>>& controllers);
    // Adds an entry. Null if it is there already. Call `AllSwitchesAdded` after the last one.
    virtual ContextSwitch* AddSwitch(std::string_view path, ObjectController* controller = nullptr);
    void AllSwitchesAdded();
    // Gives the entries their width, and returns the height of all visible ones.
    int FitEntries();

    void SelectSwitch(int index);                    // has the same effect as a click on that entry
    void SelectSwitchByString(std::string_view id);  // chooses the default entry if no entry has this id
    void SelectDefaultSwitch();
    void Deselect();
    ContextSwitch* GetSelectedSwitch() const { return At(mSelectedTabIndex); }
    ContextSwitch* GetSwitchByString(std::string_view id) const;
    void EnableSwitch(std::string_view id, bool enabled);
    const std::vector<WeakRef<ContextSwitch>>& Switches() const { return mSwitches; }
    SceneObject& Table() const { return mLayoutTable ? *mLayoutTable : Object(); }
    SwitchCategory* Category() const { return mCategory.Get(); }

    Event<ContextSwitch&> OnSwitchClicked;        // this entry has been chosen
    Event<ContextSwitch&> OnSwitchDoubleClicked;  // its first click has raised `OnSwitchClicked`
protected:
    void OnFirstFrame() override;
private:
    friend class ContextSwitch;
    friend class SwitchCategory;
    static constexpr Logger log = Log::GetLoggerForClass<SwitchGroup>();
    void Init();
    void Clicked(ContextSwitch& clicked, bool isDouble);
    void Choose(int index);
    template <class Items> void Rebuild(const Items& items);
    ContextSwitch* At(int index) const {
        return index >= 0 && index < std::ssize(mSwitches) ? mSwitches[static_cast<size_t>(index)].Get() : nullptr;
    }
    ContextSwitch* FindPath(std::string_view path) const;
    std::vector<WeakRef<ContextSwitch>> mSwitches;
    WeakRef<SwitchCategory> mCategory;
    int mSelectedTabIndex = -1;
    bool mInitialised = false;
};

}  // namespace qd
