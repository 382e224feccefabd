/*
 * Tracks the unfinished stages of each callback. A stage adds itself to its `RootCallback` when
 * constructed, and `End` takes it off; the last one to go removes the root from `All` and may run
 * the callback. A stage destroyed without `End` reports itself as lost, which drops the callback.
 * Each root remembers the reload count from its creation, and a different count at the end means
 * that the callback is only logged.
 */
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Core/Logger.h"

namespace qd {

static constexpr Logger stageLog = Log::GetLoggerForClass<MultiStageCallback>();
// Atomic, since `IncrementReloadCount` may come from any thread while the main thread reads it.
static std::atomic<int> sReloadCount = 0;

// Knows which stages aren't done yet, and runs the callback after the last one.
class MultiStageCallback::RootCallback : public ZelObject {
public:
    RootCallback(Ref<Call> callback, std::string_view debugName)
        : mCallOnComplete(std::move(callback)), mDebugName(debugName), mReloadCount(sReloadCount) {
        stageLog.Trace("RootCallback DebugName: ", mDebugName, ", ReloadCount: ", mReloadCount);
    }

    // Never deleted, so the list remains usable while other static objects are destroyed at exit.
    static std::vector<Ref<RootCallback>>& All() {
        static auto* all = new std::vector<Ref<RootCallback>>;
        return *all;
    }

    void AddCall(const MultiStageCallback* child, std::string_view debugName) {
        mChildren.emplace_back(child, debugName);
    }

    void OnStageCompleted(const MultiStageCallback* child, RunsCall runsCall) {
        std::erase_if(mChildren, [&](const auto& entry) { return entry.first == child; });
        // With a first stage and two tasks, the third `End` gets past this line. If the first
        // stage ended before any task had its own, the list would be empty here and the callback
        // would run too early.
        if (!mChildren.empty()) return;
        std::erase(All(), Ref(this));
        const Ref<Call> call = std::exchange(mCallOnComplete, nullptr);
        // Only the last stage's `runsCall` counts; a `NO` from an earlier one has no effect.
        if (!call || runsCall == RunsCall::NO) return;
        if (mReloadCount == sReloadCount) call->Process();
        else
            stageLog.Warn("Multi stage callback completed: ", mDebugName,
                " but loadCount does not equal expected value. Expected: ", sReloadCount.load(), " but got ",
                mReloadCount);
    }

    void OnStageLost(const MultiStageCallback* child) {
        auto lost = std::ranges::find(mChildren, child, &Child::first);
        stageLog.Warn("Stage was dropped without being ended: ", lost->second, ", root call: ", mDebugName);
        // The entry stays, without its pointer. The list can then never become empty, the name
        // still shows in `GetDebugInfo`, and a later stage at the same address isn't mistaken for
        // this one.
        lost->first = nullptr;
        mCallOnComplete = nullptr;
    }

    MultiStageDebugInfo DebugInfo() const {
        MultiStageDebugInfo info{mDebugName, {}};
        for (const auto& [stage, name] : mChildren) info.Children.push_back(name);
        return info;
    }
private:
    using Child = std::pair<const MultiStageCallback*, std::string>;
    Ref<Call> mCallOnComplete;
    std::string mDebugName;
    std::vector<Child> mChildren;
    int mReloadCount;
};

Ref<MultiStageCallback> MultiStageCallback::Create(std::string_view debugName, Ref<Call> callback) {
    auto root = New<RootCallback>(std::move(callback), debugName);
    RootCallback::All().push_back(root);
    return New<MultiStageCallback>(std::move(root), "root");
}

// Call this before the stage is disposed: `End` clears `mOwner`, which the new stage's constructor
// dereferences.
Ref<MultiStageCallback> MultiStageCallback::CreateChildCall(std::string_view debugName) {
    return New<MultiStageCallback>(mOwner, debugName);
}

MultiStageCallback::MultiStageCallback(Ref<RootCallback> owner, std::string_view debugName) : mOwner(std::move(owner)) {
    mOwner->AddCall(this, debugName);
}

MultiStageCallback::~MultiStageCallback() {
    if (mOwner) mOwner->OnStageLost(this);
}

void MultiStageCallback::End(RunsCall runsCall) {
    Disposable::Dispose();
    // Clearing `mOwner` makes a second `End` skip this step and keeps the destructor from
    // reporting a loss. The local `owner` keeps the root alive after it leaves `All`.
    if (Ref<RootCallback> owner = std::exchange(mOwner, nullptr)) owner->OnStageCompleted(this, runsCall);
}

void MultiStageCallback::IncrementReloadCount() {
    stageLog.Trace("IncrementReloadCount");
    ++sReloadCount;
}

std::vector<MultiStageCallback::MultiStageDebugInfo> MultiStageCallback::GetDebugInfo() {
    std::vector<MultiStageDebugInfo> infos;
    for (const auto& root : RootCallback::All()) infos.push_back(root->DebugInfo());
    return infos;
}

void MultiStageCallback::LogDebugInfo() {
    const auto infos = GetDebugInfo();
    stageLog.Info("Root calls pending: ", infos.size());
    for (const auto& info : infos) {
        stageLog.Info("Root call [", info.RootCallName, "] Children(", info.Children.size(), "):");
        for (const auto& child : info.Children) stageLog.Info("\t", child);
    }
}

}  // namespace qd
