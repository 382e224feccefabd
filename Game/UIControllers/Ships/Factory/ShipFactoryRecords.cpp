#include "Game/UIControllers/Ships/Factory/ShipFactoryRecords.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/PlayerHulls.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/BaseOrders.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Console.h"

namespace qd {

static constexpr Logger shipFactoryLog{"ShipFactoryInitData"};

bool ShipFactoryInitData::CanLoadDialog() {
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<ModuleController> factory = base ? base->GetMainBaseObject<ModuleController>(BaseNames::TAG_SHIPFACTORY) : nullptr;
    if (doors::RootView::BaseInCombat()) doors::Popups::Add({.Tag = "buap", .ContextString = "/dialog.messagebox.buap"});
    else if (factory && !factory->IsPowered()) BaseOrders::SpawnModuleUnpoweredDialog(factory->FullContextStr());
    else return factory && DialogInitProperties::CanLoadDialog();
    return false;
}
bool ShipFactoryInitData::TemplateReadyShouldContinueLoad() { return !doors::RootView::BaseInCombat() && DialogInitProperties::TemplateReadyShouldContinueLoad(); }
void ShipFactoryInitData::OnDialogLoaded(DialogController* dialog) {
    DialogInitProperties::OnDialogLoaded(dialog);
    NOT_BUILT("ScriptTriggerController.OnUIEvent", IsRefit() ? "Ship Factory Refit" : "Ship Factory New");
}

void EditNewShipInitData::PreInit() {
    ShipFactoryInitData::PreInit();
    const std::string wanted = Context::Root().GetValueOrElse("hud.missionTarget", "");              // by the present mission
    if (ShipType.empty() && Context::Root().GetValueOrElse("objects." + wanted + ".tag", "") == "Hull") ShipType = wanted;
    if (!PlayerHulls::CanBuild(ShipType)) ShipType = PlayerHulls::Default();
}
bool EditNewShipInitData::CanLoadDialog() {
    if (!ShipType.empty()) return ShipFactoryInitData::CanLoadDialog();
    shipFactoryLog.Remote("ERROR.EditNewShipInitData.CanLoadDialog", "Unable to find a valid ship to edit.");
    return false;
}
RefitShipInitData::RefitShipInitData(const BaseShipController& ship) : ShipId(ship.Id()), mIsValid(ship.IsAvailableShip()) {
    if (!mIsValid) shipFactoryLog.Remote("ERROR.RefitShipInitData.RefitShipInitData", "RefitShipInitData should not be created for a template hull");
}

}  // namespace qd
