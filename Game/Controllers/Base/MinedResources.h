#pragma once
#include <string_view>

namespace qd {

class BaseController;
class Context;

// Functions about what the base's mines hold. Mines keep what they produce until the player collects it.
namespace MinedResources {

// Seconds until the mines have produced everything that the player lacks for a price, if full mines are emptied at
// once. 0: they hold it now. Less than 0: they will never produce it.
double SecondsUntil(const BaseController& base, const Context& price);
// Seconds until the first mine is full, of those that produce what the player lacks for a price. A full mine stops
// until it is emptied.
double SecondsUntilFull(const BaseController& base, const Context& price);
// Whether a full mine holds a resource that the player lacks for the price. A full mine has stopped.
bool IsMineFullFor(const BaseController& base, const Context& price);
bool IsMoreThanStoragesHold(const Context& price);  // the player's storages are too small for this price
// Empties the fullest mines first, until the player can pay the price. Other mines stay full, as the storages may have
// no room for more.
void CollectFor(const BaseController& base, const Context& price);
bool HasRoomFor(const Context& mine);  // whether the storage has room for a part of what the mine holds

}  // namespace MinedResources
}  // namespace qd
