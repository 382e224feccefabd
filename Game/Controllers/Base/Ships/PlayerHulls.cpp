#include "Game/Controllers/Base/Ships/PlayerHulls.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/ResearchRules.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "QDProto/Enumerations.h"

namespace qd {
namespace {

constexpr std::string_view HULL_FACTIONS[] = {"rebel", "ivra", "irsec", "merc", "irmil", "xd", "axis", "marauder",
    "altairian", "umbra", "robot", "spectre", "liberatus", "retrocitors", "retrosyn", "alliance", "nightfallcoalition",
    "ivra_expeditionary", "saprophyte", "guardians", "corsairs", "alien", "unowen"};

bool IsKnown(const std::string& type, const Context& hull) {
    if (const Context* research = DefinitionOf("RES_" + type)) {
        if (!PlayerHulls::IsForThisPlatform(*research) && hull.GetValueOrElse("cb", 0) != 1) return false;
        if (research->GetValueOrElse("techVersion", 0)
            > Context::Root().GetValueOrElse("instances.base.GameFeatures.tech", 0))
            return false;
    }
    return hull.GetValueOrElse("max", 0) != 0 && hull.GetValueOrElse("race", "") == "Rebel"
        && hull.GetValueOrElse("dependsOn", "").find("Unobtainium") == std::string::npos
        && DependencyUtils::GetBlueprintState(type) != DependencyObjectState::UndiscoveredBlueprint;
}

}  // namespace

bool PlayerHulls::IsForThisPlatform(const Context& research) {
    const std::string platforms = research.GetValueOrElse("platforms", "");
    return platforms.empty() || platforms.find(EnumName(doors::Accounts::PlatformType())) != platforms.npos;
}

std::vector<PlayerHulls::Hull> PlayerHulls::All() {
    constexpr int OF_CATEGORY = 1000;
    std::vector<Hull> hulls;
    for (const std::string& type : GameState::CurrentLists().HullList) {
        const Context* hull = DefinitionOf(type);
        const int category = hull ? static_cast<int>(BaseShipController::GetHullCategory(*hull)) : -1;
        if (category >= 0 && IsKnown(type, *hull))
            hulls.push_back({type, GameContextUtils::GetFactionFromContext(*hull),
                category * OF_CATEGORY + hull->GetValueOrElse("objectorder", 0)});
    }
    std::ranges::stable_sort(hulls, {}, &Hull::Order);
    return hulls;
}

std::vector<std::string> PlayerHulls::FactionsOf(const std::vector<Hull>& hulls) {
    std::vector<std::string> factions;
    for (const std::string_view faction : HULL_FACTIONS)
        if (std::ranges::find(hulls, faction, &Hull::Faction) != hulls.end()) factions.emplace_back(faction);
    return factions;
}

const Context* PlayerHulls::FactionRecord(std::string_view faction) {
    const Ref<Context> records = Context::Root().Exists("factions");
    if (records)
        for (const std::string_view key : records->Keys())
            if (GameContextUtils::MapFactionName(key) == faction) return records->Exists(key);
    return nullptr;
}

bool PlayerHulls::CanBuild(const std::string& type) {
    const Context* research = DefinitionOf("RES_" + type);
    const Context* hull = DefinitionOf(type);
    return hull && hull->GetValueOrElse("cb", 0) == 1 && (!research || IsForThisPlatform(*research));
}

PlayerHulls::State PlayerHulls::StateOf(const std::string& type) {
    if (CanBuild(type)) return State::NORMAL;
    const bool isByPieces = BlueprintHelper::IsBlueprintOrCreatedByBlueprint(type);
    const Context* source = DefinitionOf((isByPieces ? "BLU_" : "RES_") + type);
    const bool isOpen = source
        && (isByPieces ? source->GetValueOrElse("cb", 0) == 1 : ResearchRules::CanBegin(*source));
    return isOpen ? State::RESEARCHABLE : State::UNAVAILABLE;
}

std::string PlayerHulls::Default() {
    constexpr std::string_view FALLBACK_HULL_CORVETTE = "HUL_REB_LBR_MET_02";
    const auto* factory = MainInBase<ShipFactoryController>(BaseNames::TAG_SHIPFACTORY);
    // "lastHullId" can be the type of a hull or the id of a ship
    const std::string last = factory ? factory->Node().GetValueOrElse("lastHullId", "") : "";
    if (CanBuild(last)) return last;
    if (!last.empty() && std::ranges::all_of(last, [](char letter) { return letter >= '0' && letter <= '9'; }))
        if (const Ref<BaseShipController> ship = FindInBase<BaseShipController>(last);
            ship && CanBuild(ship->ShipType()))
            return ship->ShipType();
    if (const std::string fallback(FALLBACK_HULL_CORVETTE); CanBuild(fallback)) return fallback;
    const auto best = std::find_if(
        GameState::CurrentLists().HullList.rbegin(), GameState::CurrentLists().HullList.rend(), &CanBuild);
    return best == GameState::CurrentLists().HullList.rend() ? "" : *best;
}

}  // namespace qd
