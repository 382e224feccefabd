#pragma once
#include "Lib/Engine/Script/ScriptInstance.h"

namespace qd {

// Tells once which of some named parts of the interface the player has pressed, counted from 0: a click there or on
// what is in it, or what the part offers scripts as its trigger. Parts may come later. Not while scripts are paused.
// Main thread.
class InputWatch : public Disposable {
public:
    InputWatch(const ScriptInstance& owner, std::string_view ids, Ref<CallWith<int>> onInput);
    void Dispose() override;
    bool FindTargets();  // those that have come by now; false when none is there
private:
    class Target : public Disposable {
    public:
        Target(InputWatch& watch, std::string_view id, int index) : mWatch(&watch), mId(id), mIndex(index) {}
        bool Find();
        void OnClicked(SceneObject* clicked);
        void OnTriggered() { mWatch->OnInput(mIndex); }
    private:
        WeakRef<InputWatch> mWatch;
        const std::string mId;
        const int mIndex;
        WeakRef<SceneObject> mObject;
        bool mHasTrigger = false;
    };
    void OnInput(int index);
    WeakRef<const ScriptInstance> mOwner;
    Ref<CallWith<int>> mOnInput;
    std::vector<Ref<Target>> mTargets;
};

}  // namespace qd
