#pragma once

namespace qd::server {

// The ids of what a new player's base begins with, as `World.json` has them.
struct Start {
    static constexpr int EMPTY_HULL = 12;  // is in each empty place of a fleet
    static constexpr int BRIDGE = 30, REPAIR_YARD = 31, SHIP_FACTORY = 32, LAB = 33, ORE_MINE = 34;
    static constexpr int FIRST_ASTEROID = 40;
    static constexpr int FIRST_SHIP = 50, SECOND_SHIP = 51;
    static constexpr int FIRST_FLEET = 60, SECOND_FLEET = 61;
    static constexpr int HULL_DESIGN = 70;  // the design of the first hull that the factory shows
    // The player's own things have these ids. Of all other things, each base has exactly one.
    static constexpr int FIRST_OWN = BRIDGE, LAST_OWN = 89;
};

}  // namespace qd::server
