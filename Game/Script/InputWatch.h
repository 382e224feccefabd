#pragma once
#include "Lib/Engine/Script/ScriptInstance.h"

namespace qd {

// Waits until the player presses one of several named elements of the interface, and reports the index of that element
// once. The elements may appear later. While scripts are paused, presses don't count. Main thread.
class InputWatch : public Disposable {
public:
    InputWatch(const ScriptInstance& owner, std::string_view ids, Ref<CallWith<int>> onInput);
    void Dispose() override;
    bool FindTargets();  // looks for elements that have appeared; returns false if there are none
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
