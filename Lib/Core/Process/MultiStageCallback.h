#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// Runs a callback when several tasks are done. Each task has a stage, which it disposes when it is done:
// - `Create` returns a first stage, which belongs to no task.
// - `CreateChildCall` returns a stage for a task. Call it once for each task.
// - Dispose the first stage when all tasks have theirs.
//
// If a stage is destroyed without being disposed, the callback never runs. `IncrementReloadCount` cancels all callbacks
// that haven't run yet. Main thread.
class MultiStageCallback : public Disposable {
    class RootCallback;
public:
    struct MultiStageDebugInfo {
        std::string RootCallName;
        std::vector<std::string> Children;
    };

    static Ref<MultiStageCallback> Create(std::string_view debugName, Ref<Call> callback);
    Ref<MultiStageCallback> CreateChildCall(std::string_view debugName);
    void Dispose() override { End(RunsCall::YES); }
    // marks the task as done; if it is the last one, the callback doesn't run
    void DisposeWithoutCalling() { End(RunsCall::NO); }

    static void IncrementReloadCount();                      // any thread may call this
    static std::vector<MultiStageDebugInfo> GetDebugInfo();  // the stages that haven't been disposed
    static void LogDebugInfo();

    MultiStageCallback(Ref<RootCallback> owner, std::string_view debugName);
    ~MultiStageCallback() override;
private:
    enum class RunsCall { NO, YES };
    void End(RunsCall runsCall);
    Ref<RootCallback> mOwner;  // null once the stage has been disposed
};

}  // namespace qd
