#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// The phases of a frame, in their order. In each phase, the world does its own work first and then calls the listeners.
enum class FramePhase {
    INPUT,  // work that other threads have posted; then touches and keys, which the interface handles before the game
    FIRST_FRAME,  // `OnFirstFrame` of components that were enabled since the last frame
    FRAME,        // `OnFrame`
    STEPS,        // timed steps that are due
    ANIMATORS,
    LATE_FRAME,  // `OnLateFrame`
    // `OnFirstFrame` of components that were added in this frame, so that they are complete when drawn; then `Destroy`
    // takes effect
    DESTRUCTION,
    CAMERAS,
    INTERFACE,
    FRAME_END,  // the picture is complete and is then shown
};

// The scene and its frames. There is only one, and `main` or a test makes it first. Main thread.
class World {
public:
    World();
    ~World();  // destroys all objects in the scene
    World(const World&) = delete;
    static World& Current();

    // Returns a phase's event: `world.During(FramePhase::CAMERAS).Add<&Renderer::Draw>(this);`
    Event<>& During(FramePhase phase) { return mPhases[static_cast<size_t>(phase)]; }
    void RunFrame();
    double Now() const { return mNow; }  // seconds at the start of this frame, since the program started
    // Seconds from the start of the last frame to the start of this one.
    double FrameTime() const { return mFrameTime; }
    int64_t FrameCount() const { return mFrameCount; }

    // The first object with exactly this name, including inactive ones.
    SceneObject* Find(std::string_view name) const;

private:
    friend class SceneObject;
    friend class Component;
    // Components in the order in which they were added. A component that is removed leaves a gap, which the next run
    // closes.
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
        Wait Next;      // `Time`: when the step is due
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
    // A stack: when a hook causes another change, the components of that change are above those of the first.
    std::vector<Component*> mChanging;
    // `mFrames`: first the components with `RUNS_FIRST`, then the others.
    HookList<&Component::mFramePlace> mAwaitFirstFrame, mFrames[2];
    HookList<&Component::mLateFramePlace> mLateFrames[2];
    std::vector<std::unique_ptr<Steps>> mSteps;
    std::vector<Ref<ZelObject>> mToDestroy;  // scene objects and components
    double mNow, mFrameTime = 0;
    int64_t mFrameCount = 0;
    bool mIsInFrame = false;
};

}  // namespace qd
