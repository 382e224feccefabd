#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

// What has happened to a player: clients are told the last of it each time they come, and know by a date what of it is
// new.
void KeepNews(Player& player, std::string_view lines);  // keeps those lines of any answer that begin with "vp"
std::string NewsLines(const Player& player);
void EndNews(Player& player);  // the player has seen all of it

}  // namespace qd::server
