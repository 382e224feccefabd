#pragma once
#include <string_view>

namespace qd {

class BaseController;
class Context;

// What the mines of the base have gathered and nobody has collected yet. Asking has no effects.
namespace Mines {

// Until they hold all that the player lacks for a price: 0 if they do now, less if they never will.
double SecondsUntil(const BaseController& base, const Context& price);
// The fullest first, and no more than it takes: for what else is in mines there may be no room.
void CollectFor(const BaseController& base, const Context& price);
bool HasRoomFor(const Context& mine);  // some of what it digs could be stored

}  // namespace Mines
}  // namespace qd
