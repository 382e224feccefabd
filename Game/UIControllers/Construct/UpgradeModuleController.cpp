#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Game/UIControllers/Events/DialogList.h"
#include "Game/Views/BaseOrders.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Depths.h"

namespace qd {

// The next level of a building: what it costs and needs, and what stands in its way.
class UpgradeModuleController : public DialogController {
    DESCRIBED(UpgradeModuleController, DialogController)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mPathComponent);
    REQUIRED_FIELD(WeakRef<StatsList>, m_Stats);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Needs);
    FIELD(TemplateRef, m_NeedRow);
    METHOD(OnUpgradeClicked);
    METHOD(OnUpgradeInstantClicked);
    METHOD(OnBuyMissingClicked);
    METHOD(OnInstantCurrentBuildClick);
    METHOD(OnCancelCurrentBuildClick);
    DESCRIBED_END
public:
    void InitDialog(UpgradeModuleInitData& record) {
        mModuleId = record.ModuleId;
        const auto* module = Module();
        if (!module) return Close();
        module->Comms()->Refresh();
        mPathComponent->SetPath("/" + module->FullContextStr());
        m_Stats->SetOther("/objects." + module->Node().GetValueOrElse("type.type", ""));       // what it is now
        ShowNeeds(module->Node());
        NOT_BUILT("ModifiedCostReference: modifiers of upgrades; TriggerModuleUpgradeMission: missions for what is missing");
    }
    void OnUpgradeClicked() { Order(false); }
    void OnBuyMissingClicked() {
        if (const auto* module = Module()) module->Comms()->PurchaseResources(mModuleId);
    }
    void OnUpgradeInstantClicked() {
        const auto* module = Module();
        const int cost = module ? module->Node().GetValueOrElse("type.upgradesTo.cost.Coins", -1) : -1;
        if (cost >= 0) UIManager::Inst().QueueDialog(New<SpendConfirmInitData>(cost, Call::Make<&UpgradeModuleController::OrderInstant>(this), &Object(), "upgrademodule_instant"));
    }
    // What is being built now holds the queue.
    void OnInstantCurrentBuildClick() {
        if (const auto* busy = doors::RootView::Base()->Queues().GetCurrentBuildingModule(BaseNames::BUILD_QUEUE_BUILD)) FinishNow(*busy, &Object(), "build_accelerateblocker");
    }
    void OnCancelCurrentBuildClick() {
        if (auto* busy = doors::RootView::Base()->Queues().GetCurrentBuildingModule(BaseNames::BUILD_QUEUE_BUILD)) BaseOrders::OnCancelProcess(*busy);
    }
private:
    ModuleController* Module() const {
        const Ref<BaseController> base = doors::RootView::Base();
        return base ? base->FindObj<ModuleController>(mModuleId) : nullptr;
    }
    void OrderInstant() { Order(true); }
    void Order(bool isInstant) {
        const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
        Close();
        if (comms) comms->Upgrade(mModuleId, isInstant);
    }
    // Its own present level is no news.
    void ShowNeeds(const Context& node) {
        const Context* next = node.Exists("type.upgradesTo");
        const Template* row = m_NeedRow.Get();
        if (!next || !row || next->GetValueOrElse("cb", 0) == 1) return;
        const std::string needs = next->GetValueOrElse("dependsOn", ""), own = node.GetValueOrElse("type.type", "");
        for (const std::string_view path : Split(needs, ',')) {
            const Context* need = path.empty() ? nullptr : Context::Root().Exists(path);
            if (need && need->GetValueOrElse("type", "") != own) AddRowTo(*m_Needs, *row).GetOrAdd<ContextPathComponent>().SetPath("/" + std::string(path));
        }
    }
    std::string mModuleId;
};
DESCRIBE(UpgradeModuleController)

static const DialogRow UPGRADE_DIALOG[] = {
    {"Upgrade Module", 50, 10, "UIAssets/Construct/UpgradeModuleDialog.template", &DialogList::Add<UpgradeModuleController, UpgradeModuleInitData>},
};
static const DialogList UPGRADE(UPGRADE_DIALOG);

}  // namespace qd
