#pragma once
#include <cstdint>
#include <map>
#include <string>

namespace qd::server {

class Community;
struct Player;

using Facts = std::map<std::string, std::string, std::less<>>;

// What captains can tell a player at that moment, by the places in their answers: "war.begins" is "tomorrow at 20:00".
// What isn't known now isn't in it. `events`: those that one may ask about, and what they are called.
Facts FactsFor(Community& community, Player& player, int64_t now, const Facts& events);

}  // namespace qd::server
