#pragma once
#include <string>
#include <vector>

namespace qd {

class BaseQueueAgent;

// A queue of the base: what runs in it, or what could and why not. Nobody needs to know about the others.
struct Activity {
    std::string Queue;     // "research_WEL"
    std::string ModuleId;  // whose picture stands for it
    std::string Text;      // as it is read
    std::string Button;    // what a press does; empty while it runs, where it ends it
    void (*Run)(const std::string& moduleId, const std::string& queue) = nullptr;
    bool IsRunning() const { return !Run; }
};

// In the order in which they are shown, one a queue at most.
std::vector<Activity> ListActivities(const BaseQueueAgent& agent);

}  // namespace qd
