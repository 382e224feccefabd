#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd::CampaignRestrictions {

// Reads who may play a campaign: "M:BRIDGE:0:GE:1:0|I:BOX:2:GE:1:1=1&A:level:5:GT:9:0=0". "&" parts groups, each with
// its result behind "=". "|" parts the conditions of a group, of which one is enough: kind, id, what the player has,
// comparison, value, result. Writes "count", "fulfilled", "remaining" and the groups "0" and on into `tree`, each
// condition with a "label" of its own. Whoever plays already fulfils all of them.
enum class Player { WAITS, MAY_PLAY };
void Write(std::string_view text, Player player, Context& tree);

}  // namespace qd::CampaignRestrictions
