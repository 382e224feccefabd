#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// What happens in a frame, in this order. In each phase the world does its own part first, then come the listeners.
enum class FramePhase {
    INPUT,              // what other threads handed over; then touches and keys, which the interface sees before the game
    FIRST_FRAME,        // `OnFirstFrame` of what was enabled since
    FRAME,              // `OnFrame`
    STEPS,              // timed steps that are due
    ANIMATORS,
    LATE_FRAME,         // `OnLateFrame`, then `OnFirstFrame` of what this frame made
    DESTRUCTION,        // what was told to `Destroy`
    CAMERAS,
    INTERFACE,
    FRAME_END,          // steps that wait for the whole picture; then it is shown
};

// The one scene and its frame: made first in `main` and in a test. Main thread.
class World {
public:
    World();
    ~World();                                           // destroys all that is in it
    World(const World&) = delete;
    static World& Current();

    // `world.During(FramePhase::CAMERAS).Add<&Renderer::Draw>(this);`
    Event<>& During(FramePhase phase) { return mPhases[static_cast<size_t>(phase)]; }
    void RunFrame();
    double Now() const { return mNow; }                 // seconds at the start of this frame, since the program started
    float FrameTime() const { return mFrameTime; }      // seconds since the last one
    int64_t FrameCount() const { return mFrameCount; }

    const std::vector<Ref<SceneObject>>& Roots() const { return mRoots; }
    SceneObject* Find(std::string_view name) const;     // the first of exactly this name, inactive ones too

private:
    friend class SceneObject;
    friend class Component;
    struct HookList {                                   // removed ones leave a gap until the next run
        void Add(Component& component, int Component::* place);
        void Remove(Component& component, int Component::* place);
        void Run(void (Component::*hook)(), int Component::* place, std::string_view name);
        std::vector<Component*> Items;
    };
    struct Steps {
        Ref<Component> Owner;                           // empty once they are stopped
        std::function<Wait()> Step;
        Wait Next;
        double Due = 0;
        int64_t Frame = 0;                              // in which it ran last
    };
    void Register(Component& component);
    void Unregister(Component& component);
    void RunFirstFrames();
    void RunSteps(bool atFrameEnd);
    void RunStep(Steps& steps);
    void RunDestructions();
    void Raise(FramePhase phase);

    std::array<Event<>, static_cast<size_t>(FramePhase::FRAME_END) + 1> mPhases;
    std::vector<Ref<SceneObject>> mRoots;
    std::vector<Component*> mChanging;                  // a stack: each change of activity works above those that caused it
    std::vector<WeakRef<Component>> mAwaitFirstFrame;
    HookList mFirstHooks, mFrameHooks, mFirstLateHooks, mLateHooks;
    std::vector<std::unique_ptr<Steps>> mSteps;
    std::vector<Ref<ZelObject>> mToDestroy;
    double mNow = 0;
    float mFrameTime = 0;
    int64_t mFrameCount = 0;
};

}  // namespace qd
