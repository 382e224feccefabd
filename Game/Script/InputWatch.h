#pragma once
#include "Lib/Engine/Script/ScriptInstance.h"

namespace qd {

// Waits until the player presses one of several named parts of the interface, and tells once which, counted from 0. A
// part may also have a trigger for scripts that counts as a press. Parts may appear later. While scripts are paused,
// nothing counts. Main thread.
class InputWatch : public Disposable {
public:
    InputWatch(const ScriptInstance& owner, std::string_view ids, Ref<CallWith<int>> onInput);
    void Dispose() override;
    bool FindTargets();  // looks for parts that have appeared; false when there is none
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
