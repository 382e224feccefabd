#pragma once
#include <string>

namespace qd {

class Context;

// Says how often the player can still claim a prize of an event or a war, which depends on the item that it brings.
namespace ClaimLimits {
// How often a prize can still be claimed in all, and how often now, for so many points. `terms` has "maxClaim",
// "numPerClaim" and "cost". `reward` is null if the item isn't known. A commander whom the player has can't be claimed
// again.
int ClaimsLeft(const Context* reward, const Context& terms, int claimed);
int MostToClaim(const Context* reward, const Context& terms, int claimed, int points, int defaultPlans = 1);
// How many more claims fit into the player's storage, if each brings `each` items; the last one may bring more than
// fits. If the server doesn't say how many of a blueprint the player has, `defaultPlans` counts: 1 in hunts, which then
// offer none, and 0 in wars.
int ClaimsThatFit(const Context& reward, int each, int defaultPlans = 1);
// Writes the card's "remark": the text of the heading that the server names, or `orElse`.
void WriteRemark(Context& card, const std::string& subHeading, const std::string& orElse = {});
}  // namespace ClaimLimits

}  // namespace qd
