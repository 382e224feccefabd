#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/ShipWork.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Fleets/FleetDialogs.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Lets the player choose which of their ships gets an upgrade for its hull. The list contains only ships that can use
// this kind of upgrade.
class HullTokenEquipDialogController : public DialogController {
    DESCRIBED(HullTokenEquipDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_RightPanel);
    METHOD(OnEquipPressed);
    METHOD(OnFleetPressed);
    DESCRIBED_END
    void InitDialog(HullTokenEquipInitData& record);
    void OnEquipPressed();
    void OnFleetPressed();
private:
    void PopulateList();
    void ResponseOnShipUpgraded();
    std::string mShipType;
};

void HullTokenEquipDialogController::InitDialog(HullTokenEquipInitData& record) {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return Close();
    mShipType = record.ShipType;
    Object().Get<ContextPathComponent>()->SetPath("/objects." + mShipType);
    base->OnShipUpgraded.Add<&HullTokenEquipDialogController::ResponseOnShipUpgraded>(this);
    // updates the list, since a ship may have been repaired and can be upgraded now
    doors::RootView::OnBaseChanged.Add<&HullTokenEquipDialogController::PopulateList>(this);
    PopulateList();
}

// Lists the ships. Those that can be upgraded now come first, and among them the best ones. Of equally good ships,
// those that belong to no fleet come first.
void HullTokenEquipDialogController::PopulateList() {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return;
    const std::string left = "objects." + mShipType + ".consumableContext.displayCount";
    if (Context::Root().GetValueOrElse(left, 0) < 1) return Close();
    std::vector<Ref<BaseShipController>> ships;
    for (const auto& ship : base->FindAllObjectsOf<BaseShipController>())
        if (ship->IsAvailableShip() && ship->ShipType() == mShipType) {
            ship->Node().SetItem("whyNoUpgrade", WhyNoWorkOn(*ship));
            ships.push_back(ship);
        }
    std::ranges::stable_sort(ships, {}, [](const auto& ship) {
        const Context& node = ship->Node();
        return std::tuple(!node.GetValueOrElse("whyNoUpgrade", "").empty(), -node.GetValueOrElse("type.sortOrder", 0),
            node.GetValueOrElse("Fleet.index", -1));
    });
    std::vector<std::string> paths;
    for (const auto& ship : ships) paths.push_back(ship->Path());
    m_Table->ShowItems(paths);
}

void HullTokenEquipDialogController::OnEquipPressed() {
    const Ref<BaseShipController> ship = FindInBase<BaseShipController>(m_RightPanel->ChosenId());
    if (ship) OpenDialog<ShipUpgradeInitData>(ship->Id());
}

void HullTokenEquipDialogController::OnFleetPressed() {
    if (const Ref<BaseShipController> ship = FindInBase<BaseShipController>(m_RightPanel->ChosenId()))
        ShowFleetOf(*ship);
}

void HullTokenEquipDialogController::ResponseOnShipUpgraded() {
    AudioEngine::PlayBank("uishipupgrade");
    PopulateList();
}

static const RegisteredDialog TOKEN_DIALOGS[] = {
    {"EquipToken", 50, 0, "UIAssets/Fleets/HullTokenEquipDialog.template",
        &RegisteredDialogs::Add<HullTokenEquipDialogController, HullTokenEquipInitData>},
};
static const RegisteredDialogs TOKENS(TOKEN_DIALOGS);

DESCRIBE(HullTokenEquipDialogController)

}  // namespace qd
