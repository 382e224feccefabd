#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

// News of what has happened to a player's base. A client gets the latest news each time it signs in, with dates that
// show what is new.
void KeepNews(Player& player, std::string_view lines);  // ignores lines without news
std::string NewsLines(const Player& player);
void EndNews(Player& player);  // call this when the player has seen all news

}  // namespace qd::server
