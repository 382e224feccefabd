#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Text.h"

namespace qd {

const std::vector<std::string>* ResearchHelper::GetResearchItemsForTechType(Text techType) {
    const DefinitionLists& lists = GameState::CurrentLists();
    const std::pair<Text, const std::vector<std::string>*> ALL[] = {{"NAL", &lists.ResearchListNAL},
        {"TAL", &lists.ResearchListTAL}, {"WEL", &lists.ResearchListWEL}, {"ACA", &lists.ResearchListACA}};
    const auto* found = std::ranges::find(ALL, techType, &std::pair<Text, const std::vector<std::string>*>::first);
    return found == std::end(ALL) ? nullptr : found->second;
}

ModuleController* ResearchHelper::GetResearchLab(Text techType) {
    ModuleController* found = nullptr;
    if (!techType.empty())
        for (const Ref<ModuleController>& module : AllInBase<ModuleController>())
            if (module->Node().GetValueOrElse("type.techType", "") == techType
                && !dynamic_cast<EditModuleController*>(module.Get()))
                found = module.Get();
    return found;
}

ModuleController* ResearchHelper::GetResearchLabForItem(Text item) {
    const std::string type(item.substr(item.rfind('.') + 1));
    return GetResearchLab(Context::Root().GetValueOrElse("objects." + type + ".techType", ""));
}

std::string ResearchHelper::FirstLabOf(Text techType) {
    if (techType.empty()) return {};  // most buildings don't do research
    for (const std::string& type : GameState::CurrentLists().ModuleList)
        if (const Context* module = DefinitionOf(type); module && module->GetValueOrElse("techType", "") == techType)
            return type;
    return {};
}

// The player's building that needs the fewest upgrades to become this type.
static const ModuleController* FindUpgradableTo(std::string_view moduleType) {
    constexpr int MOST = 50;  // the highest number of levels; ends the loop even if the definitions have a mistake
    const ModuleController* found = nullptr;
    int fewest = MOST;
    for (const auto& module : AllInBase<ModuleController>()) {
        int upgrades = 0;
        const Context* next = module->Node().Exists("type.upgradesTo");
        for (; next && upgrades < fewest && next->GetValueOrElse("type", "") != moduleType; ++upgrades)
            next = next->Exists("upgradesTo");
        if (next && upgrades < fewest) found = module.Get(), fewest = upgrades;
    }
    return found;
}

// If the building is offered only after an upgrade of the bridge, the bridge comes first.
std::string ResearchHelper::FirstStepTo(Text moduleType) {
    const Context* module = DefinitionOf(moduleType);
    const std::string bridge = module && !BaseCounts::IsOffered(*module) ? DependencyUtils::GetBridgeFor(*module) : "";
    return bridge.empty() ? std::string(moduleType) : bridge.substr(bridge.rfind('.') + 1);
}

// The first level of the building that can be upgraded to this type.
static std::string FirstLevelOf(std::string_view moduleType) {
    constexpr int MAX_UPGRADES = 50;
    for (const std::string& type : GameState::CurrentLists().ModuleList) {
        const Context* module = DefinitionOf(type);
        if (!module || module->GetValueOrElse("level", 0) != 1) continue;
        for (int upgrades = 0; module && upgrades < MAX_UPGRADES; ++upgrades, module = module->Exists("upgradesTo"))
            if (module->GetValueOrElse("type", "") == moduleType) return type;
    }
    return std::string(moduleType);
}

ResearchHelper::ModuleStep ResearchHelper::NextStepTo(Text moduleType) {
    const ModuleController* before = FindUpgradableTo(moduleType);
    const std::string first = before ? std::string(moduleType) : FirstStepTo(FirstLevelOf(moduleType));
    return first != moduleType ? NextStepTo(first) : ModuleStep{first, before};
}

void ResearchHelper::LeadToModule(Text moduleType) {
    const ModuleStep step = NextStepTo(moduleType);
    const Ref<DialogInitProperties> record = step.Upgraded
        ? Ref<DialogInitProperties>(New<UpgradeModuleInitData>(step.Upgraded->Id()))
        : New<ConstructInitData>(step.Type);
    record->ClosesOthers = true;
    UIManager::Inst().QueueDialog(record);
}

TBarHelper::CATEGORY_FILTERS ResearchHelper::DetermineTabGroup(const Context& research) {
    using enum TBarHelper::CATEGORY_FILTERS;
    TBarHelper::CATEGORY_FILTERS named = None;
    if (FromText(research.GetValueOrElse("researchTabCategory", ""), named) && !EnumName(named).empty()) return named;
    const std::string filter = research.GetValueOrElse("researchItem.filter", ""),
                      slots = research.GetValueOrElse("researchItem.equipSlotRestriction", "");
    const auto has = [](const std::string& text, const char* part) { return text.find(part) != text.npos; };
    if (has(filter, "Hull")) return Hull;
    if (slots.empty()) return None;
    const bool isForShips = has(filter, "Equipment");
    if (has(slots, "AM")) return isForShips ? Ship_Armor : Base_Armor;
    if (has(slots, "SP") && has(filter, "Resource")) return Cargo;
    if (has(slots, "SP")) return isForShips ? Ship_Special : Base_Special;
    if (has(slots, "HI")) return isForShips ? Ship_Shield : Base_Shield;
    if (has(slots, "MG")) return Mega;
    if (has(slots, "SK")) return Skin;
    if (has(slots, "BO")) return Base_Officer;
    return isForShips ? Ship_Weapon : Base_Weapon;
}

static void SendResearch(Order::Way way, std::string_view labId, std::string_view research) {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (way == Order::Way::BUYS_MISSING) comms->PurchaseResourcesForResearch(labId, research);
    else comms->BuildVia(labId, research, way == Order::Way::AT_ONCE);
}

Order ResearchOrder(const ModuleController& lab, std::string_view research) {
    return {.Item = "/objects." + std::string(research),
        .Worker = std::string(lab.Id()),
        .Reason = "research",
        .Send = Order::Sender::Make<&SendResearch>(nullptr, lab.Id(), research)};
}

}  // namespace qd
