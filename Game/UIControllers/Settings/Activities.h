#pragma once
#include <string>
#include <vector>

namespace qd {

class BaseQueueAgent;

// A queue of the base, for a list: what runs in it, what could run, or why nothing can.
struct Activity {
    std::string Queue;     // "research_WEL"
    std::string ModuleId;  // who works; empty while there is no such building
    std::string Type;      // of that building, whose picture stands for it
    std::string Text;      // as it is read
    std::string Button;    // what a press does; empty where nothing can be done
    void (*Run)(const Activity& activity) = nullptr;
    bool IsRunning = false;
};

// In the order in which they are shown, one a queue at most: what there is no building for yet stands last.
std::vector<Activity> ListActivities(const BaseQueueAgent& agent);

}  // namespace qd
