#pragma once
#include <string>
#include <vector>

namespace qd {

class BaseQueueAgent;

// A row of the list of queues: what the queue is working on, what it could do, or why it can't do anything.
struct Activity {
    std::string Queue;     // such as "research_WEL"
    std::string ModuleId;  // the building that works for this queue, or empty if there is none
    std::string Type;      // the type of that building, whose picture is shown
    std::string Text;      // what the row says
    std::string Button;    // the label of the button; empty if there is nothing to do
    void (*Run)(const Activity& activity) = nullptr;
    bool IsRunning = false;
};

// Lists the queues from top to bottom, each at most once. Queues without a building come last.
std::vector<Activity> ListActivities(const BaseQueueAgent& agent);

}  // namespace qd
