#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd::CampaignRestrictions {

// Reads who may play a campaign: "M:BRIDGE:0:GE:1:0|I:BOX:2:GE:1:1=1&A:level:5:GT:9:0=0". "&" separates groups, each
// with its result behind "=". "|" separates the conditions of a group; it is enough to fulfil one of them. A condition
// has a kind, an id, what the player has, a comparison, a value and a result. `Write` writes "count", "fulfilled",
// "remaining" and the groups "0", "1" and so on into `tree`, and gives each condition a "label". A player who may play
// the campaign fulfils all conditions.
enum class Eligibility { WAITS, MAY_PLAY };
void Write(std::string_view text, Eligibility eligibility, Context& tree);

}  // namespace qd::CampaignRestrictions
