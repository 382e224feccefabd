#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Base/Value.h"
#include <functional>
#include <typeinfo>

namespace qd {

class SceneObject;

// When a step of `Component::RunSteps` runs again.
struct Wait {
    enum class Kind { DONE, FRAME, SECONDS } Until = Kind::DONE;
    double Time = 0;

    static Wait Done() { return {}; }
    static Wait NextFrame() { return {Kind::FRAME}; }
    static Wait Seconds(double seconds) { return {Kind::SECONDS, seconds}; }
};

// A part of a scene object, made by `SceneObject::Add` or loaded from a template file. The world calls its hooks, which
// are the virtual functions whose names begin with "On". Hooks may change or destroy any object. If a hook throws an
// exception, the exception is logged, and the game goes on. Main thread only.
class Component : public ZelObject {
    DESCRIBED(Component, ZelObject)
    FIELD(bool, m_Enabled) = true;
    DESCRIBED_END
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    // whether its `OnFrame` and `OnLateFrame` run before those of other classes
    static constexpr bool RUNS_FIRST = false;

    SceneObject& Object() const {
        if (!mObject) ThrowEmpty<SceneObject>();
        return *mObject;
    }
    bool IsEnabled() const { return m_Enabled; }
    void SetEnabled(bool enabled);
    bool IsRunning() const { return mIsRunning; }  // whether it is enabled and its object is active
    // Whether `OnZelDestroy` was called. The component may still be in the scene then.
    virtual bool IsDisposed() const { return mIsZelDestroyed || GetObjectHeader()->IsDestroyed(); }

    // Calls a method by its name. Returns false if there is no such method, or if the component is destroyed. Values
    // for which the method has no parameter are ignored.
    bool CallByName(std::string_view method, std::span<const Value> values = {});

    void Destroy();  // takes effect at the end of the frame
    void DestroyNow();

    // Calls `step` now. The `Wait` that `step` returns says when it is called again. This ends when `step` returns
    // DONE, or when the object is deactivated or destroyed.
    void RunSteps(std::function<Wait()> step);
    void StopSteps();  // ends everything that `RunSteps` has started for this component

    template <class T> void MadeAs() {  // called by `New`
        mHasFirstFrame = !requires { requires std::same_as<decltype(&T::OnFirstFrame), void (Component::*)()>; };
        mHasFrame = !requires { requires std::same_as<decltype(&T::OnFrame), void (Component::*)()>; };
        mHasLateFrame = !requires { requires std::same_as<decltype(&T::OnLateFrame), void (Component::*)()>; };
        mRunsLater = !T::RUNS_FIRST;
    }

protected:
    Component() = default;
    ~Component() override;

    virtual void OnCreated() {}  // called once, when its object becomes active for the first time
    virtual void OnEnabled() {}
    virtual void OnFirstFrame() {}  // called once, before the component's first `OnFrame` and before it is drawn
    virtual void OnFrame() {}
    // called in each frame, after the `OnFrame` of all components, the timed steps and the animations
    virtual void OnLateFrame() {}
    virtual void OnDisabled() {}
    // Called when the object or one of its ancestors has got another parent, or another position among its siblings.
    // Overrides should only store that this has happened.
    virtual void OnPlaceInTreeChanged() {}
    // Called once, when the component, its object or an ancestor is destroyed. Overrides release everything that the
    // component holds, and must also call the function of the base class, first or last.
    virtual void OnZelDestroy() { mIsZelDestroyed = true; }
    // Logs an error that has occurred in `OnZelDestroy`. `key` says where.
    virtual void ReportDestroyProblem(std::string_view key, std::string_view text) const;
    bool HasCalledZelDestroy() const { return mIsZelDestroyed; }
    void SafeZelDestroy();

private:
    friend class SceneObject;
    friend class World;
    void OnEngineDestroy();
    void CallOnZelDestroy();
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
    // positions in the world's lists of components with `OnFrame` and `OnLateFrame`
    int mFramePlace = -1, mLateFramePlace = -1;
    bool mHasFirstFrame : 1 = true;
    bool mHasFrame : 1 = true;
    bool mHasLateFrame : 1 = true;
    bool mRunsLater : 1 = true;
    bool mIsCreated : 1 = false;
    bool mIsRunning : 1 = false;
    bool mHadFirstFrame : 1 = false;
    bool mHasSteps : 1 = false;
    bool mIsTold : 1 = false;  // whether `CallOnZelDestroy` was called; after that, the component doesn't run any more
    bool mIsBeingTold : 1 = false;
    bool mIsZelDestroyed : 1 = false;
    // Whether `Object` can still be called after the component was destroyed.
    bool mKeepsObject : 1 = false;
};

// Does the same as `dynamic_cast`, but faster, since it remembers the result for each class. Components are searched in
// each frame. Main thread only.
template <class T> T* CastTo(Component* component) {
    if constexpr (std::derived_from<Component, T>) return component;
    constexpr size_t CLASSES = 32;  // how many classes the cache holds
    constexpr ptrdiff_t NONE = PTRDIFF_MIN;
    struct Answer {
        const std::type_info* Class;
        ptrdiff_t Way;  // the distance in bytes from the component to its base class `T`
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
