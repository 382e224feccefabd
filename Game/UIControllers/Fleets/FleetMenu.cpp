#include "Game/UIControllers/Fleets/FleetMenu.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Meta/Fleets/FleetActions.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/ContextButton.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Fleets/FleetRules.h"
#include "Game/Utils/Prices/Price.h"
#include "Game/Views/BaseOrders.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

bool PressFleetMenu(ProxyFleet& fleet, ContextButton button) {
    const Ref<BaseFleetController> inBase = fleet.BaseFleet();
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<ModuleController> yard = base ? base->GetMainBaseObject<ModuleController>(BaseNames::TAG_REPAIRYARD) : nullptr;
    if (!inBase || !yard) return false;
    using enum ContextButton;
    switch (button) {
        case Manage_Docked_Fleet: return OpenDialog<FleetManagerInitData>(fleet.Id()), true;
        case Repair: {
            constexpr double PATIENCE = 2;              // seconds: it may be leaving
            if (fleet.WasLaunchedWithin(PATIENCE)) return true;
            const Order order = RepairOrder(*inBase, true);
            return order.Send->Process(Price(order.Item, order.Cost).HasResources ? Order::Way::USUAL : Order::Way::BUYS_MISSING), true;
        }
        case Instant: return FinishNow(*yard, nullptr, "repairfleet_contextmenu"), true;
        case Cancel: return BaseOrders::OnCancelProcess(*yard, "repairfleet"), true;
        default: return FleetActions::Press(fleet, button);
    }
}

}  // namespace qd
