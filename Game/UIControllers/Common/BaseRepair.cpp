#include "Game/UIControllers/Common/BaseRepair.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BattleResults/BattleResultController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/Utils/PlayerNames.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static constexpr std::string_view QUESTION = "BaseRepair";

// Finds the last attack on the base, for the popup that offers the repair. The server sends the results of battles in
// any order.
static const BattleResultController* FindLastRaid(const BaseController& base) {
    const BattleResultController* last = nullptr;
    for (const auto& result : base.FindAllObjectsOf<BattleResultController>()) {
        if (result->IsDisposed() || !result->IsComplete() || result->CurrentPlayerAttacker()) continue;
        if (!last || result->TimeSince() <= last->TimeSince()) last = result.Get();
    }
    return last;
}

// Lists the damaged buildings for the popup that offers the repair, the worst first. Returns false if there are none.
static bool WriteDamage(const BaseController& base) {
    std::vector<Ref<Context>> ruins;
    for (const auto& module : base.FindAllObjectsOf<ModuleController>()) {
        const float health = module->Node().GetValueOrElse("health", 1.f);
        if (health >= 1) continue;
        ruins.emplace_back(New<ContextMap>());
        ruins.back()->SetItem("health", health);
        ruins.back()->SetItem("picture", module->Node().GetValueOrElse("type.largeIconSprite", ""));
    }
    std::ranges::stable_sort(ruins, {}, [](const Ref<Context>& ruin) { return ruin->GetValueOrElse("health", 1.f); });
    Context::Root().SetItem("dialog.baseRepair.damaged", static_cast<int>(ruins.size()));
    Context::Root().Get<ContextList>("dialog.baseRepair.ruins")->Replace(ruins);
    return !ruins.empty();
}

// The player doesn't want to pay for the repair. Everything may be repaired by now.
static void Decline() {
    const Ref<BaseController> base = doors::RootView::Base();
    if (base && WriteDamage(*base)) BaseOrders::OnDeclineInstantRepair();
    else BaseOrders::OnRepairBaseStarted();
}

void SpawnBaseRepairDialog(std::string_view storeId) {
    const Context* store = Context::Root().Exists("instances.base." + std::string(storeId));
    const int cost = store ? store->GetValueOrElse("repairAll", 0) : 0;
    const Ref<BaseController> base = doors::RootView::Base();
    // everything has been repaired meanwhile
    if (base && !WriteDamage(*base)) return BaseOrders::OnRepairBaseStarted();
    // The base's state is `Normal` as soon as the repairs have begun. The player then pays to finish them at once.
    const bool isRepairing = base && base->CurrentBaseState == BaseController::BaseState::Normal;
    const auto question = New<SpendConfirmInitData>(cost,
        Call::Make<&BaseOrders::OnConfirmInstantRepair>(nullptr, std::string(storeId)), nullptr,
        isRepairing ? "repairallbase_accelerate" : "repairallbase_instant");
    if (store) question->At("instances.base." + std::string(storeId) + ".repairAll");
    question->OnCancel = Call::Make<&Decline>(nullptr);
    // for players who lacked coins and come back from the store
    question->OnGetCoins = Call::Make<&BaseOrders::AskToRepairAll>(nullptr);
    question->AlwaysShow = question->ShowZeroAsFree = true;
    question->DialogTagOverride = QUESTION;
    question->SetHideDisableCheckbox(true);
    const BattleResultController* raid = base ? FindLastRaid(*base) : nullptr;
    std::string end;
    if (raid) {
        end = raid->CurrentPlayerWinner() ? "won" : "lost";
        Context::Root().SetPlainText("dialog.baseRepair.enemy", PlayerNameForDisplay(raid->OpponentName()));
        if (const std::string enemy = raid->Opponent(); Context::Root().Exists("people." + enemy))
            question->SetText("playerId", enemy);
    }
    question->SetText("title", end.empty() ? "[/s.as_base_basedamaged_title]" : "[/s.base_repair_title_" + end + "]");
    const char* text = "[/s.commence_base_repair_confirmation_text]";
    if (cost < 1) text = "[/s.commence_free_base_repair_confirmation_text]";
    else if (isRepairing) text = "[/s.commence_base_repair_confirmation_repairing_text]";
    question->SetText("text", end.empty() ? text : "[/s.base_repair_" + end + "] " + text)
        .SetText("ruins", "shown")
        .SetText("cancelText", "[/s.base_under_attack_later]")
        .SetText("confirmText", "[/s.dialog_baserepair_visual_instantrepair_value]");
    if (cost > 0 && !isRepairing)
        question->SetText("cancelText", "[/s.common_dialog_acceptOrGetResourcesButtonRepair_accept_value]");
    UIManager::Inst().QueueDialog(question);
}

void EndBaseRepairDialog() { UIManager::Inst().CloseDialogWithTag(QUESTION); }

bool WaitsForRepair(const ModuleController& module) {
    return module.GetCurrentStateTag() == "repair" && module.Node().GetValueOrElse("visstate", "") != "repairing";
}

std::string TextOfWork(const ModuleController& module) {
    return WaitsForRepair(module) ? "[/s.base_page_ruin_normal]"
                                  : fmt::format("[/s.base_page_state_{}]", module.GetCurrentStateTag());
}

}  // namespace qd
