// Which hulls a player can choose for a new ship: the one place for it.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;

namespace PlayerHulls {

struct Hull {
    std::string Type, Faction;  // as files call it: "rebel"
    int Order = 0;              // in lists: by category, then as the definition says
};
std::vector<Hull> All();                                              // that the player knows of, in order
std::vector<std::string> FactionsOf(const std::vector<Hull>& hulls);  // in the order of lists
const Context* FactionRecord(std::string_view faction);               // null when there is none

bool IsForThisPlatform(const Context& research);  // research of a hull or of anything else; guests have a platform, too
bool CanBuild(const std::string& type);           // now, on this device
enum class State { NORMAL, RESEARCHABLE, UNAVAILABLE };
State StateOf(const std::string& type);
// The one to begin with: what the factory has built last, else a small one. Empty when the player can build none.
std::string Default();

}  // namespace PlayerHulls
}  // namespace qd
