#pragma once
#include <string>

namespace qd {

class Context;

// How often the player can still claim a prize of an event or a war. The prize's item has its own limits.
namespace ClaimLimits {
// `ClaimsLeft` returns how often a prize can still be claimed in all, and `MostToClaim` how often with the player's
// current `points`. `terms` has "maxClaim", "numPerClaim" and "cost". `reward` is the item's node, or null if the item
// isn't known. A commander whom the player already has can't be claimed again.
int ClaimsLeft(const Context* reward, const Context& terms, int claimed);
int MostToClaim(const Context* reward, const Context& terms, int claimed, int points, int defaultPlans = 1);
// How many more claims fit into the player's storage if each brings `each` items. The last claim may bring more than
// fits. A blueprint fits only if the player has none. If the server hasn't sent how many the player has, `defaultPlans`
// is used as this number.
int ClaimsThatFit(const Context& reward, int each, int defaultPlans = 1);
// Sets the text "remark" of a prize's card. This is the heading with the id `subHeading`, or `orElse` if there is no
// such heading.
void WriteRemark(Context& card, const std::string& subHeading, const std::string& orElse = {});
}  // namespace ClaimLimits

}  // namespace qd
