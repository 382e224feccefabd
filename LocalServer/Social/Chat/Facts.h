#pragma once
#include <cstdint>
#include <map>
#include <string>

namespace qd::server {

class Community;
struct Player;

using Facts = std::map<std::string, std::string, std::less<>>;

// What captains can tell a player now, by the placeholders in their answers: "war.begins" is "tomorrow at 20:00".
// What isn't known now isn't in it. `events`: those that players may ask about, with their names.
Facts FactsFor(Community& community, Player& player, int64_t now, const Facts& events);

}  // namespace qd::server
