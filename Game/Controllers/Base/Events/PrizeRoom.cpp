#include "Game/Controllers/Base/Events/PrizeRoom.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/FleetCommanderController.h"
#include "Game/Doors/RootView.h"

namespace qd::PrizeRoom {

static bool HasCommander(const std::string& type) {
    const Ref<BaseController> base = doors::RootView::Base();
    return base && base->FindObj<FleetCommanderController>([&](const FleetCommanderController& commander) {
        return commander.Node().GetValueOrElse("type.type", "") == type;
    });
}

int ClaimsLeft(const Context& reward, int most, int claimed) {
    const bool isKnown = reward.GetValueOrElse("tag", "") == "FleetCommander"
        && HasCommander(reward.GetValueOrElse("type", ""));
    return isKnown ? 0 : std::max(most - claimed, 0);
}

int RoomFor(const Context& reward, int each, int plansUnlessTold) {
    const std::string tag = reward.GetValueOrElse("tag", "");
    if (tag == "Blueprint" && reward.GetValueOrElse("cur", plansUnlessTold) != 0) return 0;
    int room = std::numeric_limits<int>::max();
    const auto keepTo = [&](const char* limit, const char* held) {
        const int allowed = reward.GetValueOrElse(limit, 0);
        if (allowed >= 1) room = std::min(room, std::max(allowed - reward.GetValueOrElse(held, 0), 0));
    };
    keepTo("max", "cur");
    if (tag == "Resource") return room;  // comes whole, also into a full storage
    if (tag == "Consumable") {
        const bool isPersistent = reward.GetValueOrElse("finalItemType.isPersistent", 0) == 1;
        keepTo("softCap", isPersistent ? "finalItemType.curPersistent" : "consumableInstance.displayCount");
        keepTo("lifeTimeCap", "consumableInstance.lifeTimeCount");
    }
    each = std::max(each, 1);
    return room / each + (room % each > 0 ? 1 : 0);
}

void WriteRemark(Context& card, const std::string& subHeading, const std::string& orElse) {
    const std::string heading = subHeading.empty() ? "" : "themes.evt.prizeSubheadings." + subHeading + ".name";
    const std::string text = heading.empty() ? "" : Context::Root().GetValueOrElse(heading, "");
    card.SetItem("remark", Context::Root().Process(text.empty() ? orElse : text));
}

}  // namespace qd::PrizeRoom
