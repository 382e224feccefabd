#pragma once
#include <string>
#include <vector>

namespace qd {

class BaseQueueAgent;

// A row in the list of queues. It says what a queue is working on, what it could do, or why it can't do anything.
struct BuildQueueStatus {
    std::string Queue;
    std::string ModuleId;  // the building that works for this queue, or empty if there is none
    std::string Type;
    std::string Text;
    std::string Button;  // the label of the button, or empty if there is no button
    void (*Run)(const BuildQueueStatus& status) = nullptr;
    bool IsRunning = false;
};

// Returns a row for each queue that is working, or for which there is a suggestion or a problem. Queues without a
// building come last.
std::vector<BuildQueueStatus> ListBuildQueueStatus(const BaseQueueAgent& agent);

}  // namespace qd
