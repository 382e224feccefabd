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

// The base's queues for work that takes long, such as construction and the four fields of research. Only one building
// at a time can use a queue. In the data tree, a queue is at "buildqueues.NAME". Main thread.
class BuildQueues {
    using Text = std::string_view;
public:
    static constexpr Text BUILD_QUEUE = "buildqueues";

    explicit BuildQueues(BaseController& base);
    void WriteDefaults() const;
    // Gives the queue to `module`, even if another building uses it.
    void OnStartConstruction(ModuleController& module, const ProgressState& state, Text queue);
    void OnStopConstruction(ModuleController& module, Text queue);
    // The building that uses the queue; null: the queue is idle.
    ModuleController* GetCurrentBuildingModule(Text queue) const;
    // The queue's current work; null: none. If a damaged building repairs itself first, this is the interrupted work.
    Ref<ProgressWithCostProcess> WorkIn(Text queue) const;
    // the kind of the queue's current work, such as "upgrade"; empty: the queue is idle
    static std::string TagOfWorkIn(Text queue);
    // The path of the work that ends first, whatever its queue is, such as "/buildqueues.build.build".
    std::string GetShortestQueue() const;

    // The repair yard can repair a fleet and build at the same time, but it shows the timer of only one work. This
    // function chooses which one, at most once a frame.
    void UpdateActiveProcessRedirect(const Context* process, bool forceBuilding);
    // Returns the building that uses the queue, and makes the building show this queue's work. The server finishes or
    // cancels whichever work a building shows.
    ModuleController* ShowWorkOf(Text queue);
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
