#include "Game/Controllers/Base/Events/ClaimLimits.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/FleetCommanderController.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/GameContextUtils.h"

namespace qd::ClaimLimits {

static bool HasCommander(const std::string& type) {
    return FindInBase<FleetCommanderController>([&](const FleetCommanderController& commander) {
        return commander.Node().GetValueOrElse("type.type", "") == type;
    });
}

int ClaimsLeft(const Context* reward, const Context& terms, int claimed) {
    const bool isKnown = reward && reward->GetValueOrElse("tag", "") == "FleetCommander"
        && HasCommander(reward->GetValueOrElse("type", ""));
    return isKnown ? 0 : std::max(terms.GetValueOrElse("maxClaim", 1) - claimed, 0);
}

int MostToClaim(const Context* reward, const Context& terms, int claimed, int points, int defaultPlans) {
    const int cost = terms.GetValueOrElse("cost", 0);
    int most = ClaimsLeft(reward, terms, claimed);
    if (reward) most = std::min(most, ClaimsThatFit(*reward, terms.GetValueOrElse("numPerClaim", 1), defaultPlans));
    return cost > 0 ? std::min(most, points / cost) : most;
}

int ClaimsThatFit(const Context& reward, int each, int defaultPlans) {
    const std::string tag = reward.GetValueOrElse("tag", "");
    if (tag == "Blueprint" && reward.GetValueOrElse("cur", defaultPlans) != 0) return 0;
    const int most = reward.GetValueOrElse("max", 0);
    int room = most < 1 ? std::numeric_limits<int>::max() : std::max(most - reward.GetValueOrElse("cur", 0), 0);
    // if the player has room for a part of the resource, the whole prize can be claimed
    if (tag == "Resource") return room;
    bool hasSoftCap = false;
    if (tag == "Consumable") room = std::min(room, GameContextUtils::GetRemainingTillMax(reward, hasSoftCap));
    each = std::max(each, 1);
    return room / each + (room % each > 0 ? 1 : 0);
}

void WriteRemark(Context& card, const std::string& subHeading, const std::string& orElse) {
    const std::string heading = subHeading.empty() ? "" : "themes.evt.prizeSubheadings." + subHeading + ".name";
    const std::string text = heading.empty() ? "" : Context::Root().GetValueOrElse(heading, "");
    card.SetItem("remark", Context::Root().Process(text.empty() ? orElse : text));
}

}  // namespace qd::ClaimLimits
