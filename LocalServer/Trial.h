#pragma once
#include <string>

namespace qd::server {

// Two fleets that fight many times, to compare them. What comes of it is shown by `./run --show Samples/CombatTester`.
struct Trial {
    std::string Own, Enemy;  // "FLT_05", or ships as `battle::ReadShips` takes them
    int Count = 100;
    [[nodiscard]] std::string Run(std::string& problem) const;  // the document; empty when it can't
};

}  // namespace qd::server
