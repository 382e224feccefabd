// What the buttons do in the menus of buildings and asteroids. If a button opens a dialog, its action is in the file of
// that dialog instead.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BonusNodeController.h"
#include "Game/Controllers/Base/MinedResources.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/Popups.h"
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

// Waits until the server has confirmed an order. Meanwhile the building `target` takes no other orders. If `target` is
// empty, all buildings take orders.
static void WaitForAck(std::string_view target = "") {
    (void)New<PendingOrder>(PendingOrder::From::ELSEWHERE)->BeginWithAck(target);
}

static void Bank(ModuleController& mine) {
    doors::RootView::BaseComms()->Bank(mine.Id());
    WaitForAck();
}

static void BankAll(ModuleController& mine) {
    doors::RootView::BaseComms()->BankAll(mine.Id());
    WaitForAck();
}

static void AskForHelp(ModuleController& module) {
    if (PendingOrder::IsAnyUnderWay(module.Id())) return;  // the server would refuse a second request
    doors::RootView::BaseComms()->RequestHelpProcess(module.Id(), module.GetCurrentStateTag());
    WaitForAck(module.Id());
}

static std::string WhyNotBank(const ModuleController& mine) {
    return MinedResources::HasRoomFor(mine.Node()) ? "" : "[/s.context_menu_storage_full]";
}

static std::string WhyNotBankAll(const ModuleController& mine) {
    const auto hasRoom = [](const ProductionModuleController& other) {
        return MinedResources::HasRoomFor(other.Node());
    };
    return FindInBase<ProductionModuleController>(hasRoom) ? "" : WhyNotBank(mine);
}

static const MenuAction<ModuleController> MODULE_MENU[] = {
    // clang-format off
    {ContextButton::Instant, &Finish},
    {ContextButton::Alliance_Help, &AskForHelp},
    {ContextButton::Cancel, [](ModuleController& module) { BaseOrders::OnCancelProcess(module); }},
    {ContextButton::Manage, [](ModuleController& module) { module.EditModule(); }},
    {ContextButton::Dispose, [](ModuleController& module) { BaseOrders::AskToRecycle(module.Id()); }},
    // `Repair` repairs the whole base without coins, `Repair_All` offers to do it at once for coins
    {ContextButton::Repair, [](ModuleController&) { BaseOrders::OnDeclineInstantRepair(); }},
    {ContextButton::Repair_All, [](ModuleController&) { BaseOrders::AskToRepairAll(); }},
    {ContextButton::Bank, &Bank, &WhyNotBank},
    {ContextButton::Bank_All, &BankAll, &WhyNotBankAll},
    {ContextButton::Bank_Ore, &BankAll, &WhyNotBankAll},
    {ContextButton::Bank_Helium3, &BankAll, &WhyNotBankAll},
    // clang-format on
};
static const MenuActions<ModuleController> MODULES(MODULE_MENU);

static void RemoveAsteroid(std::string_view button, std::string_view id) {
    if (button == "ok" && !PendingOrder::IsAnyUnderWay(id)) BaseOrders::SendRecycling(id);
}

static void AskAndRemove(BonusNodeController& asteroid) {
    doors::Popups::Add({.Tag = "removeasteroid",
        .Title = "[/s.context_menu_asteroid_remove]",
        .Message = "[/s.context_menu_asteroid_loss]",
        .Buttons = {{"[/s.context_menu_remove]", "ok", ButtonType::Red},
            {.Label = "[/s.common_cancel]", .Id = "cancel", .IsBackButtonDefault = true}},
        .Callback = PopupCall::Make<&RemoveAsteroid>(nullptr, std::string(asteroid.Id())),
        .ContextPath = asteroid.Path()});
}

static const MenuAction<BonusNodeController> ASTEROID_MENU[] = {{ContextButton::Dispose, &AskAndRemove}};
static const MenuActions<BonusNodeController> ASTEROIDS(ASTEROID_MENU);

}  // namespace qd
