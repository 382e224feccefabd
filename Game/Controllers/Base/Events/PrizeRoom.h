#pragma once
#include <string>

namespace qd {

class Context;

// What of a prize of an event or a war the player can still have, by the item that it brings.
namespace PrizeRoom {
// How often it can be claimed yet, and how often now, for so many points. Its terms say "maxClaim", "numPerClaim" and
// "cost"; a reward that nobody knows is null. A commander whom the player has doesn't come twice.
int ClaimsLeft(const Context* reward, const Context& terms, int claimed);
int MostToClaim(const Context* reward, const Context& terms, int claimed, int points, int plansUnlessTold = 1);
// How many more claims there is room for, if each brings so many; the last one may bring more than fits. If the server
// doesn't tell how many of a blueprint the player has, `plansUnlessTold` counts: 1 in hunts, which then offer none, and
// 0 in wars.
int RoomFor(const Context& reward, int each, int plansUnlessTold = 1);
// Writes the card's "remark": the text of the heading that the server names, or `orElse`.
void WriteRemark(Context& card, const std::string& subHeading, const std::string& orElse = {});
}  // namespace PrizeRoom

}  // namespace qd
