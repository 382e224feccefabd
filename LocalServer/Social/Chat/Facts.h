#pragma once
#include <cstdint>
#include <map>
#include <string>

namespace qd::server {

class Community;
struct Player;

using Facts = std::map<std::string, std::string, std::less<>>;

// Facts that captains can tell a player now, by the placeholders in their answers: "war.begins" is "tomorrow at 20:00".
// Those that aren't known now are missing. `events`: the names of events that players may ask about.
Facts FactsFor(Community& community, Player& player, int64_t now, const Facts& events);

}  // namespace qd::server
