#pragma once
#include <string>
#include <vector>

namespace qd {

class BaseQueueAgent;

// A queue of the base, for a list: what runs in it, what could run, or why nothing can.
struct Activity {
    std::string Queue;     // "research_WEL"
    std::string ModuleId;  // the building that works; empty while there is none
    std::string Type;      // of that building, whose picture stands for it
    std::string Text;      // what the player reads
    std::string Button;    // the label of the button; empty if nothing can be done
    void (*Run)(const Activity& activity) = nullptr;
    bool IsRunning = false;
};

// In the order in which they are shown, at most one for each queue. Queues without a building stand last.
std::vector<Activity> ListActivities(const BaseQueueAgent& agent);

}  // namespace qd
