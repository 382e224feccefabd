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
    void WriteDefaults() const;  // writes idle queues into the data tree
    // The module takes the queue, also if another one holds it.
    void OnStartConstruction(ModuleController& module, const ProgressState& state, Text queue);
    void OnStopConstruction(ModuleController& module, Text queue);
    // The building that works on it; null when the queue is idle.
    ModuleController* GetCurrentBuildingModule(Text queue) const;
    // The work in the queue. If its building was damaged meanwhile, the building first repairs itself.
    Ref<ProgressWithCostProcess> WorkIn(Text queue) const;
    static std::string TagOfWorkIn(Text queue);  // the kind of work, such as "upgrade"; empty when the queue is idle
    // The place of the process that ends first: "/buildqueues.build.build".
    std::string GetShortestQueue() const;

    // A repair yard may repair a fleet beside its other work, but shows only one of the two. This makes it show the one
    // that `process` is about. Only the first call of a frame counts.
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
    Queue& Find(Text queue);  // makes the queue if it isn't there
    BaseController& mBase;
    std::vector<Queue> mCurrentBuildingModules;
    bool mActiveProcessUpdated = false;
};

}  // namespace qd
