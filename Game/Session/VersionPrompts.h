#pragma once

namespace qd {

// Messages for players whose client doesn't fit the servers. Such a message covers everything, and its button quits the
// game.
namespace VersionPrompts {

void ShowMinVersionDialog();  // the client is too old, and the store has a newer one
void ShowMaxVersionDialog();  // the client is newer than the servers
void GoToApplicationUpdatePage();

}  // namespace VersionPrompts
}  // namespace qd
