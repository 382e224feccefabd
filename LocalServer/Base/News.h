#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

// News of what has happened to a player. Each time a client signs in, it gets the latest news, and finds the new ones
// by their dates.
void KeepNews(Player& player, std::string_view lines);  // keeps the lines that begin with "vp"
std::string NewsLines(const Player& player);
void EndNews(Player& player);  // called when the player has seen all news

}  // namespace qd::server
