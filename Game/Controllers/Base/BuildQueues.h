#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Object.h"
#include <span>
#include <string>
#include <vector>

namespace qd {

class BaseController;
class Context;
class ModuleController;
class ProgressState;
class ProgressWithCostProcess;

// The base's queues of long works, such as construction and the four fields of research. One module at most holds each;
// the data tree shows it at "buildqueues.NAME". Main thread.
class BuildQueues {
    using Text = std::string_view;
public:
    static constexpr Text BUILD_QUEUE = "buildqueues";

    explicit BuildQueues(BaseController& base);
    void WriteDefaults() const;  // into the data tree, for those that are idle
    // whoever held the queue loses it
    void OnStartConstruction(ModuleController& module, const ProgressState& state, Text queue);
    void OnStopConstruction(ModuleController& module, Text queue);
    ModuleController* GetCurrentBuildingModule(Text queue) const;  // null when it is idle
    // The work in the queue. If its building was damaged meanwhile, that is busy with its own repair first.
    Ref<ProgressWithCostProcess> WorkIn(Text queue) const;
    static std::string TagOfWorkIn(Text queue);  // "upgrade"; empty when it is idle
    // the place of the process that ends first: "/buildqueues.build.build"
    std::string GetShortestQueue() const;

    // A repair yard may repair a fleet beside its other work, and shows one of the two. Leads it to the one that
    // `process` is about; the first call of a frame counts.
    void UpdateActiveProcessRedirect(const Context* process, bool forceBuilding);
    // Returns the module that holds the queue, and makes it show the queue's work, so that finishing or cancelling what
    // the module shows means that work.
    ModuleController* TurnTo(Text queue);
    void Update() { mActiveProcessUpdated = false; }

private:
    static constexpr Logger log = Log::GetLoggerForClass<BuildQueues>();
    struct Queue {
        std::string Name;
        WeakRef<ModuleController> Holder;
        WeakRef<ProgressWithCostProcess> Work;
    };
    static void CreateDefaultQueueContext(Text queue);
    Queue& Find(Text queue);  // made when it is new
    BaseController& mBase;
    std::vector<Queue> mCurrentBuildingModules;
    bool mActiveProcessUpdated = false;
};

}  // namespace qd
