#pragma once
#include <string_view>

namespace qd {

// Sorts the fleets on a map into kinds. A fleet's looks, voice and menu depend on its kind.
namespace FleetKind {
inline constexpr std::string_view CONTEXT_PLAYER_FLEET = "PlayerFleet", CONTEXT_ENEMY_FLEET = "EnemyFleet",
                                  CONTEXT_IRSEC_FLEET = "IRSECFleet", CONTEXT_CRAFT_FLEET = "CraftFleet",
                                  CONTEXT_FLEET_ALIEN = "AlienFleet", CONTEXT_PLANET_IVRA = "PlanetIvra",
                                  CONTEXT_SECTOR_IVRA = "SectorIvra", CONTEXT_ELITE_IVRA = "IvraElite",
                                  CONTEXT_PROSPECTOR_IVRA = "IvraProspector",
                                  CONTEXT_ELITE_PROSPECTOR_IVRA = "IvraProspectorElite";
// The menus of fleets that belong to no player.
inline constexpr std::string_view CONTEXT_IVRA = "Ivra", CONTEXT_STATIC_FLEET = "StaticPositionFleet";
constexpr bool IsMenuOfUnownedFleet(std::string_view tag) { return tag == CONTEXT_IVRA || tag == CONTEXT_STATIC_FLEET; }

struct Facts {
    bool IsOwn = false, IsStatic = false;
    int Owner = 1, Level = 0;
    std::string_view Type = {};  // the fleet's definition, such as "FleetIRSEC03"
};
std::string_view TypeOf(const Facts& fleet);
std::string_view MenuOf(const Facts& fleet);
std::string_view NameOf(const Facts& fleet);  // the fleet's kind, which is written to its node for maps and menus
bool HasVoiceOfFaction(std::string_view type);
std::string_view SizeOf(int level);  // "small", "medium", "large" or "huge"

// What the fleet's menu needs to know, to decide which buttons it shows.
struct MenuFacts {
    bool IsInBattle = false, IsInCoopBattle = false, IsDestroyed = false, IsForcedToReturn = false, IsThief = false,
         IsGuarding = false;
    bool IsOwn = false, IsOwnedByNobody = false, IsOnSector = false, IsEscorting = false;
    // These two are about the cargo of destroyed fleets. `CanBeRobbed`: players can steal such cargo from each other.
    // `IsShared`: all players may take this fleet's cargo.
    bool CanBeRobbed = false, IsShared = false;
    std::string_view Type = {}, Player = {}, PlayerAlliance = {}, Destroyer = {}, DestroyerAlliance = {};
};
std::string_view MenuStateOf(const MenuFacts& fleet);
}  // namespace FleetKind

}  // namespace qd
