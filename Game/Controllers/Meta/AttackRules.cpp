#include "Game/Controllers/Meta/AttackRules.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Utils/Stats/FleetCommanderXP.h"

namespace qd::AttackRules {

static bool UseUniformGlobalXPGatingRules() {
    return doors::RootView::FeatureState(GameFeatureController::FLAG_DYNAMIC_LEVEL_GATING) == 0;
}

// ---- Levels ----

// The greatest allowed difference between the levels of a fleet and its target, whatever these levels are. Some servers
// have a separate limit for each level instead, which `RangeOf` returns.
static std::optional<int> Threshold(std::string_view key) {
    const std::string text = Context::Root().GetValueOrElse("attackThresholds." + std::string(key), "");
    int value = 0;
    return FromText(text, value) ? std::optional(value) : std::nullopt;
}

struct LevelRange {
    int Lowest, Highest;
};

static LevelRange RangeOf(std::string_view table, int level) {
    const std::string path = std::string(table) + "." + ToText(level);
    return {level - Context::Root().GetValueOrElse(path + ".attackThreshold", 0),
        level + Context::Root().GetValueOrElse(path + ".attackThresholdUpper", 0)};
}

static TargetLevel Compare(const LevelRange& range, int target) {
    if (target > range.Highest) return TargetLevel::TOO_HIGH;
    return target < range.Lowest ? TargetLevel::TOO_LOW : TargetLevel::OK;
}

TargetLevel CanFleetAttackTarget(int attacker, int target, int threshold, int freeForAll) {
    if (attacker >= freeForAll && target >= freeForAll) return TargetLevel::OK;
    return Compare({attacker - threshold, attacker + threshold}, target);
}

static TargetLevel ByThreshold(int attacker, int target, const std::string& key) {
    const std::optional<int> threshold = Threshold(key), freeForAll = Threshold(key + "FFA");
    return threshold && freeForAll ? CanFleetAttackTarget(attacker, target, *threshold, *freeForAll) : TargetLevel::OK;
}

TargetLevel CanFleetAttackFleet(int attacker, int target, int mapId, bool hasDreadnought) {
    if (!UseUniformGlobalXPGatingRules()) return Compare(RangeOf("fleetlevels", attacker), target);
    if (hasDreadnought) return ByThreshold(attacker, target, "fleetVsFleetDreadnought");
    return ByThreshold(attacker, target, MetaUtils::IsSectorMap(mapId) ? "fleetVsFleetSector" : "fleetVsFleetPlanet");
}

TargetLevel CanFleetAttackBase(int attacker, int base) {
    return UseUniformGlobalXPGatingRules() ? ByThreshold(attacker, base, "fleetVsBase")
                                           : Compare(RangeOf("gamelevels", attacker), base);
}

// The escort may follow the fleet to planets and sectors. These have different rules, so the stricter one counts.
TargetLevel CanFleetEscortFleet(int escort, int target, bool hasDreadnought) {
    if (!UseUniformGlobalXPGatingRules()) return Compare(RangeOf("fleetlevels", escort), target);
    const auto planet = Threshold("fleetVsFleetPlanet"), planetFFA = Threshold("fleetVsFleetPlanetFFA");
    const auto sector = Threshold("fleetVsFleetSector"), sectorFFA = Threshold("fleetVsFleetSectorFFA");
    const auto dreadnought = Threshold("fleetVsFleetDreadnought"),
               dreadnoughtFFA = Threshold("fleetVsFleetDreadnoughtFFA");
    if (!planet || !planetFFA || !sector || !sectorFFA || !dreadnought || !dreadnoughtFFA) return TargetLevel::OK;
    if (hasDreadnought) return CanFleetAttackTarget(escort, target, *dreadnought, *dreadnoughtFFA);
    return CanFleetAttackTarget(escort, target, std::min(*planet, *sector), std::max(*planetFFA, *sectorFFA));
}

bool IsSafeFleetTarget(int fleet, int target) {
    if (!UseUniformGlobalXPGatingRules()) return Compare(RangeOf("fleetlevels", fleet), target) == TargetLevel::OK;
    return std::ranges::any_of(GameState::CurrentLists().AttackableFleetLevels, [&](const auto& range) {
        return range->playerFleetMinLevel <= fleet && fleet <= range->playerFleetMaxLevel
            && Compare({fleet + range->targetMinOffset, fleet + range->targetMaxOffset}, target) == TargetLevel::OK;
    });
}

// ---- The menu ----

static bool IsBase(const MetaObjectController& object) { return object.Kind() == "Base"; }

std::string_view LevelDiffContextState(int fleetLevel, const MetaObjectController& target, bool hasDreadnought) {
    if (fleetLevel < 0) return "unknown";
    TargetLevel level = TargetLevel::OK;
    const auto* fleet = dynamic_cast<const MetaFleetController*>(&target);
    if (fleet && fleet->IsThief()) return "normal";  // any player may fight a thief, to get the stolen cargo back
    if (IsBase(target)) level = CanFleetAttackBase(fleetLevel, target.PlayerLevel());
    else if (!target.IsOwnedByLocalPlayer() && (!target.IsOwnerNotAPlayer() || target.UsePVPGatingRules()))
        level = CanFleetAttackFleet(
            fleetLevel, target.Level.Get(), target.MapId(), hasDreadnought || (fleet && fleet->HasDreadnought()));
    if (level == TargetLevel::OK) return "normal";
    return level == TargetLevel::TOO_HIGH ? "toohigh" : "toolow";
}

static int64_t CommanderXPGain(const Context& commander, const MetaObjectController& target) {
    using namespace FleetCommanderXP;
    constexpr float ROUNDING = 0.00001f;
    const int level = commander.GetValueOrElse("level", 0);
    if (level <= 0) return 0;
    const auto* activities = MainInBase<ZezuRoduController>(BaseNames::TAG_PEAK_PLAY);
    const float gain = target.Health() * static_cast<float>(GetFleetCommanderCombatXPGain())
        * (activities ? activities->FleetCommanderXPGainMultiplier() : 1)
        * GetFleetCommanderXPGainScale(target.Level.Get() - level);
    const int64_t total = GetFleetCommanderTotalXP(level, commander.GetValueOrElse("xp", int64_t{0}));
    return std::min(static_cast<int64_t>(gain + ROUNDING),
        GetFleetCommanderMaxXPGain(total, commander.GetValueOrElse("type.maxLevel", NO_LIMIT)));
}

void UpdateLevelDiffContextState(const ProxyFleet* selected, const MetaObjectController* target) {
    const auto* fleet = dynamic_cast<const MetaFleetController*>(target);
    const bool isCargoThief = fleet && fleet->IsThief(), hasBoth = selected && target;
    std::string_view state = "normal";
    int64_t gain = 0;
    std::string name;
    if (hasBoth) state = LevelDiffContextState(selected->Level(), *target, selected->HasDreadnought());
    const Ref<BaseFleetController> own = hasBoth ? selected->BaseFleet() : nullptr;
    const bool isWorthIt = target
        && (target->IsAIFleet()
            || (fleet && doors::RootView::FeatureState(GameFeatureController::FLAG_FLEET_COMMANDER_PVP_XP) != 0));
    if (own && isWorthIt && target->Level.Get() > 0 && own->Node().GetValueOrElse("commanderid", 0) > 0)
        if (const Context* commander = own->Node().Exists("commander")) {
            name = commander->GetValueOrElse("type.name", "");
            gain = CommanderXPGain(*commander, *target);
        }
    const Ref<Context> menu = Context::Root().Get("meta.contextMenu");
    menu->SetItem("levelDiffState", state);
    menu->SetItem("isAIFleet", target && target->IsAIFleet() ? 1 : 0);
    menu->SetItem("fleetCommanderXPGain", gain);
    menu->SetItem("fleetCommanderName", name);
    menu->SetItem("isCargoThief", isCargoThief ? 1 : 0);
}

AttackBan FindAttackBan(const ProxyFleet& own, const MetaObjectController& target) {
    constexpr int ESCORTING = 3;
    const auto* fleet = dynamic_cast<const MetaFleetController*>(&target);
    const bool hasFlagship = own.HasAllianceFlagship() || (fleet && fleet->HasAllianceFlagship());
    if ((fleet || IsBase(target)) && target.IsAlliedWithLocalPlayer() && hasFlagship)
        return AttackBan::FLAGSHIP_AND_ALLY;
    const bool isEscort = fleet && fleet->EscortState() == ESCORTING && !fleet->IsEscortTarget();
    return isEscort && doors::RootView::FeatureState(GameFeatureController::FLAG_ATTACKABLE_ESCORT_FLEETS) == 0
        ? AttackBan::ESCORT
        : AttackBan::NO;
}

void UpdateValidTargetContextState(const ProxyFleet* selected, const MetaObjectController* target) {
    const AttackBan ban = selected && target ? FindAttackBan(*selected, *target) : AttackBan::NO;
    Context::Root().SetItem("meta.contextMenu.validTargetState", static_cast<int>(ban));
}

}  // namespace qd::AttackRules
