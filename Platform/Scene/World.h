#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// The phases of a frame, in order. In each phase, the world does its own work first and then raises the phase's event.
enum class FramePhase {
    // functions posted by other threads, then touches and keys; the interface handles these before the game does
    INPUT,
    FIRST_FRAME,  // the `OnFirstFrame` of components that were enabled since the last frame
    FRAME,
    STEPS,  // the steps of `Component::RunSteps`
    ANIMATORS,
    LATE_FRAME,
    // The `OnFirstFrame` of components that were added in this frame, so that they are complete when they are drawn.
    // Then destroyed objects are removed.
    DESTRUCTION,
    CAMERAS,
    INTERFACE,
    FRAME_END,  // everything is drawn, and is shown after this
};

// The scene, and the loop that runs its frames. There is only one world. The program or a test must create it first.
// Main thread only.
class World {
public:
    World();
    ~World();  // destroys all objects in the scene
    World(const World&) = delete;
    static World& Current();

    // Returns the event that is raised in this phase of each frame.
    Event<>& During(FramePhase phase) { return mPhases[static_cast<size_t>(phase)]; }
    void RunFrame();
    double Now() const { return mNow; }  // when this frame began, in seconds since the program's start
    // In seconds, from the beginning of the last frame to the beginning of this one.
    double FrameTime() const { return mFrameTime; }
    int64_t FrameCount() const { return mFrameCount; }

    // Returns the first object with this name. Inactive objects are searched, too.
    SceneObject* Find(std::string_view name) const;

private:
    friend class SceneObject;
    friend class Component;
    // Components in the order in which they were added. A removed component leaves a gap until the next call of `Run`.
    template <int Component::* PLACE> struct HookList {
        void Add(Component& component);
        void Remove(Component& component);
        template <class F> void Run(F call);
        std::vector<Component*> Items;
        size_t Gaps = 0;
    };
    struct Steps {
        Component* Owner;  // null if the steps were stopped
        std::function<Wait()> Step;
        Wait Next;      // its `Time` is the time at which the step runs next
        int64_t Frame;  // the last frame in which the step ran
    };
    void Register(Component& component);
    void Unregister(Component& component);
    void StartSteps(Component& owner, std::function<Wait()> step);
    void StopSteps(Component& owner);
    void RunFirstFrames();
    void RunDueSteps();
    void RunStep(Steps& steps);
    void RunDestructions();
    void Raise(FramePhase phase);

    std::array<Event<>, static_cast<size_t>(FramePhase::FRAME_END) + 1> mPhases;
    std::vector<Ref<SceneObject>> mRoots;
    // The components for which `SceneObject::RunOnEach` is calling functions now. If one of these functions calls
    // `RunOnEach` again, the components of that call are added at the end.
    std::vector<Component*> mChanging;
    // In `mFrameHooks` and `mLateFrames`, index 0 is for components with `RUNS_FIRST`, and index 1 for all others.
    HookList<&Component::mFramePlace> mAwaitFirstFrame, mFrameHooks[2];
    HookList<&Component::mLateFramePlace> mLateFrames[2];
    std::vector<std::unique_ptr<Steps>> mSteps;
    std::vector<Ref<ZelObject>> mToDestroy;
    double mNow, mFrameTime = 0;
    int64_t mFrameCount = 0;
    bool mIsInFrame = false;
};

}  // namespace qd
