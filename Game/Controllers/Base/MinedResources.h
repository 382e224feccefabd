#pragma once
#include <string_view>

namespace qd {

class BaseController;
class Context;

// Functions about what the base's mines have produced and the player hasn't collected yet. Only `CollectFor` changes
// anything.
namespace MinedResources {

// Seconds until the mines hold everything that the player lacks for a price. 0: they hold it now; below 0: they never
// will.
double SecondsUntil(const BaseController& base, const Context& price);
// Whether a mine that produces what the player lacks is full. It produces nothing more until it is emptied.
bool IsOneFullFor(const BaseController& base, const Context& price);
bool IsMoreThanStoragesHold(const Context& price);  // no player can save up for such a price
// Empties the mines until the player can pay the price, the fullest mine first. The others stay full, as the storages
// may have no room for more.
void CollectFor(const BaseController& base, const Context& price);
bool HasRoomFor(const Context& mine);  // the storage has room for some of what the mine has produced

}  // namespace MinedResources
}  // namespace qd
