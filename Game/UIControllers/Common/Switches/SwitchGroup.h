#pragma once
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

class ObjectController;
class SwitchCategory;
class SwitchGroup;

// An entry: something in the data tree, perhaps with its object of the server. Those that show more derive from it.
class ContextSwitch : public ZelBehaviour {
    DESCRIBED(ContextSwitch, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<MultiStateButton>, mSelected);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mSwitchContextPath);
    FIELD(std::string, mSwitchId);  // none: the last key of its path
    METHOD(OnSwitchClicked);
    DESCRIBED_END

    const std::string& SwitchId() const { return mSwitchId; }
    const std::string& ContextPath() const { return mSwitchContextPath->Path(); }
    ObjectController* Controller() const { return mController.Get(); }
    SwitchGroup* Group() const { return mSwitchGroupManager.Get(); }
    int Index() const { return mIndex; }
    bool Selected() const { return mSelected->Selected(); }
    virtual void SelectSwitch(bool selected) { mSelected->SetSelected(selected); }
    void OpenTab(std::string_view id);  // another one of its group
    void OnSwitchClicked();
protected:
    virtual void Init() {}  // called once its path, controller and group are set
private:
    friend class SwitchGroup;
    void Join(SwitchGroup& group, std::string_view path, ObjectController* controller);
    WeakRef<SwitchGroup> mSwitchGroupManager;
    WeakRef<ObjectController> mController;
    int mIndex = -1;
    double mLastClickTime = -1;  // of the game's time
};

// Entries of which at most one is chosen. They lie below it in the template, or are made from data.
class SwitchGroup : public ZelBehaviour {
    DESCRIBED(SwitchGroup, ZelBehaviour)
public:
    FIELD(TemplateRef, mSwitchTemplate);
    FIELD(WeakRef<SceneObject>, mLayoutTable);                         // where they stand; none: its own object
    FIELD(WeakRef<DynamixZelTableSelectedItemAction>, mDetailsPanel);  // shows the chosen one
    FIELD(bool, mSelectDefaultTab) = true;                             // one is chosen at the beginning
    FIELD(std::string, mStartTab);                                     // its id; none: the default one
    FIELD(int, mDefaultIndex) = 0;
    FIELD(WeakRef<Widget>, mWidth);  // that the entries share; none: each has its own
    FIELD(int, mItemWidth) = 0;      // in as many columns as fit; 0: in one
    DESCRIBED_END

    // Lists these in this order. When called again, the rows of entries that stay are kept, and the choice begins anew.
    void InitSwitchesFromData(const std::vector<std::string>& paths);
    void InitSwitchesFromControllers(const std::vector<Ref<ObjectController>>& controllers);
    // One more, or null when it is there already. Call `AllSwitchesAdded` after the last one.
    virtual ContextSwitch* AddSwitch(std::string_view path, ObjectController* controller = nullptr);
    void AllSwitchesAdded();
    // gives them their width; answers the height of all that are shown
    int FitEntries();

    void SelectSwitch(int index);                    // as if the player had clicked it; nothing outside the list
    void SelectSwitchByString(std::string_view id);  // the default one when there is none of that id
    void SelectDefaultSwitch();
    void Deselect();
    ContextSwitch* GetSelectedSwitch() const { return At(mSelectedTabIndex); }
    ContextSwitch* GetSwitchByString(std::string_view id) const;
    void EnableSwitch(std::string_view id, bool enabled);
    const std::vector<WeakRef<ContextSwitch>>& Switches() const { return mSwitches; }
    SceneObject& Table() const { return mLayoutTable ? *mLayoutTable : Object(); }
    SwitchCategory* Category() const { return mCategory.Get(); }

    Event<ContextSwitch&> OnSwitchClicked;        // it is chosen now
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
