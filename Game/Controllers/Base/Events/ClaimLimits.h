#pragma once
#include <string>

namespace qd {

class Context;

// How often the player can still claim a prize of an event or a war. The prize's item has its own limits.
namespace ClaimLimits {
// `ClaimsLeft` returns how often the player can still claim a prize. `MostToClaim` returns how often they can do so
// now, with this number of `points`.
//
// `terms` has the limit "maxClaim", the price "cost", and the number of items for each claim, "numPerClaim". `reward`
// has the values of the item, or is null if the item isn't known. A commander whom the player already has can't be
// claimed again.
int ClaimsLeft(const Context* reward, const Context& terms, int claimed);
int MostToClaim(const Context* reward, const Context& terms, int claimed, int points, int defaultPlans = 1);
// Returns how many more claims fit into the player's storage. One claim brings `each` items, and the last claim may
// bring more than fits. For a resource, returns the free room instead. A blueprint fits only if the player has none of
// its type. `defaultPlans` is used until the server has sent how many blueprints of this type the player has.
int ClaimsThatFit(const Context& reward, int each, int defaultPlans = 1);
// Writes the small text on a prize's card. `subHeading` is the id of one of the texts in the definitions. If there is
// no such text, `orElse` is written.
void WriteRemark(Context& card, const std::string& subHeading, const std::string& orElse = {});
}  // namespace ClaimLimits

}  // namespace qd
