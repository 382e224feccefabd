// What a building, or an asteroid beside it, does at once when its menu is asked: orders to the server. Dialogs have
// their rows beside them.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BonusNodeController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static void Finish(ModuleController& module) {
    const DialogPackage* menu = UIManager::Inst().GetDialogPackageWithTag("ContextMenu");
    const std::string state(module.GetCurrentStateTag());
    FinishNow(module, menu && menu->Dialog() ? &menu->Dialog()->Object() : nullptr,
        (state == "repair" ? "repairmodule" : state) + "_contextmenu");
}

static void BankAll(ModuleController& mine) { doors::RootView::BaseComms()->BankAll(mine.Id()); }

static const MenuAction<ModuleController> MODULE_MENU[] = {
    // clang-format off
    {ContextButton::Instant, &Finish},
    {ContextButton::Alliance_Help, [](ModuleController& module) { doors::RootView::BaseComms()->RequestHelpProcess(module.Id(), module.GetCurrentStateTag()); }},
    {ContextButton::Cancel, [](ModuleController& module) { BaseOrders::OnCancelProcess(module); }},
    {ContextButton::Manage, [](ModuleController& module) { module.EditModule(); }},
    {ContextButton::Dispose, [](ModuleController& module) { doors::RootView::BaseComms()->RecycleRequest(module.Id()); }},      // it asks back
    {ContextButton::Repair, [](ModuleController&) { BaseOrders::OnDeclineInstantRepair(); }},  // of all, at the same time
    {ContextButton::Repair_All, [](ModuleController&) { doors::RootView::BaseComms()->RepairAllStore(); }},
    {ContextButton::Bank, [](ModuleController& mine) { doors::RootView::BaseComms()->Bank(mine.Id()); }},
    {ContextButton::Bank_All, &BankAll},
    {ContextButton::Bank_Ore, &BankAll},
    {ContextButton::Bank_Helium3, &BankAll},
    // clang-format on
};
static const MenuActions<ModuleController> MODULES(MODULE_MENU);

static const MenuAction<BonusNodeController> ASTEROID_MENU[] = {
    {ContextButton::Dispose,
        [](BonusNodeController& asteroid) { doors::RootView::BaseComms()->Recycle(asteroid.Id()); }},
};
static const MenuActions<BonusNodeController> ASTEROIDS(ASTEROID_MENU);

}  // namespace qd
