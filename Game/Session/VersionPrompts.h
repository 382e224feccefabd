#pragma once

namespace qd {

// What a player reads whose client doesn't fit the servers. It covers everything and leads out of the game.
namespace VersionPrompts {

void ShowMinVersionDialog();       // too old: the store has a newer one
void ShowMaxVersionDialog();       // newer than the servers
void GoToApplicationUpdatePage();  // opens the store and quits

}  // namespace VersionPrompts
}  // namespace qd
