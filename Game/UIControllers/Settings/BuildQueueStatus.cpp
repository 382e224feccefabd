#include "Game/UIControllers/Settings/BuildQueueStatus.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Game/Views/Base/DoInBase.h"
#include "Game/Views/Base/LocateModule.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {
namespace {

using Text = std::string_view;

// ---- What the buttons do ----

void Locate(std::string_view moduleId) {
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    LocateModule(moduleId);
}

void Show(const BuildQueueStatus& what) { DoInBase(Call::Make<&Locate>(nullptr, what.ModuleId)); }

void Research(const BuildQueueStatus& what) { OpenDialog<ResearchDialogInitData>(what.ModuleId); }

// Opens the list of buildings and closes all other dialogs, so that the player sees the base.
void OpenBuildings(std::string_view chosen) {
    const auto record = New<ConstructInitData>(chosen);
    record->ClosesOthers = true;
    UIManager::Inst().QueueDialog(record);
}

void Build(const BuildQueueStatus&) { OpenBuildings(""); }

void BuildPlace(const BuildQueueStatus& what) { OpenBuildings(what.Type); }

void BuildShip(const BuildQueueStatus&) { OpenDialog<EditNewShipInitData>(); }

void Repair(const BuildQueueStatus&) {
    if (const Ref<BaseQueueAgent> agent = doors::RootView::QueueAgent())
        OpenDialog<FleetManagerInitData>(agent->RecommendOptimalRepairItem());
}

void Craft(const BuildQueueStatus&) { OpenDialog<CraftingInitData>(OPEN_TO_TAB::CRAFTING); }

// ---- Work that the player could begin ----

std::string Said(Text text) { return Context::Root().Process(text); }

BuildQueueStatus Of(
    const ModuleController& module, Text queue, Text text, Text button, decltype(BuildQueueStatus::Run) run) {
    return {std::string(queue), module.Id(), module.Node().GetValueOrElse("type.type", ""), module.Node().Process(text),
        Said(button), run};
}

// The reason why the building can't work, such as damage, as a row for the list. None if it can work.
std::optional<BuildQueueStatus> WhyNotWorking(const ModuleController& module, Text queue) {
    if (!BaseQueueAgent::IsPowered(module))
        return Of(module, queue, "[/s.empty_queue_unpowered]", "[/s.empty_queue_build_unpowered_btn]", &Show);
    if (BaseQueueAgent::IsDamagedOrRepairing(module))
        return Of(module, queue, "[/s.empty_queue_damaged]", "[/s.empty_queue_build_unpowered_btn]", &Show);
    return std::nullopt;
}

// A row for a queue whose building the player doesn't have yet. The row has a button to build it, or says what the
// player needs first.
std::optional<BuildQueueStatus> AdviseMissingBuilding(Text queue, Text key, Text value) {
    for (const std::string& type : GameState::CurrentLists().ModuleList) {
        const Context* place = DefinitionOf(type);
        if (!place || place->GetValueOrElse(key, "") != value || !BaseCounts::CanBeBuilt(*place)) continue;
        if (BaseCounts::HasRoom(*place))
            return BuildQueueStatus{std::string(queue), {}, type, Said("[/s.empty_queue_no_building]"),
                Said("[/s.empty_queue_build_btn_construct]"), &BuildPlace};
        if (const std::string need = DependencyUtils::GetNeedOfBuilding(*place); !need.empty())
            return BuildQueueStatus{std::string(queue), {}, type, Said("[/s.hud_build_needs]") + need, {}};
    }
    return std::nullopt;
}

std::optional<BuildQueueStatus> AdviseBuilding(const BaseQueueAgent& agent, Text queue) {
    const Ref<ModuleController> bridge = agent.GetFirstModuleWithTag("Outpost");
    if (bridge && agent.CanBuildModules())
        return Of(*bridge, queue, "[/s.activity_idle]", "[/s.empty_queue_build_btn_construct]", &Build);
    const Ref<ModuleController> best = agent.RecommendUpgradeTarget(true);
    if (!best) return std::nullopt;
    return Of(*best, queue, "[/s.empty_queue_upgrade_available]", "[/s.empty_queue_build_btn_upgrade]", &Show);
}

std::optional<BuildQueueStatus> AdviseResearch(const BaseQueueAgent& agent, Text queue) {
    const Text field = queue.substr(queue.rfind('_') + 1);
    const Ref<ModuleController> lab = agent.GetLabControllerWithTechType(field);
    if (!lab) return AdviseMissingBuilding(queue, "techType", field);
    if (auto held = WhyNotWorking(*lab, queue)) return held;
    if (!BaseQueueAgent::IsModuleIdleOrProducing(*lab)) return std::nullopt;
    const bool needsUpgrade = agent.RecommendOptimalLabItem(field).ends_with(",upgradeLab");
    const Context* next = needsUpgrade ? lab->Node().Exists("type.upgradesTo") : nullptr;
    if (next && !BaseCounts::HasRoom(*next))
        if (const std::string need = DependencyUtils::GetNeedOfBuilding(*next); !need.empty()) {
            BuildQueueStatus later = Of(*lab, queue, {}, {}, nullptr);
            later.Text = Said("[/s.empty_queue_lab_needs_upgrade]. [/s.hud_build_needs]") + need;
            return later;
        }
    if (needsUpgrade)
        return Of(*lab, queue, "[/s.empty_queue_lab_needs_upgrade]", "[/s.empty_queue_build_btn_upgrade]", &Show);
    if (!agent.UnresearchedTechReadyForLabType(field)) return std::nullopt;
    return Of(*lab, queue, "[/s.activity_idle]", "[/s.activity_research_btn]", &Research);
}

std::optional<BuildQueueStatus> AdviseMaking(const BaseQueueAgent& agent, Text queue) {
    const bool isShips = queue == "shipconstruction";
    if (!isShips && doors::RootView::FeatureState(GameFeatureController::FLAG_CRAFTING) == 0) return std::nullopt;
    const Text tag = isShips ? "ShipFactory" : "Workshop";
    const Ref<ModuleController> maker = agent.GetFirstModuleWithTag(tag);
    if (!maker) return AdviseMissingBuilding(queue, "tag", tag);
    if (auto held = WhyNotWorking(*maker, queue)) return held;
    if (!BaseQueueAgent::IsModuleIdleOrProducing(*maker)) return std::nullopt;
    if (isShips) return Of(*maker, queue, "[/s.activity_idle]", "[/s.activity_ship_btn]", &BuildShip);
    if (!agent.DoesCompleteRecipeExist()) return std::nullopt;
    return Of(*maker, queue, "[/s.activity_idle]", "[/s.activity_craft_btn]", &Craft);
}

std::optional<BuildQueueStatus> AdviseRepair(const BaseQueueAgent& agent, Text queue) {
    const Ref<ModuleController> yard = agent.GetFirstModuleWithTag("RepairYard");
    if (!yard) return AdviseMissingBuilding(queue, "tag", "RepairYard");
    const auto* fleet = doors::RootView::Base()->FindObj<BaseFleetController>(agent.RecommendOptimalRepairItem());
    const bool isHurt = fleet && fleet->IsDocked() && fleet->Node().GetValueOrElse("health", 1.0f) < 1;
    if (!isHurt) return std::nullopt;
    const bool isIgnored = doors::RootView::FeatureState(GameFeatureController::FLAG_IGNORE_REPAIRYARD_DAMAGE) != 0;
    auto held = WhyNotWorking(*yard, queue);
    // some servers let a damaged yard repair fleets, but it always needs power
    if (held && !(isIgnored && BaseQueueAgent::IsPowered(*yard))) return held;
    // While the yard is being upgraded, it can't repair fleets. The upgrade has a row of its own.
    if (!held && !BaseQueueAgent::IsModuleIdleOrProducing(*yard)) return std::nullopt;
    BuildQueueStatus repair = Of(*yard, queue, {}, "[/s.activity_repair_btn]", &Repair);
    repair.Text = fleet->Node().Process("[/s.empty_queue_repair]");
    return repair;
}

std::optional<BuildQueueStatus> AdviseRefit(const BaseQueueAgent& agent, Text queue) {
    const Ref<ModuleController> module = agent.RecommendOptimalRefitItem();
    if (!module) return std::nullopt;
    return Of(*module, queue, "[/s.empty_queue_refit]", "[/s.empty_queue_refit_btn]", &Show);
}

// ---- All queues, in the order of the rows ----

struct Row {
    Text Queue, Running;
    std::optional<BuildQueueStatus> (*Advise)(const BaseQueueAgent& agent, Text queue);
};
constexpr Row ROWS[] = {
    {"build", "[/s.activity_construct]", &AdviseBuilding},
    {"shipconstruction", "[/s.activity_construct_ship]", &AdviseMaking},
    {"craft", "[/s.activity_at_work]", &AdviseMaking},
    {"research_TAL", "[/s.activity_research]", &AdviseResearch},
    {"research_WEL", "[/s.activity_research]", &AdviseResearch},
    {"research_NAL", "[/s.activity_research]", &AdviseResearch},
    {"edit", "[/s.activity_equip]", &AdviseRefit},
    {"repair", "[/s.activity_repair]", &AdviseRepair},
    {"research_ACA", "[/s.activity_research]", &AdviseResearch},
};

}  // namespace

std::vector<BuildQueueStatus> ListBuildQueueStatus(const BaseQueueAgent& agent) {
    std::vector<BuildQueueStatus> rows;
    for (const Row& row : ROWS) {
        const Ref<ModuleController> module = agent.GetModuleInQueue(row.Queue);
        if (!module) {
            if (BaseQueueAgent::IsQueueEmpty(row.Queue))
                if (auto advice = row.Advise(agent, row.Queue)) rows.push_back(std::move(*advice));
            continue;
        }
        if (auto held = WhyNotWorking(*module, row.Queue); held && row.Queue != "repair") {
            rows.push_back(std::move(*held));
            continue;
        }
        const std::string work = Context::Root().GetValueOrElse(fmt::format("buildqueues.{}.contype", row.Queue), "");
        Text text = row.Running;
        if (work == "upgrade") text = "[/s.activity_upgrade]";
        if (work == "refitship") text = "[/s.activity_refit_ship]";
        rows.push_back(Of(*module, row.Queue, text, {}, nullptr));
        rows.back().IsRunning = true;
    }
    std::ranges::stable_partition(rows, [](const BuildQueueStatus& status) { return !status.ModuleId.empty(); });
    return rows;
}

}  // namespace qd
