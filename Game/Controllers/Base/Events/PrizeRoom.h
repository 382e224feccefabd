#pragma once

namespace qd {

class Context;

// What of a prize of an event or a war the player can still have, by the item that it brings.
namespace PrizeRoom {
// How often it can be claimed yet. A commander whom the player has doesn't come twice.
int ClaimsLeft(const Context& reward, int most, int claimed);
// How many more there is room for.
int RoomFor(const Context& reward);
}  // namespace PrizeRoom

}  // namespace qd
