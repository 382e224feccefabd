#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd::CampaignRestrictions {

// The server sends the conditions for playing a campaign as one text, which also says what the player fulfils.
// - "&" separates groups. The player has to fulfil all groups.
// - "|" separates the conditions of a group. One fulfilled condition is enough for the group.
// - A group ends with "=1" if it is fulfilled, or with "=0" if not.
// - A condition is "KIND:ID:ACTUAL:COMPARISON:NEEDED:RESULT". `ACTUAL` is what the player has. `RESULT` is 1 if the
//   condition is fulfilled, otherwise 0.
//
// `Write` writes the groups into `tree` as "0", "1" and so on, and gives each condition a "label". It also writes the
// number of groups as "count", and how many of them are "fulfilled" and "remaining". With `MAY_PLAY`, all conditions
// are shown as fulfilled.
enum class Eligibility { WAITS, MAY_PLAY };
void Write(std::string_view text, Eligibility eligibility, Context& tree);

}  // namespace qd::CampaignRestrictions
