#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// Calls back when several pieces of work that run side by side are done. Each piece gets a stage of its own, and the
// call runs when the last stage is disposed. The code that starts the work keeps the first stage until each piece has
// its own. If a stage is dropped without being disposed, the call never runs. `IncrementReloadCount` cancels the calls
// of all work that began before. Main thread.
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
    void DisposeWithoutCalling() { End(RunsCall::NO); }  // the call doesn't run if this is the last stage

    static void IncrementReloadCount();                      // any thread
    static std::vector<MultiStageDebugInfo> GetDebugInfo();  // the stages that haven't ended yet
    static void LogDebugInfo();

    MultiStageCallback(Ref<RootCallback> owner, std::string_view debugName);
    ~MultiStageCallback() override;
private:
    enum class RunsCall { NO, YES };
    void End(RunsCall runsCall);
    Ref<RootCallback> mOwner;  // empty once the stage has ended
};

}  // namespace qd
