#pragma once
#include <string_view>

namespace qd {

class BaseController;
class Context;

// What the mines of the base have gathered and nobody has collected yet. Asking has no effects.
namespace Mines {

// Until they hold all that the player lacks for a price: 0 if they do now, less if they never will.
double SecondsUntil(const BaseController& base, const Context& price);
// Whether a mine that digs what the player lacks is full: waiting brings no more before it is emptied.
bool IsOneFullFor(const BaseController& base, const Context& price);
bool IsMoreThanStoragesHold(const Context& price);  // nobody can save it up
// Empties the fullest mines first, and only as many as it takes: the storages may have no room for more.
void CollectFor(const BaseController& base, const Context& price);
bool HasRoomFor(const Context& mine);  // some of what it digs could be stored

}  // namespace Mines
}  // namespace qd
