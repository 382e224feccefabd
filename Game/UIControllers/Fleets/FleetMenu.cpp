// What the buttons in the menus of fleets and of the repair yard do.
#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/FleetActions.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Fleets/FleetBattles.h"
#include "Game/UIControllers/Fleets/FleetRules.h"
#include "Game/UIControllers/Fleets/FleetStatusDisplay.h"
#include "Game/Utils/Prices/Price.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static Ref<ModuleController> Yard() { return MainInBase<ModuleController>(BaseNames::TAG_REPAIRYARD); }

// Asks the player before a repair that costs something, since the menu shows no price.
static void RepairFor(const std::string& agreed, Ref<ProxyFleet> fleet) {
    if (fleet->IsDisposed() || fleet->IsLeaving() || !fleet->BaseFleet()) return;
    const Order order = RepairOrder(*fleet->BaseFleet(), true);
    if (!Price(order.Item, order.Cost).HasResources)
        return (void)SendOrder(order.Send, Order::Way::BUYS_MISSING, order.Worker);
    const Context* cost = fleet->BaseFleet()->Node().Exists(order.Cost);
    const std::string price = cost ? PriceInWords(*cost) : "";
    if (price.empty() || price == agreed) return (void)SendOrder(order.Send, Order::Way::USUAL, order.Worker);
    doors::Popups::Ask({.Tag = "repairprice",
                           .Title = "[name:X]",
                           .Message = Context::Filled("[/s.fleets_repair_price]", {price}),
                           .Buttons = {{.Label = "[/s.fleets_repair]", .Id = "yes"}, popups::CANCEL},
                           .ContextPath = order.Item},
        Call::Make<&RepairFor>(nullptr, price, fleet));
}

static void Repair(ProxyFleet& fleet) { RepairFor("", &fleet); }

// Until the server has answered an order for a repair, the player can't give a second one.
static std::string WhyNotRepair(const ProxyFleet&) {
    const Ref<ModuleController> yard = Yard();
    return std::string(yard && PendingOrder::IsAnyUnderWay(yard->Id()) ? "[/s.fleets_why_order_sent]" : WhyNoRepair());
}

static void Finish(ProxyFleet&) { FinishWorkIn(BaseNames::BUILD_QUEUE_REPAIR, nullptr, "repairfleet_contextmenu"); }

static void Cancel(ProxyFleet&) {
    if (const Ref<ModuleController> yard = Yard()) BaseOrders::OnCancelProcess(*yard, "repairfleet");
}

template <ContextButton BUTTON> static void Press(ProxyFleet& fleet) { (void)FleetActions::Press(fleet, BUTTON); }

static std::string WhyNotRecall(const ProxyFleet& fleet) { return std::string(FleetActions::WhyNotRecall(fleet)); }

static void Watch(ProxyFleet& fleet) {
    if (FleetBattles::CanJoin(fleet)) return FleetBattles::Join(fleet);
    if (FleetManager* fleets = fleet.Manager()) fleets->Camera().Locate(fleet.Id());
}

static std::string WhyNotJoin(const ProxyFleet& fleet) {
    return FleetBattles::IsAnnounced(fleet) ? "[/s.map_battle_begins]" : "";
}

static const MenuAction<ProxyFleet> FLEET_MENU[] = {
    {ContextButton::Launch, &Press<ContextButton::Launch>,
        [](const ProxyFleet& fleet) { return std::string(WhyNotLaunch(StatusOf(fleet.BaseFleet()))); }},
    {ContextButton::Manage_Docked_Fleet, [](ProxyFleet& fleet) { OpenDialog<FleetManagerInitData>(fleet.Id()); },
        [](const ProxyFleet&) { return WhyNot(BaseWork::FLEETS); }},
    {ContextButton::Repair, &Repair, &WhyNotRepair},
    {ContextButton::Instant, &Finish},
    {ContextButton::Cancel, &Cancel},
    {ContextButton::Recall, &Press<ContextButton::Recall>, &WhyNotRecall},
    {ContextButton::Recall_Wait_Repair, &Press<ContextButton::Recall_Wait_Repair>, &WhyNotRecall},
    {ContextButton::Leave_Planet, &Press<ContextButton::Leave_Planet>},
    {ContextButton::Escort, &Press<ContextButton::Escort>,
        [](const ProxyFleet& fleet) {
            return std::string(FleetActions::AreEscortsAllowed(fleet.MapID()) ? "" : "[/s.map_no_escorts]");
        }},
    {ContextButton::Disband_Escort, &Press<ContextButton::Disband_Escort>},
    {ContextButton::View, &Watch, &WhyNotJoin},
    {ContextButton::Join, &Watch, &WhyNotJoin},
};
static const MenuActions<ProxyFleet> FLEETS_OUTSIDE(FLEET_MENU, MenuActionList::Priority::FIRST);

static const MenuAction<ModuleController> YARD_MENU[] = {
    {ContextButton::Manage_Fleet, [](ModuleController&) { OpenDialog<FleetManagerInitData>(); },
        [](const ModuleController&) { return WhyNot(BaseWork::FLEETS); }},
    {ContextButton::Manage_Fleet_Commander, [](ModuleController&) { OpenDialog<FleetCommanderInitData>(); }},
};
static const MenuActions<ModuleController> YARDS(YARD_MENU);

}  // namespace qd
