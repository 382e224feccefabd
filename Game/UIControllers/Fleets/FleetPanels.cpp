#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/ShipWork.h"
#include "Game/UIControllers/Fleets/FleetDetails.h"
#include "Game/UIControllers/Fleets/FleetRules.h"
#include "Game/UIControllers/Fleets/FleetStatusDisplay.h"
#include "Game/Utils/Stats/HullMarks.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

// The panels beside the ships of a fleet. They have buttons for the fleet and for the selected ship.

namespace qd {

DESCRIBE(FleetDetailsPanelV2)
DESCRIBE(ShipDetailsPanel)

static Ref<ModuleController> RepairYard() { return MainInBase<ModuleController>(BaseNames::TAG_REPAIRYARD); }

// ---- The buttons for the fleet ----

Ref<BaseFleetController> FleetDetailsPanelV2::Fleet() const { return FindInBase<BaseFleetController>(mFleetId); }

void FleetDetailsPanelV2::UpdatePanel(const BaseFleetController& fleet, const BaseShipController* chosen) {
    mFleetId = fleet.Id();
    FleetOrders orders = FleetOrders::Of(fleet);
    const char* damaged = orders.CanLaunch ? "[/s.fleets_why_scratched]" : "[/s.fleets_why_damaged]";
    // A ship that is being moved from one place to another belongs to no fleet for a moment. If the fleet were launched
    // then, the ship would stay in the base.
    if (const auto* details = Object().GetInAncestors<FleetDetails>()) orders.CanLaunch &= !details->IsMoving();
    Show(orders);
    m_Repair->SetOrder(RepairOrder(fleet, orders.CanRepair));
    std::string_view why = orders.ShowsRepair ? WhyNoRepair() : "";
    if (why.empty()) why = WhyNoOrder(fleet);  // a fleet that needs no repair may still be too heavy to fly
    if (why.empty()) why = orders.ShowsRepair ? damaged : WhyNoRefit(chosen);
    Context::Root().SetItem("dialog.fleetmanager.whyNoOrder", fleet.Node().Process(why));
}

bool FleetDetailsPanelV2::Give(const FleetOrder& order) const {
    const Ref<ProxyFleet> fleet = OwnFleet(mFleetId);
    return fleet && order.GiveTo(*fleet);
}

void FleetDetailsPanelV2::OnLaunchClick() {
    const bool isTutorial = doors::RootView::TutorialState() == TutorialStateType::Active;
    if (isTutorial || Give(FleetOrder::Launch())) Object().GetInAncestors<DialogController>()->Close();
}

void FleetDetailsPanelV2::OnRecallClick() { Give(FleetOrder::Recall()); }

void FleetDetailsPanelV2::OnInstantCompleteRepairClick() {
    FinishWorkIn(BaseNames::BUILD_QUEUE_REPAIR, &Object(), "fleetrepair_accelerate");
}

void FleetDetailsPanelV2::OnCancelRepairClick() {
    if (const Ref<ModuleController> yard = RepairYard()) BaseOrders::OnCancelProcess(*yard, "repairfleet");
}

// ---- The buttons for the selected ship ----

Ref<BaseShipController> ShipDetailsPanel::Ship() const {
    return mShipId.empty() ? nullptr : FindInBase<BaseShipController>(mShipId);
}

void ShipDetailsPanel::SetShip(const BaseShipController* ship) {
    const std::string id = ship ? ship->Id() : "";
    if (std::exchange(mShipId, id) == id) return;
    if (!ship) return ShowPage(false);
    m_Ship->SetPath(ship->Path());
    m_Marks->SetActive(HullMarks::AvailableOf(ship->ShipType()).size() > 1);
}

void ShipDetailsPanel::OnUpgradeClick() { OpenDialog<HullVersionsInitData>(m_Ship->Path()); }

void ShipDetailsPanel::UpdatePanel() {
    const Ref<BaseShipController> ship = Ship();
    ShipOrders orders = ship ? ShipOrders::Of(*ship) : ShipOrders();
    if (const auto* details = Object().GetInAncestors<FleetDetails>()) orders.CanMove &= !details->AwaitsMove();
    Show(orders);
    std::string why = ship && !orders.IsInFactory ? WhyNoWorkOn(*ship) : "";
    if (why.empty()) why = WhyNoRefit(ship.Get());
    Context::Root().SetItem("dialog.fleetmanager.whyNoWork", Context::Root().Process(why));
}

void ShipDetailsPanel::OnCreated() {
    Show(ShipOrders());
    ShowPage(false);
}

void ShipDetailsPanel::ShowPage(bool isShip) {
    Context::Root().SetItem("dialog.fleetmanager.page", isShip ? "_ship" : "");
    m_ShipPage->SetActive(isShip);
    m_FleetPage->SetActive(!isShip);
}

void ShipDetailsPanel::OnRefitClick() {
    const Ref<BaseShipController> ship = Ship();
    if (ship) OpenDialog<RefitShipInitData>(ship->Id());
}

void ShipDetailsPanel::OnMoveClick() {
    if (auto* details = Object().GetInAncestors<FleetDetails>()) details->BeginMove();
}

void ShipDetailsPanel::OnTakeOutClick() {
    const Ref<BaseShipController> ship = Ship();
    auto* details = Object().GetInAncestors<FleetDetails>();
    const Ref<BaseFleetController> fleet = details ? details->Fleet() : nullptr;
    if (ship && fleet) details->TakeOut(ShipTransfers::SlotOf(*fleet, *ship));
}

void ShipDetailsPanel::OnRefitAccelClick() {
    FinishWorkIn(BaseNames::BUILD_QUEUE_SHIP_CONSTRUCTION, &Object(), "refitship_accelerate");
}

void ShipDetailsPanel::OnCancelRefitClick() {
    if (const Ref<ModuleController> factory = MainInBase<ModuleController>(BaseNames::TAG_SHIPFACTORY))
        BaseOrders::OnCancelProcess(*factory, BuildQueues::TagOfWorkIn(BaseNames::BUILD_QUEUE_SHIP_CONSTRUCTION));
}

void ShipDetailsPanel::OnScrapClick() {
    if (const Ref<BaseShipController> ship = Ship()) BaseOrders::AskToRecycle(ship->Id());
}

}  // namespace qd
