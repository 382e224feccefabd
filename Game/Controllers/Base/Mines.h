#pragma once
#include <string_view>

namespace qd {

class BaseController;
class Context;

// Functions about what the base's mines have dug and nobody has collected yet. Only `CollectFor` changes anything.
namespace Mines {

// Seconds until the mines hold all that the player lacks for a price: 0 if they do now, less if they never will.
double SecondsUntil(const BaseController& base, const Context& price);
// Whether a mine is full that digs what the player lacks: waiting then brings no more until it is emptied.
bool IsOneFullFor(const BaseController& base, const Context& price);
bool IsMoreThanStoragesHold(const Context& price);  // no player can save up for it then
// Empties the fullest mines first, and only as many as it takes: the storages may have no room for more.
void CollectFor(const BaseController& base, const Context& price);
bool HasRoomFor(const Context& mine);  // the storage has room for some of what it digs

}  // namespace Mines
}  // namespace qd
