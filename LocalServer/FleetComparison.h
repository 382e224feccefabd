#pragma once
#include <string>

namespace qd::server {

// Lets two fleets fight many times, to compare them. `./run --show Samples/CombatTester` shows the results.
struct FleetComparison {
    std::string Own, Enemy;  // "FLT_05", or ships as `battle::ReadShips` takes them
    int Count = 100;
    // Returns the document with the results; empty: `problem` says why not.
    [[nodiscard]] std::string Run(std::string& problem) const;
};

}  // namespace qd::server
