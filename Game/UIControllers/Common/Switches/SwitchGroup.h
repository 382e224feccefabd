#pragma once
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

class ObjectController;
class SwitchCategory;
class SwitchGroup;

// An entry of a `SwitchGroup`. It shows a node of the data tree, and may have the controller that belongs to this node.
class ContextSwitch : public ZelBehaviour {
    DESCRIBED(ContextSwitch, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<MultiStateButton>, mSelected);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mSwitchContextPath);
    FIELD(std::string, mSwitchId);  // if empty, the last key of the entry's path is used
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
    virtual void Init() {}  // called when the entry has its path, its controller and its group
private:
    friend class SwitchGroup;
    void Join(SwitchGroup& group, std::string_view path, ObjectController* controller);
    WeakRef<SwitchGroup> mSwitchGroupManager;
    WeakRef<ObjectController> mController;
    int mIndex = -1;
    double mLastClickTime = -1;
};

// A group of entries of which at most one is chosen. The entries are in the template below this component, or are made
// from data.
class SwitchGroup : public ZelBehaviour {
    DESCRIBED(SwitchGroup, ZelBehaviour)
public:
    FIELD(TemplateRef, mSwitchTemplate);
    FIELD(WeakRef<SceneObject>, mLayoutTable);  // the parent of the entries; if not set, the group's own object
    FIELD(WeakRef<DynamixZelTableSelectedItemAction>, mDetailsPanel);
    FIELD(bool, mSelectDefaultTab) = true;
    FIELD(std::string, mStartTab);  // the id of the entry that is chosen first; if empty, `mDefaultIndex` is used
    FIELD(int, mDefaultIndex) = 0;
    // the entries divide this widget's width among them; if not set, each entry keeps its own width
    FIELD(WeakRef<Widget>, mWidth);
    FIELD(int, mItemWidth) = 0;  // the least width of a column; 0 means one column
    DESCRIBED_END

    // Shows an entry for each path or controller, in the given order, and chooses the default entry.
    void InitSwitchesFromData(const std::vector<std::string>& paths);
    void InitSwitchesFromControllers(const std::vector<Ref<ObjectController>>& controllers);
    // Adds an entry. Returns null if it exists already. Call `AllSwitchesAdded` after the last entry.
    virtual ContextSwitch* AddSwitch(std::string_view path, ObjectController* controller = nullptr);
    void AllSwitchesAdded();
    // Sets the width of the entries, and returns the height of all visible ones together.
    int FitEntries();

    void SelectSwitch(int index);                    // like a click on the entry
    void SelectSwitchByString(std::string_view id);  // chooses the default entry if no entry has this id
    void SelectDefaultSwitch();
    void Deselect();
    ContextSwitch* GetSelectedSwitch() const { return At(mSelectedTabIndex); }
    ContextSwitch* GetSwitchByString(std::string_view id) const;
    void EnableSwitch(std::string_view id, bool enabled);
    const std::vector<WeakRef<ContextSwitch>>& Switches() const { return mSwitches; }
    SceneObject& Table() const { return mLayoutTable ? *mLayoutTable : Object(); }
    SwitchCategory* Category() const { return mCategory.Get(); }

    Event<ContextSwitch&> OnSwitchClicked;
    // raised for the second click; the first one has already raised `OnSwitchClicked`
    Event<ContextSwitch&> OnSwitchDoubleClicked;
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
    ContextSwitch* FindSwitchByPath(std::string_view path) const;
    std::vector<WeakRef<ContextSwitch>> mSwitches;
    WeakRef<SwitchCategory> mCategory;
    int mSelectedTabIndex = -1;
    bool mInitialised = false;
};

}  // namespace qd
