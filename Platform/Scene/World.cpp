#include "Platform/Scene/World.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/MainThread.h"

namespace qd {

static World* sCurrent = nullptr;

World::World() : mNow(Clock::Seconds()) {
    if (sCurrent) throw std::logic_error("there is a world already");
    sCurrent = this;
}

World::~World() {
    while (!mRoots.empty()) mRoots.back()->DestroyNow();
    mToDestroy.clear();
    mSteps.clear();
    EndFrame();
    sCurrent = nullptr;
}

World& World::Current() {
    assert(MainThread::IsHere());
    if (!sCurrent) throw std::logic_error("there is no world yet");
    return *sCurrent;
}

SceneObject* World::Find(std::string_view name) const {
    SceneObject* found = nullptr;
    for (const Ref<SceneObject>& root : mRoots)
        if (root->VisitSubtree(
                Inactive::INCLUDE, [&](SceneObject& object) { return object.Name() == name && (found = &object); }))
            break;
    return found;
}

// ---- Lists of components with hooks ----

template <int Component::* PLACE> void World::HookList<PLACE>::Add(Component& component) {
    component.*PLACE = static_cast<int>(Items.size());
    Items.push_back(&component);
}

template <int Component::* PLACE> void World::HookList<PLACE>::Remove(Component& component) {
    if (component.*PLACE < 0) return;
    Items[static_cast<size_t>(component.*PLACE)] = nullptr;
    component.*PLACE = -1;
    ++Gaps;
}

template <int Component::* PLACE> template <class F> void World::HookList<PLACE>::Run(F call) {
    for (size_t i = 0, count = Items.size(); i < count; ++i)
        if (Items[i]) call(*Items[i]);
    if (Gaps == 0) return;
    std::erase(Items, nullptr);
    for (size_t i = 0; i < Items.size(); ++i) Items[i]->*PLACE = static_cast<int>(i);
    Gaps = 0;
}

void World::Register(Component& component) {
    if (!component.mHadFirstFrame) {
        if (component.mHasFirstFrame || component.mHasFrame || component.mHasLateFrame) mAwaitFirstFrame.Add(component);
        return;
    }
    if (component.mHasFrame) mFrameHooks[component.mRunsLater].Add(component);
    if (component.mHasLateFrame) mLateFrames[component.mRunsLater].Add(component);
}

void World::Unregister(Component& component) {
    (component.mHadFirstFrame ? mFrameHooks[component.mRunsLater] : mAwaitFirstFrame).Remove(component);
    mLateFrames[component.mRunsLater].Remove(component);
}

// ---- The frame ----

void World::RunFrame() {
    if (mIsInFrame) throw std::logic_error("a frame can't run within a frame");
    mIsInFrame = true;
    const double now = Clock::Seconds();
    mFrameTime = now - mNow;
    mNow = now;
    ++mFrameCount;

    MainThread::RunPosted();
    Raise(FramePhase::INPUT);
    RunFirstFrames();
    Raise(FramePhase::FIRST_FRAME);
    for (auto& list : mFrameHooks)
        list.Run([](Component& component) { component.Guard("OnFrame", [&] { component.OnFrame(); }); });
    Raise(FramePhase::FRAME);
    RunDueSteps();
    Raise(FramePhase::STEPS);
    Raise(FramePhase::ANIMATORS);
    for (auto& list : mLateFrames)
        list.Run([](Component& component) { component.Guard("OnLateFrame", [&] { component.OnLateFrame(); }); });
    Raise(FramePhase::LATE_FRAME);
    RunFirstFrames();
    RunDestructions();
    Raise(FramePhase::DESTRUCTION);
    Raise(FramePhase::CAMERAS);
    Raise(FramePhase::INTERFACE);
    Raise(FramePhase::FRAME_END);
    mIsInFrame = false;
    EndFrame();
}

void World::Raise(FramePhase phase) {
    try {
        During(phase).Raise();
    } catch (...) {
        Console::Caught("World." + std::string(EnumName(phase)));
    }
}

void World::RunFirstFrames() {
    auto& items = mAwaitFirstFrame.Items;  // this list may become longer during the loop
    const auto run = [this](Component* component) {
        if (!component) return;
        mAwaitFirstFrame.Remove(*component);
        component->mHadFirstFrame = true;
        Register(*component);
        component->Guard("OnFirstFrame", [&] { component->OnFirstFrame(); });
    };
    for (size_t i = 0, seen = 0; i < items.size(); ++i) {
        // Components with `RUNS_FIRST` come before all others, even if they were added during this loop.
        for (; seen < items.size(); ++seen)
            if (items[seen] && !items[seen]->mRunsLater) run(items[seen]);
        run(items[i]);
    }
    items.clear();
    mAwaitFirstFrame.Gaps = 0;
}

void World::RunDestructions() {
    for (size_t i = 0; i < mToDestroy.size(); ++i) {  // the list may become longer during the loop
        const Ref<ZelObject> object = std::move(mToDestroy[i]);
        if (auto* sceneObject = dynamic_cast<SceneObject*>(object.Get())) sceneObject->DestroyNow();
        else if (auto* component = dynamic_cast<Component*>(object.Get())) component->DestroyNow();
    }
    mToDestroy.clear();
}

// ---- Timed steps ----

void World::StartSteps(Component& owner, std::function<Wait()> step) {
    if (owner.mIsTold || !owner.Object().IsActiveInHierarchy()) {
        Console::Warning("Scene: " + owner.Object().Path() + " is inactive and starts no steps");
        return;
    }
    owner.mHasSteps = true;
    mSteps.push_back(std::make_unique<Steps>(Steps{&owner, std::move(step), {}, 0}));
    RunStep(*mSteps.back());
}

void World::StopSteps(Component& owner) {
    owner.mHasSteps = false;
    for (const auto& steps : mSteps)
        if (steps->Owner == &owner) steps->Owner = nullptr;
}

void World::RunStep(Steps& steps) {
    steps.Frame = mFrameCount;
    steps.Next = {};
    steps.Owner->Guard("RunSteps", [&] { steps.Next = steps.Step(); });
    if (steps.Next.Until == Wait::Kind::SECONDS) steps.Next.Time += mNow;
    if (steps.Next.Until == Wait::Kind::DONE) steps.Owner = nullptr;
}

void World::RunDueSteps() {
    constexpr double CLOCK_ERROR = 1e-6;  // without this, a rounding error could delay a step by one frame
    for (size_t i = 0, count = mSteps.size(); i < count; ++i) {
        Steps& steps = *mSteps[i];
        const bool isDue = steps.Frame != mFrameCount
            && (steps.Next.Until == Wait::Kind::FRAME || steps.Next.Time < mNow + CLOCK_ERROR);
        if (steps.Owner && isDue) RunStep(steps);
    }
    std::erase_if(mSteps, [](const auto& steps) { return !steps->Owner; });
}

}  // namespace qd
