#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/Modules/BaseProcesses.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/TimeTokens.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/BaseRepair.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/Utils/Prices/PriceQuote.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// The player has agreed to the price. If it has risen since the popup opened, because a discount has ended, nothing is
// bought.
static void OnFinishConfirmed(Ref<ProgressWithCostProcess> process, std::string_view moduleId, std::string_view tag,
    int coins, std::string_view name) {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (process->IsDisposed()) return;
    if (process->Cost() > coins) return PriceQuote::ShowNothingBought(name);
    const auto* module = FindInBase<ModuleController>(moduleId);
    // A repair must have begun before the player can finish it for coins. This order begins it.
    if (module && tag == "repair" && WaitsForRepair(*module)) BaseOrders::OnDeclineInstantRepair();
    if (comms)
        PendingOrder::Send(fmt::format("[/instances.base.{0}.stateTag][/instances.base.{0}.{1}.tag]", moduleId, tag),
            [&] { comms->AccelProcess(moduleId, tag); });
}

void FinishNow(
    const ModuleController& module, const SceneObject* source, std::string_view analyticsReason, PriceOnButton shown) {
    const ProgressWithCostProcess* process = module.CurrentProcess();
    if (!process || process->Cost() < 0) return;  // the price isn't known yet
    if (TimeTokens::CanSpeedUp(module.FullContextStr()))
        OpenDialog<TimeTokensUsageDialogInitData>(module.FullContextStr());
    else FinishForCoins(module, source, analyticsReason, shown);
}

static void AskToFinish(const ModuleController& module, ProgressWithCostProcess* work, std::string_view tag,
    const SceneObject* source, std::string_view analyticsReason, PriceOnButton shown) {
    const Ref<ProgressWithCostProcess> process = work;
    if (!process || process->Cost() < 0) return;
    const char* name = tag == "repairfleet" ? "[repairing.name]" : "[type.name]";
    const Ref<Call> confirm = Call::Make<&OnFinishConfirmed>(
        nullptr, process, module.Id(), std::string(tag), process->Cost(), module.Node().Process(name));
    const auto question = New<SpendConfirmInitData>(process->Cost(), confirm, source, analyticsReason);
    question->CostNow.Set<&ProgressWithCostProcess::Cost>(process.Get());
    question->Work = process;
    if (shown == PriceOnButton::NO) question->AlwaysShow = question->HideCheckbox = true;
    question->For(module.Node(), name).SetText("text", "[/s.finish_now_question]");
    UIManager::Inst().QueueDialog(question);
}

void FinishForCoins(
    const ModuleController& module, const SceneObject* source, std::string_view analyticsReason, PriceOnButton shown) {
    AskToFinish(module, module.CurrentProcess(), module.GetCurrentStateTag(), source, analyticsReason, shown);
}

void FinishWorkIn(
    std::string_view queue, const SceneObject* source, std::string_view analyticsReason, PriceOnButton shown) {
    const Ref<BaseController> base = doors::RootView::Base();
    const ModuleController* module = base ? base->Queues().ShowWorkOf(queue) : nullptr;
    if (!module) return;
    const Ref<ProgressWithCostProcess> work = base->Queues().WorkIn(queue);
    if (work.Get() == module->CurrentProcess()) FinishNow(*module, source, analyticsReason, shown);
    else AskToFinish(*module, work.Get(), BuildQueues::TagOfWorkIn(queue), source, analyticsReason, shown);
}

}  // namespace qd
