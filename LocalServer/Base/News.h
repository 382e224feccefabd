#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

// News of what has happened to a player's base. A client gets the latest news each time it signs in. The dates tell the
// client which news are new.
void KeepNews(Player& player, std::string_view lines);  // stores the lines that contain news, and ignores the others
std::string NewsLines(const Player& player);
void EndNews(Player& player);  // called when the player has seen all news

}  // namespace qd::server
