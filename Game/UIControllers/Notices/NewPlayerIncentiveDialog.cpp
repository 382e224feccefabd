#include "Game/UIControllers/Notices/NewPlayerIncentiveDialog.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/NewPlayerIncentiveController.h"
#include "Game/Doors/Dialogs.h"
#include "Game/UIControllers/Research/ResearchHelper.h"
#include "Game/Utils/Prices/CostModifier.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(NewPlayerIncentiveDialogController)

void SpawnNewPlayerIncentiveDialog() {
    UIManager::Inst().QueueDialog("New Player Incentives", "GameAssets/UI/Templates/Desktop/NewPlayerIncentive/NewPlayerIncentive.template", DialogLoadCall::EmptyCall(), 50, 1);
}

// The first kind of research that needs less time; empty if there is none.
static std::string SoonerResearch() {
    constexpr std::string_view RESEARCH = "research";
    const auto modifiers = CostModifier::Inst().GetModifierList(NewPlayerIncentiveController::COST_MODIFIER_TYPE);
    const auto found = std::ranges::find_if(modifiers, [&](const auto& modifier) { return modifier.category.starts_with(RESEARCH); });
    return found == modifiers.end() ? "" : found->category.substr(RESEARCH.size());
}
void NewPlayerIncentiveDialogController::OnCreated() {
    DialogController::OnCreated();
    m_Research->SetActive(!SoonerResearch().empty());
}
void NewPlayerIncentiveDialogController::OnResearchClick() {
    const std::string techType = SoonerResearch();
    Close();
    if (const ModuleController* lab = ResearchHelper::GetResearchLab(techType)) doors::Dialogs::SpawnResearchDialog(lab->Id(), {});
    else doors::Dialogs::SpawnConstructDialog(ResearchHelper::FirstLabOf(techType));
}

}  // namespace qd
