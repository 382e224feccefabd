#include "Game/UIControllers/Crafting/CoreExtractionDialog.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/ShipWork.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(CoreExtractionDialogController)

static const std::vector<std::string>& HullsWith(std::string_view coreType) {
    static const std::vector<std::string> NONE;
    const auto& hulls = GameState::CurrentLists().CoreLookupDictionary;
    const auto found = hulls.find(std::string(coreType));
    return found == hulls.end() ? NONE : found->second;
}

void CoreExtractionDialogController::InitDialog(CoreExtractionInitData& record) {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return Close();
    mCoreType = record.CoreType;
    Object().Get<ContextPathComponent>()->SetPath("/objects." + mCoreType);
    doors::RootView::OnBaseChanged.Add<&CoreExtractionDialogController::PopulateList>(this);
    PopulateList();
}

void CoreExtractionDialogController::PopulateList() {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return;
    const std::vector<std::string>& hulls = HullsWith(mCoreType);
    std::vector<Ref<BaseShipController>> ships;
    for (const auto& ship : base->FindAllObjectsOf<BaseShipController>())
        if (!ship->IsDisposed() && !ship->IsInFleet() && std::ranges::find(hulls, ship->ShipType()) != hulls.end()
            && WhyNoWorkOn(*ship).empty() && ship->Node().GetValueOrElse("type.noRecycle", 0) == 0)
            ships.push_back(ship);
    std::ranges::stable_sort(ships, std::ranges::greater(),
        [](const auto& ship) { return ship->Node().GetValueOrElse("type.sortOrder", 0); });
    std::vector<std::string> paths;
    for (const auto& ship : ships) paths.push_back(ship->Path());
    m_Table->ShowItems(paths);
}

void CoreExtractionDialogController::OnScrapPressed() {
    if (const std::string id = m_RightPanel->ChosenId(); !id.empty()) BaseOrders::AskToRecycle(id);
}

void CoreExtractionDialogController::OnHelpPressed() {
    CloseAll();
    OpenDialog<FleetManagerInitData>();
}

static const RegisteredDialog CORE_DIALOGS[] = {
    {"CoreExtraction", 45, 0, "UIAssets/Crafting/CoreExtractionDialog.template",
        &RegisteredDialogs::Add<CoreExtractionDialogController, CoreExtractionInitData>},
};
static const RegisteredDialogs CORES(CORE_DIALOGS);

}  // namespace qd
