#include "Game/UIControllers/Notices/NewPlayerIncentiveDialog.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/NewPlayerIncentiveController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Prices/CostModifier.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include <fmt/format.h>

namespace qd {

DESCRIBE(NewPlayerIncentiveDialogController)

// A kind of research with a discount, or an empty text. If possible, this is research for which the player has the
// laboratory or can build it.
static std::string DiscountedResearch() {
    constexpr std::string_view RESEARCH = "research";
    std::string toBuild;
    for (const auto& modifier :
        CostModifier::Inst().GetModifierList(NewPlayerIncentiveController::COST_MODIFIER_TYPE)) {
        if (!modifier.category.starts_with(RESEARCH)) continue;
        const std::string techType = modifier.category.substr(RESEARCH.size());
        if (ResearchHelper::GetResearchLab(techType)) return techType;
        const Context* lab = DefinitionOf(ResearchHelper::FirstLabOf(techType));
        if (toBuild.empty() && lab && BaseCounts::FreeFor(*lab) > 0) toBuild = techType;
    }
    return toBuild;
}

static const Context* BuildingFor(std::string_view category) {
    static constexpr std::pair<std::string_view, std::string_view> BUILDINGS[] = {{"craft", BaseNames::TAG_WORKSHOP},
        {"conship", BaseNames::TAG_SHIPFACTORY}, {"refitship", BaseNames::TAG_SHIPFACTORY},
        {"repairfleet", BaseNames::TAG_REPAIRYARD}, {"remoterepairfleet", BaseNames::TAG_REPAIRYARD}};
    constexpr std::string_view RESEARCH = "research";
    if (category.starts_with(RESEARCH))
        return DefinitionOf(ResearchHelper::FirstLabOf(category.substr(RESEARCH.size())));
    const auto* found = std::ranges::find(BUILDINGS, category, [](const auto& row) { return row.first; });
    if (found == std::end(BUILDINGS)) return nullptr;
    for (const std::string& type : GameState::CurrentLists().ModuleList)
        if (const Context* building = DefinitionOf(type);
            building && building->GetValueOrElse("tag", "") == found->second)
            return building;
    return nullptr;
}

static void SetBuildingPicture(Context& modifier) {
    const Context* building = BuildingFor(modifier.GetValueOrElse("cat", ""));
    const Context* type = building ? building : Context::Root().Exists("instances.base.Outpost.type");
    modifier.SetItem("picture", type ? type->GetValueOrElse("largeIconSprite", "") : std::string());
}

// Lists the discounts that the player has now. The server may have announced others for later.
static void ListCurrentDiscounts() {
    constexpr std::string_view NODE_PATH = "instances.base.NewPlayerIncentive.granted.";
    auto granted = CostModifier::Inst().GetModifierList(NewPlayerIncentiveController::COST_MODIFIER_TYPE);
    // sorts the discounts as in the server's list
    std::ranges::sort(granted, {}, &CostModifier::CurrentModifier::contextPath);
    for (size_t i = 0; i < granted.size(); ++i) {
        if (Context* modifier = Context::Root().Exists(granted[i].contextPath)) SetBuildingPicture(*modifier);
        Context::Root().SetItem(fmt::format("{}{}", NODE_PATH, i), ">/" + granted[i].contextPath);
    }
    for (size_t i = granted.size(); Context::Root().Exists(fmt::format("{}{}", NODE_PATH, i)); ++i)
        Context::Root().ClearData(fmt::format("{}{}", NODE_PATH, i));
}

void NewPlayerIncentiveDialogController::OnCreated() {
    DialogController::OnCreated();
    ListCurrentDiscounts();
    m_Research->SetActive(!DiscountedResearch().empty());
}

// Closes the dialog when the bonus has ended. The event for this can't be used, since a server that extends the bonus
// ends the old one and begins a new one in the same frame.
void NewPlayerIncentiveDialogController::OnFrame() {
    if (!TimeManager::TimeFifthSecondPassed) return;
    if (CostModifier::Inst().GetModifierList(NewPlayerIncentiveController::COST_MODIFIER_TYPE).empty()) return Close();
    ListCurrentDiscounts();  // the server may have added or removed discounts
    m_Research->SetActive(!DiscountedResearch().empty());
}

void NewPlayerIncentiveDialogController::OnResearchClick() {
    const std::string techType = DiscountedResearch();
    Close();
    if (const ModuleController* lab = ResearchHelper::GetResearchLab(techType))
        OpenDialog<ResearchDialogInitData>(lab->Id());
    else OpenDialog<ConstructInitData>(ResearchHelper::FirstLabOf(techType));
}

static const RegisteredDialog INCENTIVE_DIALOGS[] = {
    {"New Player Incentives", 50, 1, "GameAssets/UI/Desktop/NewPlayerIncentive/NewPlayerIncentive.template",
        &RegisteredDialogs::Add<NewPlayerIncentiveDialogController, NewPlayerIncentiveInitData>},
};
static const RegisteredDialogs INCENTIVE(INCENTIVE_DIALOGS);

}  // namespace qd
