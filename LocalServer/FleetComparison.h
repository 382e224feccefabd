#pragma once
#include <string>

namespace qd::server {

// Compares two fleets by letting them fight many times. `./run --show Samples/CombatTester` shows the results.
struct FleetComparison {
    std::string Own, Enemy;  // a fleet such as "FLT_05", or ships in the form that `battle::ReadShips` takes
    int Count = 100;
    // Returns a JSON document with the results. If it is empty, `problem` has the reason.
    [[nodiscard]] std::string Run(std::string& problem) const;
};

}  // namespace qd::server
