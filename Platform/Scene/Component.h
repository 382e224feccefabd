#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Base/Value.h"
#include <functional>
#include <typeinfo>

namespace qd {

class SceneObject;

// When a timed step wants to run again.
struct Wait {
    enum class Kind { DONE, FRAME, SECONDS } Until = Kind::DONE;
    double Time = 0;

    static Wait Done() { return {}; }
    static Wait NextFrame() { return {Kind::FRAME}; }
    static Wait Seconds(double seconds) { return {Kind::SECONDS, seconds}; }
};

// A part of a scene object, made by `SceneObject::Add` or by content, by name: constructor, described fields, then the
// hooks. Main thread. A hook may change, remove or destroy anything; what a hook throws is logged and stops there.
// Only classes that override `OnFrame` or `OnLateFrame` cost a frame anything.
class Component : public ZelObject {
    DESCRIBED(Component, ZelObject)
    FIELD(bool, m_Enabled) = true;
    DESCRIBED_END
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    static constexpr bool RUNS_FIRST = false;  // true: its frame hooks run before those of other classes

    SceneObject& Object() const {
        if (!mObject) ThrowEmpty<SceneObject>();
        return *mObject;
    }
    bool IsEnabled() const { return m_Enabled; }
    void SetEnabled(bool enabled);
    bool IsRunning() const { return mIsRunning; }  // enabled, and its object is active
    // Also true once `OnZelDestroy` has run, though the component may still be in the scene.
    virtual bool IsDisposed() const { return mIsZelDestroyed || GetObjectHeader()->IsDestroyed(); }

    // False when it has no such method, or is destroyed. `values` that the method doesn't take are left out.
    bool CallByName(std::string_view method, std::span<const Value> values = {});

    void Destroy();  // at the end of the frame
    void DestroyNow();

    // Runs the step now, and again whenever it asks for it, until it is done or the object is deactivated or destroyed.
    // The function itself keeps what it needs between two runs: `[this, count = 0]() mutable { ... }`.
    void RunSteps(std::function<Wait()> step);
    void StopSteps();  // ends all steps of this component

    template <class T> void MadeAs() {  // called by `New`
        mHasFirstFrame = !requires { requires std::same_as<decltype(&T::OnFirstFrame), void (Component::*)()>; };
        mHasFrame = !requires { requires std::same_as<decltype(&T::OnFrame), void (Component::*)()>; };
        mHasLateFrame = !requires { requires std::same_as<decltype(&T::OnLateFrame), void (Component::*)()>; };
        mRunsLater = !T::RUNS_FIRST;
    }

protected:
    Component() = default;
    ~Component() override;

    virtual void OnCreated() {}  // once, when its object is active for the first time
    virtual void OnEnabled() {}
    virtual void OnFirstFrame() {}  // once, before its first `OnFrame` and before it is drawn
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}  // after every `OnFrame`, timed step and animation
    virtual void OnDisabled() {}
    // Called while it runs, when its object or one above got another parent or another place among its siblings. An
    // override should only take note of that.
    virtual void OnPlaceInTreeChanged() {}
    // Lets go of what it holds, once, when the component, its object or one above is destroyed. An override calls the
    // base, first or last.
    virtual void OnZelDestroy() { mIsZelDestroyed = true; }
    // Reports what went wrong while `OnZelDestroy` ran. `key` names the place.
    virtual void ReportDestroyProblem(std::string_view key, std::string_view text) const;
    bool HasCalledZelDestroy() const { return mIsZelDestroyed; }
    void SafeZelDestroy();

private:
    friend class SceneObject;
    friend class World;
    void OnEngineDestroy();
    void TellOfDestruction();
    void Unlink();
    void CreateIfActive();
    void FollowActivity();
    template <class F> void Guard(std::string_view hook, F call) {
        try {
            call();
        } catch (...) {
            ReportThrown(hook);
        }
    }
    void ReportThrown(std::string_view hook) const;

    SceneObject* mObject = nullptr;
    int mFramePlace = -1, mLateFramePlace = -1;  // places in the world's lists of frame hooks
    bool mHasFirstFrame : 1 = true;
    bool mHasFrame : 1 = true;
    bool mHasLateFrame : 1 = true;
    bool mRunsLater : 1 = true;
    bool mIsCreated : 1 = false;
    bool mIsRunning : 1 = false;
    bool mHadFirstFrame : 1 = false;
    bool mHasSteps : 1 = false;
    bool mIsTold : 1 = false;  // was told that it will be destroyed; it doesn't run any more
    bool mIsBeingTold : 1 = false;
    bool mIsZelDestroyed : 1 = false;
    bool mKeepsObject : 1 = false;  // keeps its object once it is destroyed, so that `Object` can still be called
};

// A faster `dynamic_cast`, as components are looked for in each frame: remembers the answer for each class. Main
// thread.
template <class T> T* CastTo(Component* component) {
    if constexpr (std::derived_from<Component, T>) return component;
    constexpr size_t CLASSES = 32;  // how many classes the cache holds
    constexpr ptrdiff_t NONE = PTRDIFF_MIN;
    struct Answer {
        const std::type_info* Class;
        ptrdiff_t Way;  // the distance in memory from the component to its `T` part
    };
    static constinit Answer sAnswers[CLASSES] = {};
    if (!component) return nullptr;
    const std::type_info& type = typeid(*component);
    Answer& answer = sAnswers[reinterpret_cast<uintptr_t>(&type) / alignof(std::type_info) % CLASSES];
    if (answer.Class != &type) {
        const T* found = dynamic_cast<T*>(component);
        answer = {&type, found ? reinterpret_cast<const char*>(found) - reinterpret_cast<char*>(component) : NONE};
    }
    return answer.Way == NONE ? nullptr : reinterpret_cast<T*>(reinterpret_cast<char*>(component) + answer.Way);
}

}  // namespace qd
