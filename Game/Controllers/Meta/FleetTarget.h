#pragma once
#include <string>

namespace qd {

// Describes a fleet that the player wants to find. Such fleets belong to no player.
struct FleetTarget {
    // Whether any fleet of a template, any fleet of a mission's kind, or one certain fleet is looked for. A certain
    // fleet is found by its type and tags.
    enum class By { TEMPLATE, MISSION, ITSELF };
    By SoughtBy = By::TEMPLATE;
    std::string Type = {};                  // a template, defined in "objects.TYPE"
    int Level = 0;                          // below 1: any level
    std::string MissionId = {}, Tags = {};  // `Tags` are separated by semicolons: "elite;ore"

    // A certain fleet. Its level and mission come from its definition.
    static FleetTarget OfType(std::string_view type, std::string_view tags = {});
    // A fleet that the player has chosen from the targets of an activity.
    static FleetTarget OfActivity(const std::string& type, int level) {
        return {.Type = type, .Level = level, .MissionId = "PP:" + type};
    }
    // Whether such fleets are on maps of sectors, not of planets. `mapId` is the fleet's map, if that is known.
    bool IsOnSector(int mapId = -1) const;
};

}  // namespace qd
