// What the buttons of the context menu do in the player's base.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BonusNodeController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/ContextButton.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Views/BaseOrders.h"
#include "Game/Views/BaseView.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static constexpr Logger baseMenuLog{"BaseView"};

static void PressOnModule(ModuleController& module, ContextButton button) {
    using enum ContextButton;
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    const std::string& id = module.Id();
    switch (button) {
        case Build: return OpenDialog<EditNewShipInitData>();
        case Manage_Fleet: return OpenDialog<FleetManagerInitData>();
        case Craft: return OpenDialog<CraftingInitData>();
        case Manage_Fleet_Commander: return OpenDialog<FleetCommanderInitData>();
        case Cancel: return BaseOrders::OnCancelProcess(module);
        case Repair_All: return comms->RepairAllStore();
        case Bank: return comms->Bank(id);
        case Bank_All: case Bank_Ore: case Bank_Helium3: return comms->BankAll(id);
        case Upgrade: return OpenDialog<UpgradeModuleInitData>(id);
        case Manage: return module.EditModule();
        case Dispose: return comms->RecycleRequest(id);     // it asks back
        case Research: case Research_Ship: case Research_Tech: case Research_Weapon: case Research_Base_Officer: return OpenDialog<ResearchDialogInitData>(id);
        default: NOT_BUILT("the dialogs of alliances, maps and battles");
    }
}
// The server has opened what "Manage" asked for. An open dialog takes it by itself.
void BaseView::OnNewEditModule(EditModuleController& design) {
    if (!UIManager::Inst().DialogPackageWithTagExists("Manage Module")) UIManager::Inst().QueueDialog(New<ManageModuleInitData>(design.Id()));
}
void BaseView::OnContextMenuClick(ObjectController* target, ContextButton button) {
    baseMenuLog.Info("Context Menu Click: ", EnumName(button), ", Target: ", target ? TypeName(typeid(*target)) : "null", ", TargetID: ", target ? target->Id() : "null");
    if (auto* module = dynamic_cast<ModuleController*>(target)) PressOnModule(*module, button);
    else if (dynamic_cast<BonusNodeController*>(target) && button == ContextButton::Dispose) doors::RootView::BaseComms()->Recycle(target->Id());
    else NOT_BUILT("ProxyFleet: leaving the market");
}

}  // namespace qd
