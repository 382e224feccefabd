#pragma once

namespace qd::server {

// The IDs of the objects with which a new player's base begins. `World.json` uses the same numbers.
struct Start {
    static constexpr int EMPTY_HULL = 12;  // stands for each empty place of a fleet
    static constexpr int BRIDGE = 30, REPAIR_YARD = 31, SHIP_FACTORY = 32, LAB = 33, ORE_MINE = 34;
    static constexpr int FIRST_ASTEROID = 40;
    static constexpr int FIRST_SHIP = 50, SECOND_SHIP = 51;
    static constexpr int FIRST_FLEET = 60, SECOND_FLEET = 61;
    // a hull without parts, with which the first design in the ship factory begins
    static constexpr int HULL_DESIGN = 70;
    // The IDs of buildings, ships and other objects that a player can lose or get. All other objects in `World.json`
    // belong to every base.
    static constexpr int FIRST_OWN = BRIDGE, LAST_OWN = 89;
};

}  // namespace qd::server
