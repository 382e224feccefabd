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

// The base's queues for work that takes long, such as construction and the four fields of research. Only one module can
// use a queue at a time. The data tree shows the queue at "buildqueues.NAME". Main thread.
class BuildQueues {
    using Text = std::string_view;
public:
    static constexpr Text BUILD_QUEUE = "buildqueues";

    explicit BuildQueues(BaseController& base);
    void WriteDefaults() const;  // writes idle queues into the data tree
    // Gives the queue to the module, even if another one uses it.
    void OnStartConstruction(ModuleController& module, const ProgressState& state, Text queue);
    void OnStopConstruction(ModuleController& module, Text queue);
    // The building that uses the queue; null: the queue is idle.
    ModuleController* GetCurrentBuildingModule(Text queue) const;
    // The work in the queue. A building that was damaged meanwhile repairs itself before it goes on with this work.
    Ref<ProgressWithCostProcess> WorkIn(Text queue) const;
    static std::string TagOfWorkIn(Text queue);  // the kind of work, such as "upgrade"; empty when the queue is idle
    // The path of the process that ends first: "/buildqueues.build.build".
    std::string GetShortestQueue() const;

    // The repair yard can repair a fleet and do other work at the same time, but shows only one of the two. This
    // function makes it show the work that `process` is about. Only the first call of a frame counts.
    void UpdateActiveProcessRedirect(const Context* process, bool forceBuilding);
    // Returns the module that uses the queue, and makes it show the queue's work. Orders to finish or cancel always
    // mean the work that the module shows.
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
