#pragma once
#include <cstdint>
#include <map>
#include <string>

namespace qd::server {

class Community;
struct Player;

using Facts = std::map<std::string, std::string, std::less<>>;

// The values that computer players can fill into their answers now: "war.begins" may be "tomorrow at 20:00". Unknown
// values are left out. `events`: the names of events about which players can ask.
Facts FactsFor(Community& community, Player& player, int64_t now, const Facts& events);

}  // namespace qd::server
