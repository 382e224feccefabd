#pragma once
#include <string>

namespace qd {

class Context;

// Says how often the player can still claim a prize of an event or a war, which depends on the item that it brings.
namespace ClaimLimits {
// `ClaimsLeft` says how often a prize can still be claimed in all, `MostToClaim` how often with the player's present
// `points`. `terms` has "maxClaim", "numPerClaim" and "cost". `reward` is null if the item isn't known. A commander
// whom the player already has can't be claimed again.
int ClaimsLeft(const Context* reward, const Context& terms, int claimed);
int MostToClaim(const Context* reward, const Context& terms, int claimed, int points, int defaultPlans = 1);
// How many more claims fit into the player's storage, if each brings `each` items; the last claim may bring more than
// fits. `defaultPlans` is how many of a blueprint the player has if the server doesn't say so. Hunts pass 1, so that
// they offer no blueprint, and wars pass 0.
int ClaimsThatFit(const Context& reward, int each, int defaultPlans = 1);
// Writes the card's "remark": the text of the heading that the server names, or `orElse`.
void WriteRemark(Context& card, const std::string& subHeading, const std::string& orElse = {});
}  // namespace ClaimLimits

}  // namespace qd
