// Decides which hulls a player can choose for a new ship.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;

namespace PlayerHulls {

struct Hull {
    std::string Type, Faction;  // the faction as files name it: "rebel"
    int Order = 0;              // in lists: by category, then as the definition says
};
std::vector<Hull> All();                                              // all hulls that the player knows of, in order
std::vector<std::string> FactionsOf(const std::vector<Hull>& hulls);  // in the order of lists
const Context* FactionRecord(std::string_view faction);               // null when there is none

bool IsForThisPlatform(const Context& research);  // whether players on this device's platform can research it
bool CanBuild(const std::string& type);           // whether the player can build it now, on this device
enum class State { NORMAL, RESEARCHABLE, UNAVAILABLE };
State StateOf(const std::string& type);
// The hull that a new design suggests: what the factory has built last, else a small one. Empty when the player can
// build none.
std::string Default();

}  // namespace PlayerHulls
}  // namespace qd
