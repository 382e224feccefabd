#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd::CampaignRestrictions {

// Reads the conditions for playing a campaign: "M:BRIDGE:0:GE:1:0|I:BOX:2:GE:1:1=1&A:level:5:GT:9:0=0".
// - "&" separates groups. The number behind "=" is the group's result. All groups must be fulfilled.
// - "|" separates the conditions of a group. One fulfilled condition is enough for the group.
// - ":" separates the parts of a condition: kind, id, what the player has, comparison, needed value, result.
//
// `Write` writes "count", "fulfilled", "remaining" and the groups "0", "1" and so on into `tree`, and gives each
// condition a "label". With `MAY_PLAY`, all conditions are shown as fulfilled.
enum class Eligibility { WAITS, MAY_PLAY };
void Write(std::string_view text, Eligibility eligibility, Context& tree);

}  // namespace qd::CampaignRestrictions
