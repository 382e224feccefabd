#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/Modules/BaseProcesses.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/BaseRepair.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Game/UIControllers/Construct/UpgradeMissionPanel.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Game/Utils/Prices/PriceQuote.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include <fmt/format.h>

namespace qd {

// Orders the upgrade to the level `type`. If the building has reached this level meanwhile, sends nothing, since the
// server would begin the next level.
static void SendUpgrade(Order::Way way, std::string_view moduleId, std::string_view type) {
    const auto* module = FindInBase<ModuleController>(moduleId);
    if (!module || module->Node().GetValueOrElse("type.upgradesTo.type", "") != type)
        return PriceQuote::ShowNothingBought(fmt::format("[/objects.{}.name:X]", type));
    if (way == Order::Way::BUYS_MISSING) module->Comms()->PurchaseResources(moduleId);
    else module->Comms()->Upgrade(moduleId, way == Order::Way::AT_ONCE);
}

// Whether the building has other work that must end before an upgrade. A repair that hasn't begun doesn't count.
static bool IsAtWork(const ModuleController& module) {
    const ProgressWithCostProcess* work = module.CurrentProcess();
    return work && !work->IsPaused() && module.GetCurrentStateTag() != "unpow";
}

// Shows the next level of a building: its price, its requirements, and why the upgrade can't begin now.
class UpgradeModuleController : public DialogController {
    DESCRIBED(UpgradeModuleController, DialogController)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mPathComponent);
    REQUIRED_FIELD(WeakRef<StatsList>, m_Stats);
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Bridge);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Blocked);
    REQUIRED_FIELD(WeakRef<UpgradeMissionPanel>, mMisPanel);
    METHOD(OnInstantCurrentBuildClick);
    METHOD(OnCancelCurrentBuildClick);
    METHOD(OnRecycleClicked);
    DESCRIBED_END
public:
    void InitDialog(UpgradeModuleInitData& record) {
        mModuleId = record.ModuleId;
        const auto* module = Module();
        if (!module) return Close();
        module->Comms()->Refresh();
        mPathComponent->SetPath(module->Path());
        Refresh();
    }

    // Called if this dialog is requested again while it is open. Returns true if it already shows this building.
    // Otherwise it is opened anew.
    bool GoTo(const UpgradeModuleInitData& record) { return record.ModuleId == mModuleId; }

    void OnInstantCurrentBuildClick() {
        constexpr std::string_view REASON = "build_accelerateblocker";
        if (!BuildQueues::TagOfWorkIn(BaseNames::BUILD_QUEUE_BUILD).empty())
            FinishWorkIn(BaseNames::BUILD_QUEUE_BUILD, &Object(), REASON);
        else if (const auto* module = Module()) FinishNow(*module, &Object(), REASON);
    }

    void OnCancelCurrentBuildClick() {
        if (auto* busy = Busy())
            BaseOrders::OnCancelProcess(*busy, BuildQueues::TagOfWorkIn(BaseNames::BUILD_QUEUE_BUILD));
    }

    // Opens the dialog for recycling. If the player recycles the building there, this dialog closes.
    void OnRecycleClicked() { BaseOrders::AskToRecycle(mModuleId); }
protected:
    void OnCreated() override {
        DialogController::OnCreated();
        doors::RootView::OnBaseChanged.Add<&UpgradeModuleController::Refresh>(this);
    }
private:
    void Refresh() {
        const auto* module = Module();
        if (!module) return Close();

        // The value is a link to a list of stats. The last part of the link is the name of the list.
        const std::string list(module->Node().GetRawValue("type.upgradeStats").Text());
        m_Stats->SetList(std::string_view(list).substr(list.rfind('.') + 1));
        // shows the stats of the present level beside those of the next one
        m_Stats->SetOther("/objects." + module->Node().GetValueOrElse("type.type", ""));
        const bool isAtWork = IsAtWork(*module);
        Context::Root().SetItem("dialog.upgradeModule.isHighest", module->IsMaxLevel() ? 1 : 0);
        Context::Root().SetItem("dialog.upgradeModule.canRecycle", BaseOrders::CanRecycle(*module) ? 1 : 0);
        const Context* next = Next();
        if (!next) return;
        const bool isPossible = BaseCounts::HasRoom(*next),
                   isBusy = Context::Root().GetValueOrElse("buildqueues.build.type", "none") != "none";
        const std::string type = next->GetValueOrElse("type", "");
        m_Order->SetOrder({.Item = "/objects." + type,
            .Worker = mModuleId,
            .Reason = "upgrademodule",
            .Send = Order::Sender::Make<&SendUpgrade>(nullptr, mModuleId, type)});
        // If the upgrade requires a higher level of the bridge, the dialog shows only this requirement. Otherwise the
        // player might first spend coins on another requirement.
        const std::string bridge = isPossible ? std::string() : DependencyUtils::GetBridgeFor(*next);
        ShowBlocked(*module, isBusy);
        const char *foot = isBusy || isAtWork ? "blocked" : "buy", *obstacle = bridge.empty() ? "needs" : "bridge";
        // A damaged building must be repaired before its upgrade. During the upgrade, "repair all" would skip it.
        std::string why = WaitsForRepair(*module) ? Context::Root().Process("[/s.fleets_why_damaged]") : "";
        if (!BaseQueueAgent::IsPowered(*module)) why = module->Node().Process("[/s.dialog_unpowered_message]");
        Context::Root().SetItem("dialog.upgradeModule.why", isPossible ? why : "");
        Context::Root().SetItem("dialog.upgradeModule.foot", isPossible && why.empty() ? foot : obstacle);
        if (bridge.empty()) mMisPanel->Init(mModuleId, *next);
        else mMisPanel->Object().SetActive(false);
        if (m_Bridge->Path() != (bridge.empty() ? "/" : bridge)) m_Bridge->SetPath(bridge.empty() ? "/" : bridge);
    }

    // Shows the work that prevents the upgrade: what is being built in the base now, or, if there is nothing, the work
    // in this building.
    void ShowBlocked(const ModuleController& module, bool isQueueBusy) {
        const std::string own = fmt::format("[/s.base_page_state_{}]", module.GetCurrentStateTag()),
                          path = isQueueBusy ? "/buildqueues.build.build"
                                             : "/" + std::string(module.ProgressFullContextStr());
        Context::Root().SetItem(
            "dialog.upgradeModule.busy", module.Node().Process(isQueueBusy ? "[/s.hud_build_busy]" : own));
        if (m_Blocked->Path() != path) m_Blocked->SetPath(path);
    }

    ModuleController* Busy() const {
        const Ref<BaseController> base = doors::RootView::Base();
        ModuleController* building = base ? base->Queues().ShowWorkOf(BaseNames::BUILD_QUEUE_BUILD) : nullptr;
        return building ? building : Module();
    }

    ModuleController* Module() const { return FindInBase<ModuleController>(mModuleId); }

    const Context* Next() const {
        const auto* module = Module();
        return module ? module->Node().Exists("type.upgradesTo") : nullptr;
    }

    std::string mModuleId;
};
DESCRIBE(UpgradeModuleController)

static const RegisteredDialog UPGRADE_DIALOG[] = {
    {"Upgrade Module", 50, 10, "UIAssets/Construct/UpgradeModuleDialog.template",
        &RegisteredDialogs::Add<UpgradeModuleController, UpgradeModuleInitData>},
};
static const RegisteredDialogs UPGRADE(UPGRADE_DIALOG);

static const MenuAction<ModuleController> UPGRADE_MENU[] = {
    {ContextButton::Upgrade, [](ModuleController& module) { OpenDialog<UpgradeModuleInitData>(module.Id()); }}};
static const MenuActions<ModuleController> UPGRADES(UPGRADE_MENU);

}  // namespace qd
