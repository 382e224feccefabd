#pragma once
#include <string>

namespace qd {

// A fleet that the player wants to find. Such fleets belong to the game itself, not to a player.
struct FleetQuery {
    // What is searched for: any fleet of a type, any fleet that counts for a mission, or one certain fleet with this
    // type and these tags.
    enum class By { TEMPLATE, MISSION, ITSELF };
    By SoughtBy = By::TEMPLATE;
    std::string Type = {};                  // the fleet's definition is "objects.TYPE"
    int Level = 0;                          // less than 1: any level
    std::string MissionId = {}, Tags = {};  // `Tags` is a list such as "elite;ore"

    // Takes the level and the mission from the definition of this type.
    static FleetQuery OfType(std::string_view type, std::string_view tags = {});
    // A fleet that is a target of an activity. For such fleets, "PP:" and the type are the id of the mission.
    static FleetQuery OfActivity(const std::string& type, int level) {
        return {.Type = type, .Level = level, .MissionId = "PP:" + type};
    }
    // Whether such fleets are on the maps of sectors. Otherwise they are on the maps of planets. `mapId` is the map of
    // the fleet, or -1 if it isn't known.
    bool IsOnSector(int mapId = -1) const;
};

}  // namespace qd
