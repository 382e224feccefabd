#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// What happens in a frame, in this order. In each phase the world does its own part first, then come the listeners.
enum class FramePhase {
    // clang-format off
    INPUT,              // what other threads handed over; then touches and keys, which the interface sees before the game
    FIRST_FRAME,        // `OnFirstFrame` of what was enabled since
    FRAME,              // `OnFrame`
    STEPS,              // timed steps that are due
    ANIMATORS,
    LATE_FRAME,         // `OnLateFrame`
    DESTRUCTION,        // `OnFirstFrame` of what this frame made, so that it is complete when drawn; then what was told to `Destroy`
    CAMERAS,
    INTERFACE,
    FRAME_END,          // the whole picture is there; then it is shown
    // clang-format on
};

// The one scene and its frame: the first thing that `main` or a test makes. Main thread.
class World {
public:
    World();
    ~World();  // destroys all that is in it
    World(const World&) = delete;
    static World& Current();

    // `world.During(FramePhase::CAMERAS).Add<&Renderer::Draw>(this);`
    Event<>& During(FramePhase phase) { return mPhases[static_cast<size_t>(phase)]; }
    void RunFrame();
    double Now() const { return mNow; }              // seconds at the start of this frame, since the program started
    double FrameTime() const { return mFrameTime; }  // seconds since the start of the last one
    int64_t FrameCount() const { return mFrameCount; }

    SceneObject* Find(std::string_view name) const;  // the first of exactly this name, inactive ones too

private:
    friend class SceneObject;
    friend class Component;
    // Components in the order in which they came. One that leaves leaves a gap, which the next run closes.
    template <int Component::* PLACE> struct HookList {
        void Add(Component& component);
        void Remove(Component& component);
        template <class F> void Run(F call);
        std::vector<Component*> Items;
        size_t Gaps = 0;
    };
    struct Steps {
        Component* Owner;  // null once the steps are stopped
        std::function<Wait()> Step;
        Wait Next;      // `Time`: when the step is due
        int64_t Frame;  // the last frame in which it ran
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
    // A stack: when a hook causes another change, that one's components lie above those of the first.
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
