#include "Game/UIControllers/Common/MissionTarget.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/MinedResources.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/FleetLocator.h"
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/ShipTransfers.h"
#include "Game/Data/BaseNames.h"
#include "Game/Data/DefinitionCreation.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Game/Views/Base/DoInBase.h"
#include "Game/Views/Base/LocateModule.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// The player should see the base behind a dialog for building or upgrading, so this shows the base before `call` opens
// the dialog.
static void ShowInBase(Ref<Call> call) {
    if (doors::RootView::IsInBase() || doors::RootView::BaseInCombat()) call->Process();
    else ShowBaseAndCall(std::move(call));
}

// The types of the buildings that the player needs for a mission. Some missions only name a kind of building. For them,
// this returns all buildings of this kind at their first level.
static std::vector<std::string> ModulesFor(const Context& mission) {
    std::vector<std::string> types;
    const std::string named = mission.GetValueOrElse("type.moduleShowTarget", ""),
                      kinds = mission.GetValueOrElse("type.moduleShowTag", "");
    for (const std::string_view type : Split(named, ','))
        if (!type.empty()) types.emplace_back(type);
    const Ref<Context> objects = types.empty() && !kinds.empty() ? Context::Root().Get("objects") : nullptr;
    if (!objects) return types;
    const auto wanted = Split(kinds, ',');
    for (const std::string_view type : objects->Keys()) {
        const Context* module = objects->Exists(type);
        const std::string kind = module ? module->GetValueOrElse("tag", "") : "";
        if (!kind.empty() && std::ranges::find(wanted, kind) != wanted.end() && module->GetValueOrElse("level", 0) == 1)
            types.emplace_back(type);
    }
    return types;
}

// Shows the player where to build or upgrade the building for the mission, if that is needed.
static bool LeadToMissingBuilding(const MissionsController& missions, std::string_view missionId) {
    const Context* mission = missions.Mission(missionId);
    const std::vector<std::string> types = mission ? ModulesFor(*mission) : std::vector<std::string>();
    if (types.empty()) return false;
    const auto first = std::ranges::find_if(types, [](const std::string& type) {
        const Context* module = DefinitionOf(type);
        return module && BaseCounts::CanBeBuilt(*module);
    });
    ShowInBase(Call::Make<&ResearchHelper::LeadToModule>(nullptr, first != types.end() ? *first : types.front()));
    return true;
}

// What the player must do before one of their fleets can beat the enemy of a mission.
struct FleetPreparation {
    // At most one of these fleets is set. The player must add a ship to `ToFill`, repair `ToRepair`, or build another
    // ship for `ToEnlarge`.
    Ref<ProxyFleet> ToFill = nullptr, ToRepair = nullptr, ToEnlarge = nullptr;
};

// Finds a fleet that could beat the enemy if the player added ships like its present ones. Null if there is none, or if
// one of the fleets can beat the enemy already.
static Ref<ProxyFleet> FleetToEnlargeFor(const FleetManager& fleets, const FleetForce& enemy) {
    if (fleets.CouldBeStrongEnoughFor(enemy)) return nullptr;
    for (const Ref<ProxyFleet>& fleet : fleets.ProxyFleets()) {
        FleetForce force = fleet->UndamagedForce();
        const float mass = fleet->BaseFleet() ? fleet->BaseFleet()->Node().GetValueOrElse("mass", 0.f) : 0;
        if (force.Count == 0 || mass <= 0) continue;
        int most = force.Count;
        while (BaseFleetController::CanHold(most + 1, mass * (most + 1) / force.Count)) ++most;
        const float growth = static_cast<float>(most) / force.Count;
        force.Health *= growth, force.Damage *= growth;
        if (growth > 1 && force.IsStrongEnoughFor(enemy)) return fleet;
    }
    return nullptr;
}

static FleetPreparation NeedOf(const Context* mission) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const bool isFight = mission && MissionsController::IsMissionUnclaimed(*mission)
        && mission->GetValueOrElse("type.fleetShowTarget", -1) > 0;
    if (!isFight || !fleets || doors::RootView::BaseInCombat()) return {};
    FleetForce enemy;
    enemy.AddFleet(DefinitionOf(mission->GetValueOrElse("param1", "")));
    if (const Ref<ProxyFleet> toFill = fleets->FleetToReinforceFor(enemy)) return {.ToFill = toFill};
    if (const Ref<ProxyFleet> toRepair = fleets->FleetToRepairFor(enemy)) return {.ToRepair = toRepair};
    return {.ToEnlarge = FleetToEnlargeFor(*fleets, enemy)};
}

static std::string FleetPreparationText(const FleetPreparation& need) {
    const Ref<ProxyFleet> toGrow = need.ToFill ? need.ToFill : need.ToEnlarge;
    const Ref<ProxyFleet> fleet = toGrow ? toGrow : need.ToRepair;
    if (!fleet) return {};
    const char* text = toGrow ? "[/s.mission_fill_first]" : "[/s.mission_repair_first]";
    if (fleet->BaseFleet()->IsReparing()) text = "[/s.mission_in_repair]";
    return Context::Filled(text, {fleet->Node().GetValueOrElse("name", "")});
}

void WriteMissionNeed(const MissionsController& missions, std::string_view missionId) {
    const FleetPreparation need = NeedOf(missions.Mission(missionId));
    Context::Root().SetItem("hud.missionFleet", need.ToRepair ? need.ToRepair->FullContextStr() : "");
    Context::Root().SetPlainText("hud.missionNeed", FleetPreparationText(need));
}

std::string MissionNeed(const Context& mission) { return FleetPreparationText(NeedOf(&mission)); }

static constexpr double SOON = 60;  // seconds

static bool IsFight(const Context& mission) { return mission.GetValueOrElse("type.fleetShowTarget", -1) > 0; }

static const Context* WantedBy(const Context& mission) { return DefinitionOf(mission.GetValueOrElse("param1", "_")); }

// How many seconds the building that makes this item will be busy.
static float SecondsUntilMakerIsFree(const Context& wanted) {
    const std::string kind = wanted.GetValueOrElse("tag", "");
    std::string queue;
    if (IsModuleTag(kind)) queue = BaseNames::BUILD_QUEUE_BUILD;
    else if (kind == "Tech") queue = "research_" + wanted.GetValueOrElse("techType", "");
    else if (kind == "Hull") queue = BaseNames::BUILD_QUEUE_SHIP_CONSTRUCTION;
    else return 0;
    return Context::Root().GetValueOrElse("buildqueues." + queue + ".build.rem", 0.f);
}

// Whether the player lacks resources for the price, and won't have them within `SOON` either.
static bool IsTooDear(const Context& wanted) {
    const Ref<BaseController> base = doors::RootView::Base();
    const Context* cost = wanted.Exists("cost");
    const double seconds = base && cost ? MinedResources::SecondsUntil(*base, *cost) : 0;
    return seconds < 0 || seconds >= SOON;
}

bool LacksPrice(const Context& mission) {
    const Context* wanted = WantedBy(mission);
    return wanted && !IsFight(mission) && IsTooDear(*wanted);
}

// Whether only the workshop makes this, and the player lacks items for it.
static bool LacksItems(const Context& wanted) {
    bool isMade = false;
    for (const std::string& id : GameState::CurrentLists().RecipeList) {
        const Context* recipe = DefinitionOf(id);
        if (!recipe || recipe->GetValueOrElse("productType.type", "") != wanted.GetValueOrElse("type", "")) continue;
        if (RecipeCheck(*recipe).HasParts) return false;
        isMade = true;
    }
    return isMade;
}

// Whether the player can soon build another ship like those in the fleet.
static bool CanGrow(const ProxyFleet& fleet) {
    const Context* hull = nullptr;
    for (const auto& [slot, ship] : fleet.BaseFleet()->GetFleetShips())
        if (ship->IsAvailableShip()) hull = ship->Node().Exists("type");
    return hull && WhyNot(BaseWork::SHIPS).empty() && !IsTooDear(*hull) && SecondsUntilMakerIsFree(*hull) < SOON;
}

bool IsEnemyGone(const Context& mission) {
    return IsFight(mission) && FleetLocator::WasNotFound(mission.GetValueOrElse("param1", ""));
}

bool IsWithinReach(const Context& mission) {
    const Context* wanted = WantedBy(mission);
    if (!wanted || !doors::RootView::Base()) return true;
    if (!IsFight(mission))
        return !IsTooDear(*wanted) && !LacksItems(*wanted) && SecondsUntilMakerIsFree(*wanted) < SOON;
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (!fleets || IsEnemyGone(mission)) return false;
    FleetForce enemy;
    enemy.AddFleet(wanted);
    const Ref<ProxyFleet> toEnlarge = FleetToEnlargeFor(*fleets, enemy);
    return toEnlarge ? CanGrow(*toEnlarge) : fleets->CouldBeStrongEnoughFor(enemy);
}

static void ShowFleet(ProxyFleet& fleet) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    fleets->SelectFleet(fleet.Id());
    if (!doors::Hud::TabOf(fleet)) doors::Hud::SetFleetTrayState(0);
    if (!doors::Hud::IsCurrentContextTarget(fleet)) doors::Hud::SelectObject(&fleet);
}

// If the building is damaged, begins its repair. The repair takes time, but costs nothing.
static void BeginRepair(const ModuleController& module) {
    const bool isRuin = BaseQueueAgent::IsDamagedOrRepairing(module) && !doors::RootView::BaseInCombat();
    if (isRuin && module.Node().GetValueOrElse("visstate", "") != "repairing") BaseOrders::OnDeclineInstantRepair();
}

// If the factory can't build any ship, the player sees the reason there.
static void BuildShip(const std::string& type) {
    const Ref<ModuleController> factory = MainInBase<ModuleController>(BaseNames::TAG_SHIPFACTORY);
    if (!factory || WhyNot(BaseWork::SHIPS).empty()) {
        const auto ship = New<EditNewShipInitData>();
        if (Context::Root().GetValueOrElse("objects." + type + ".tag", "") == "Hull") ship->ShipType = type;
        return void(UIManager::Inst().QueueDialog(ship));
    }
    BeginRepair(*factory);
    LocateModule(factory->Id());
}

template <class Record> static void OpenPlain(const std::string& /*wanted*/) { OpenDialog<Record>(); }

// If there is no dialog with this name, shows the mission's text instead.
static void OnTargetLoaded(SceneObject* dialog, std::string missionId) {
    if (!dialog) OpenDialog<MissionHubInitData>(missionId);
}

// Opens the dialog to which a mission leads. `path` is that of the dialog's template. Most of these dialogs need data
// before they open, and `RECORDS` says how to open them.
static void OpenByTemplate(std::string path, std::string wanted, std::string missionId) {
    static constexpr std::pair<std::string_view, void (*)(const std::string&)> RECORDS[] = {
        {"Handheld-ConstructModuleDialog.template",
            [](const std::string& type) { OpenDialog<ConstructInitData>(type); }},
        {"FleetManagerDialogV2.template", &OpenPlain<FleetManagerInitData>},
        {"CraftingDialog.template", &OpenPlain<CraftingInitData>},
        {"Web-DynamicBlueprints.template", &OpenPlain<BlueprintsInitData>},
        {"ItemMarket-Dialog.template", &OpenPlain<ItemMarketInitData>},
        {"DynamicOfferDialog.template", &OpenPlain<CoinStoreInitData>},
        {"AllianceDialog.template", &OpenPlain<AllianceInitData>},
        {"Alliance.template", &OpenPlain<AllianceInitData>},
        {"ResearchDialog.template", [](const std::string& type) { OpenDialog<ResearchDialogInitData>("", type); }},
        {"ShipFactoryDialog.template", &BuildShip},
        {"Handheld-BlueprintsDialog.template", &OpenPlain<BlueprintsInitData>},
        {"SocialFriends.template", &OpenPlain<PeopleInitData>},
        {"PlayerSettings.template", &OpenPlain<PlayerSettingsInitData>},
    };
    const auto* known = std::ranges::find_if(RECORDS, [&](const auto& row) { return path.ends_with(row.first); });
    if (known != std::end(RECORDS)) known->second(wanted);
    else
        UIManager::Inst().QueueDialog(
            "MissionsDialogTarget", path, DialogLoadCall::Make<&OnTargetLoaded>(nullptr, missionId), 50, 0);
}

static bool ShowFleetOf(const MissionsController& missions, std::string_view missionId) {
    const Context* mission = missions.Mission(missionId);
    const int level = mission && MissionsController::IsMissionUnclaimed(*mission)
        ? mission->GetValueOrElse("type.fleetShowTarget", -1)
        : -1;
    if (level < 1) return false;
    const std::string faction = mission->GetValueOrElse("type.deepSpaceSectorFaction", "");
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    const Ref<ModuleController> yard = MainInBase<ModuleController>(BaseNames::TAG_REPAIRYARD);
    if (yard) BeginRepair(*yard);  // fleets are launched from this building
    const FleetPreparation need = NeedOf(mission);
    if (need.ToFill && ShipTransfers::CanChange(need.ToFill->BaseFleet()))
        return OpenDialog<FleetManagerInitData>(need.ToFill->Id(), FleetManagerInitData::Wish::ADD_SHIP), true;
    // The fleet is away or is being repaired.
    if (need.ToFill) return ShowFleet(*need.ToFill), true;
    if (need.ToRepair) return ShowFleet(*need.ToRepair), true;
    if (need.ToEnlarge) return BuildShip({}), true;
    if (fleets) fleets->EnsureNonEmptyFleetSelected();
    const std::string enemy = mission->GetValueOrElse("param1", "");
    const Context* wanted = DefinitionOf(enemy);
    if (wanted && wanted->GetValueOrElse("tag", "") == "FleetTemplate")
        doors::Maps::LocateFleet(FleetQuery::OfType(enemy), 0);
    else
        doors::Maps::LocateFleet({.SoughtBy = FleetQuery::By::MISSION,
                                     .Type = mission->GetValueOrElse("type.fleetShowType", "_"),
                                     .Level = level,
                                     .MissionId = std::string(missionId)},
            events && !faction.empty() ? events->StaticSectorOf(GameContextUtils::MapFactionName(faction)) : 0);
    return true;
}

void WriteMissionTarget(const MissionsController& missions, std::string_view missionId) {
    const Context* mission = missions.Mission(missionId);
    Context::Root().SetItem("hud.missionTarget",
        mission && MissionsController::IsMissionUnclaimed(*mission) ? mission->GetValueOrElse("param1", "") : "");
}

bool ShowMissionTarget(const MissionsController& missions, std::string_view missionId) {
    WriteMissionTarget(missions, missionId);
    if (ShowFleetOf(missions, missionId)) return true;
    const std::string dialog = missions.DialogTarget(missionId);
    if (const ModuleController* module = missions.FindShowModuleTargetController(missionId)) {
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        BeginRepair(*module);
        module->Node().SetItem("ledFor", Context::Root().GetValueOrElse("hud.missionTarget", ""));
        LocateModule(module->Id());
    } else if (!dialog.empty()) {
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        ShowInBase(Call::Make<&OpenByTemplate>(
            nullptr, dialog, missions.Mission(missionId)->GetValueOrElse("param1", ""), std::string(missionId)));
    } else return LeadToMissingBuilding(missions, missionId);
    return true;
}

}  // namespace qd
