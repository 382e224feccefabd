// Decides which hulls a player can choose for a new ship.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;

namespace PlayerHulls {

struct Hull {
    std::string Type, Faction;  // `Faction` is written as in file names, such as "rebel"
    int Order = 0;              // the position in lists: by category, then as in the definitions
};
std::vector<Hull> All();  // all hulls that the player sees, in the order of lists
// the factions of these hulls, in the order of lists
std::vector<std::string> FactionsOf(const std::vector<Hull>& hulls);
const Context* FactionRecord(std::string_view faction);  // the faction's definition; null: there is none

bool IsForThisPlatform(const Context& research);  // whether players on this device's platform can do the research
bool CanBuild(const std::string& type);           // whether the player can build it now on this device
enum class State { NORMAL, RESEARCHABLE, UNAVAILABLE };
State StateOf(const std::string& type);
// The hull for a new design: the last hull that the factory has built, or else a small one. Empty: the player can't
// build any hull.
std::string Default();

}  // namespace PlayerHulls
}  // namespace qd
