#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Fleets/FleetDetails.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// The list of fleets. `FleetDetails` shows the chosen one.
class FleetManagerControllerV2 : public DialogController {
    DESCRIBED(FleetManagerControllerV2, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Fleets);
    REQUIRED_FIELD(WeakRef<FleetDetails>, m_Details);
    METHOD(BackButtonClose);
    DESCRIBED_END
    // Returns false while the base is attacked, or if the repair yard can't be used. A message tells the player why.
    static bool CanOpen(FleetManagerInitData& record);
    void InitDialog(FleetManagerInitData& record);
    bool GoTo(FleetManagerInitData& record);

    void BackButtonClose() override {
        if (!m_Details->GoBack()) Close();
    }
private:
    void CountReady();
    void ResponseOnFleet(const Value& item, std::string_view path);

    void ResponseOnNewFleet() { ListFleets(); }

    void ResponseOnFlag(GameFeatureController::Flag flag, int value) {
        if (flag == GameFeatureController::FLAG_IGNORE_REPAIRYARD_DAMAGE && value == 0) CloseAll();
    }

    void ResponseOnCombat(bool isAttacked) {
        if (isAttacked) Close();
    }

    void ListFleets();
};

bool FleetManagerControllerV2::CanOpen(FleetManagerInitData&) {
    return CheckAndTell(BaseWork::FLEETS) && !FleetLaunch::ShowWarningForFleetAction(*doors::RootView::Base());
}

void FleetManagerControllerV2::InitDialog(FleetManagerInitData& record) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (!fleets) return Close();
    doors::RootView::OnBaseCombatStateChanged.Add<&FleetManagerControllerV2::ResponseOnCombat>(this);
    fleets->OnNewProxyFleet.Add<&FleetManagerControllerV2::ResponseOnNewFleet>(this);
    fleets->OnObjectRemoved.Add<&FleetManagerControllerV2::ResponseOnNewFleet>(this);
    m_Fleets->OnItemSelected.Add<&FleetManagerControllerV2::ResponseOnFleet>(this);
    if (const Ref<GameFeatureController> features = doors::RootView::Base()->FindFirstObj<GameFeatureController>())
        features->OnFlagChanged.Add<&FleetManagerControllerV2::ResponseOnFlag>(this);
    ListFleets();
    doors::RootView::OnBaseChanged.Add<&FleetManagerControllerV2::CountReady>(this);
    CountReady();
    GoTo(record);
}

bool FleetManagerControllerV2::GoTo(FleetManagerInitData& record) {
    const IZelTableDataView* list = m_Fleets->Data();
    if (!list || list->Count() == 0) return true;
    if (record.FleetId.empty()
        || !m_Fleets->Choose(Value("/" + std::string(FleetManager::CONTEXT_PATH) + "." + record.FleetId)))
        m_Fleets->Choose(list->GetItem(0));
    else if (record.Wanted == FleetManagerInitData::Wish::ADD_SHIP) m_Details->AddShip(record.ShipId);
    return true;
}

// The level of the bridge that brings the player another fleet. Null if there is no such level.
static const Context* BridgeForNextFleet() {
    const Ref<FleetManager> manager = doors::RootView::Fleets();
    const int fleets = manager ? static_cast<int>(manager->ProxyFleets().size()) : 0;
    std::string path = "instances.base.Outpost.type";
    for (const Context* bridge = Context::Root().Exists(path); bridge;
        bridge = Context::Root().Exists(path += ".upgradesTo"))
        if (bridge->GetValueOrElse("fleets", 0) > fleets) return bridge;
    return nullptr;
}

// The row below the fleets, which says what brings the next one. A tap leads there.
class NextFleetRow : public ZelBehaviour {
    DESCRIBED(NextFleetRow, ZelBehaviour)
    METHOD(OnNextFleetClick);
    DESCRIBED_END
public:
    void OnNextFleetClick() {
        if (const Context* bridge = BridgeForNextFleet())
            ResearchHelper::LeadToModule(bridge->GetValueOrElse("type", ""));
    }
};
DESCRIBE(NextFleetRow)

void FleetManagerControllerV2::ListFleets() {
    const Ref<FleetManager> manager = doors::RootView::Fleets();
    if (!manager) return;
    const std::vector<Ref<ProxyFleet>> fleets = manager->ProxyFleets();
    std::vector<std::string> paths;
    for (const auto& fleet : fleets)
        if (fleet->CurrentContext()) paths.push_back(fleet->Path());
    if (const Context* bridge = BridgeForNextFleet()) paths.push_back(bridge->Process("[/s.fleets_next_bridge]"));
    m_Fleets->ShowItems(paths);
}

void FleetManagerControllerV2::CountReady() {
    const Ref<FleetManager> manager = doors::RootView::Fleets();
    if (!manager) return;
    const auto fleets = manager->ProxyFleets();
    Context::Root().SetItem("dialog.fleetmanager.fleets", static_cast<int>(fleets.size()));
    Context::Root().SetItem("dialog.fleetmanager.ready",
        static_cast<int>(std::ranges::count_if(
            fleets, [](const auto& fleet) { return StatusNow(fleet->BaseFleet()) == FleetStatus::READY; })));
}

void FleetManagerControllerV2::ResponseOnFleet(const Value& /*item*/, std::string_view path) {
    const std::string id(path.substr(path.rfind('.') + 1));
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (!fleets || !fleets->GetFleetFromBaseId(id)) return;
    fleets->SelectFleetLater(id);
    m_Details->SetFleet(id);
}

static const RegisteredDialog FLEET_DIALOGS[] = {
    {"Repair Yard", 50, 8, "UIAssets/Fleets/FleetManagerDialogV2.template",
        &RegisteredDialogs::Add<FleetManagerControllerV2, FleetManagerInitData>},
};
static const RegisteredDialogs FLEETS(FLEET_DIALOGS);

DESCRIBE(FleetManagerControllerV2)

}  // namespace qd
