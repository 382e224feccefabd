// Decides which hulls a player can choose for a new ship.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;

namespace PlayerHulls {

struct Hull {
    std::string Type, Faction;  // the faction as in the names of files: "rebel"
    int Order = 0;              // the place in lists: first by category, then as in the definition
};
std::vector<Hull> All();                                              // all hulls that the player knows of, in order
std::vector<std::string> FactionsOf(const std::vector<Hull>& hulls);  // in the order of lists
const Context* FactionRecord(std::string_view faction);               // null: there is no such faction

bool IsForThisPlatform(const Context& research);  // whether players on this device's platform can research it
bool CanBuild(const std::string& type);           // whether the player can build it now, on this device
enum class State { NORMAL, RESEARCHABLE, UNAVAILABLE };
State StateOf(const std::string& type);
// The hull with which a new design begins: the last one that the factory has built, or else a small one. Empty: the
// player can't build any.
std::string Default();

}  // namespace PlayerHulls
}  // namespace qd
