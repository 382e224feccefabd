#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Base/Value.h"
#include <functional>
#include <typeinfo>

namespace qd {

class SceneObject;

// Says when a timed step runs again.
struct Wait {
    enum class Kind { DONE, FRAME, SECONDS } Until = Kind::DONE;
    double Time = 0;

    static Wait Done() { return {}; }
    static Wait NextFrame() { return {Kind::FRAME}; }
    static Wait Seconds(double seconds) { return {Kind::SECONDS, seconds}; }
};

// A part of a scene object. It is made by `SceneObject::Add`, or by content with its name. First comes the constructor,
// then the described fields are set, then the hooks are called. Main thread. A hook can change, remove or destroy any
// object. An error that a hook throws is logged and has no other effect. Only classes that override `OnFrame` or
// `OnLateFrame` take time in each frame.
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
    // Also true after `OnZelDestroy`, even if the component is still in the scene.
    virtual bool IsDisposed() const { return mIsZelDestroyed || GetObjectHeader()->IsDestroyed(); }

    // Calls a method by its name. Returns false if there is no such method, or if the component is destroyed. `values`
    // for which the method has no parameter are ignored.
    bool CallByName(std::string_view method, std::span<const Value> values = {});

    void Destroy();  // takes effect at the end of the frame
    void DestroyNow();

    // Runs the step now, and again whenever it asks for that, until it is done or the object is deactivated or
    // destroyed. The function itself can keep values between two runs: `[this, count = 0]() mutable { ... }`.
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

    virtual void OnCreated() {}  // called once, when its object is active for the first time
    virtual void OnEnabled() {}
    virtual void OnFirstFrame() {}  // called once, before the first `OnFrame` and before it is drawn
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}  // called after every `OnFrame`, timed step and animation
    virtual void OnDisabled() {}
    // Called while the component is running, when its object or an ancestor has got another parent or another place
    // among its siblings. An override should only take note of that.
    virtual void OnPlaceInTreeChanged() {}
    // Called once, when the component, its object or an ancestor is destroyed. It releases everything that the
    // component holds. An override must call the base class, first or last.
    virtual void OnZelDestroy() { mIsZelDestroyed = true; }
    // Logs a problem that has occurred during `OnZelDestroy`. `key` names the place.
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
    int mFramePlace = -1, mLateFramePlace = -1;  // indices in the world's lists of frame hooks
    bool mHasFirstFrame : 1 = true;
    bool mHasFrame : 1 = true;
    bool mHasLateFrame : 1 = true;
    bool mRunsLater : 1 = true;
    bool mIsCreated : 1 = false;
    bool mIsRunning : 1 = false;
    bool mHadFirstFrame : 1 = false;
    bool mHasSteps : 1 = false;
    bool mIsTold : 1 = false;  // whether it was told that it will be destroyed; it doesn't run any more
    bool mIsBeingTold : 1 = false;
    bool mIsZelDestroyed : 1 = false;
    // Whether it keeps its object after it was destroyed, so that `Object` can still be called.
    bool mKeepsObject : 1 = false;
};

// A faster `dynamic_cast`, since components are searched in each frame. It remembers the result for each class. Main
// thread.
template <class T> T* CastTo(Component* component) {
    if constexpr (std::derived_from<Component, T>) return component;
    constexpr size_t CLASSES = 32;  // how many classes the cache holds
    constexpr ptrdiff_t NONE = PTRDIFF_MIN;
    struct Answer {
        const std::type_info* Class;
        ptrdiff_t Way;  // the distance in memory from the start of the component to its `T` part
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
