#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Controllers/Meta/Fleets/FleetTravel.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaObjectController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Conditions/Conditions.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Platform/Base/Console.h"

namespace qd {

using BaseNames::IsIn;
using Values = ConditionValues;
using Name = std::string_view;

static std::string Join(const auto&... parts) {
    std::string all;
    ((all += parts), ...);
    return all;
}

static bool IsList(const Context& context, std::string_view path) {
    const auto* list = dynamic_cast<const IContextList*>(context.Exists(path));
    return list && list->ListCount() > 0;
}

// ---- Sectors. Sectors for events have a theme with rules ----

static bool IsEventSector(int mapId) { return MetaUtils::IsNonResidentialSector(mapId); }

static std::string SectorRulesPath(int mapId) {
    return Join("/nonResidentialSectorThemes.", std::to_string(MetaUtils::GetSectorSlot(mapId) - 1));
}

static bool CannotAttackInNonPvPSector(Values& values) {
    if (values.Int("/meta.contextMenu.isAIFleet") == 1 || values.Int("/meta.contextMenu.isCargoThief") == 1)
        return false;
    const int map = values.Int("meta"), target = values.Int("/meta.contextMenu.mapId");
    return target > 0 && map == target && IsEventSector(target) && values.Int(SectorRulesPath(map) + ".allowPvP") == 0;
}

static bool CanWarp(int from, int to) {  // also writes the distance of the warp to the data tree
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    return !events || events->CanWarp(from, to);
}

static bool IsTargetSectorInMaintenance(Values& values) {
    const int gate = values.Int("/meta.contextMenu.staticDestId"),
              map = gate < 0 ? values.Int("/meta.contextMenu.mapId") : gate;
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    return doors::RootView::CurrentViewType() == ViewType::Sector && events && events->IsSectorInMaintenance(map);
}

// whether the bookmark is in an event's sector that is closed or no longer exists
static bool ShouldHideBookmark(Values& values) {
    const int map = values.Int("/meta.contextMenu.mapId");
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    return IsEventSector(map) && (!events || !events->HasSector(map) || events->IsSectorIDLocked(map));
}
enum class Aim { ATTACK, MOVE };  // `ATTACK`: the fleet stays on its map; `MOVE`: it goes to another one

static bool IsLocked(Values& values, Aim aim) {
    const int map = values.Int("meta"), target = values.Int("/meta.contextMenu.mapId");
    if (target < 1) return true;
    return (map == target) == (aim == Aim::ATTACK) && IsEventSector(target)
        && values.Int(SectorRulesPath(target) + ".lockState") != 0;
}

static bool AllowsEscorts(Values& values) {
    const int map = values.Int("/meta.contextMenu.mapId");
    return map < 0 || !IsEventSector(map) || values.Node().GetValueOrElse(SectorRulesPath(map) + ".escortMode", 1) == 1;
}

// Whether all ships of the selected fleet may enter the sector at the other end of the gate.
static bool IsFleetAllowed(Values& values, Name allowed) {
    int map = values.Int("/meta.contextMenu.currentSelectedWarpGateDestId");
    if (map == -1) map = values.Int("/meta.contextMenu.mapId");
    return FleetTravel::IsAllowed(
        values.Node().GetValueOrElse("/meta.contextMenu.currentSelectedFleetID", ""), map, allowed);
}

static bool MeetsFactionLimits(Values& values) { return IsFleetAllowed(values, "allowedFactions"); }

static bool MeetsHullLimits(Values& values) { return IsFleetAllowed(values, "allowedHulls"); }

static constexpr Name SECTOR_OF_FLEET =
    "[/meta.contextMenu.currentSelectedWarpGateDestId][/meta.contextMenu.mapId][/meta.contextMenu.currentSelectedFleetID]";

// ---- Items of which the player can't have more ----

static bool IsPersistent(Values& values) {
    return values.Int("finalItemType.isPersistent") == 1
        || values.Int("finalItemType.persistentItemReplacementRedirect.isPersistent") == 1;
}

static bool IsMarketItemAtMax(Values& values) {
    const bool isConsumable = values.Text("type.tag") == BaseNames::TAG_CONSUMABLE, isPersistent = IsPersistent(values);
    // Reads two values without using them, so that the condition is false while one of them is missing.
    if (isPersistent) {
        const Name item = isConsumable ? "finalItemType." : "finalItemType.persistentItemReplacementRedirect.";
        for (const Name value : {"curPersistent", "consumableContext.type.softCap"}) values.Int(Join(item, value));
    }
    if (isConsumable) return values.Int("type.consumableInstance.count") >= values.Int("type.softCap");
    const int64_t sum = int64_t(values.Int("quantity")) + values.Int("completedItem.cur"),
                  most = values.Int("completedItem.max");
    return isPersistent ? sum >= most : sum > most;
}

static bool IsCraftedItemAtMax(Values& values) {
    const bool isConsumable = values.Text("productType.tag") == BaseNames::TAG_CONSUMABLE;
    if (IsPersistent(values)) {
        const Name item = isConsumable ? "finalItemType." : "finalItemType.persistentItemReplacementRedirect.";
        return values.Int(Join(item, "curPersistent")) >= values.Int(Join(item, "tokenRedirect.softCap"));
    }
    if (isConsumable)
        return values.Int("productType.consumableInstance.displayCount") >= values.Int("productType.softCap");
    return int64_t(values.Int("productNum")) + values.Int("productType.cur") > values.Int("productType.max");
}

static bool IsRewardAtMax(Values& values, Name prefix) {
    static constexpr struct {
        Name Tag, Current, Most;
    } PLACES[] = {{"Consumable", "consumableInstance.count", "softCap"}, {"Blueprint", "instance.curPieces", "pieces"},
        {"Resource", "instance.cur", "instance.max"}, {"", "cur", "max"}};

    const std::string reward = Join(prefix, "reward."), tag = values.Text(reward + "tag");
    const auto& place = *std::ranges::find_if(
        PLACES, [&](const auto& row) { return row.Tag == tag || row.Tag.empty(); });
    return values.Int(Join(reward, place.Current)) >= values.Int(Join(reward, place.Most));
}

static bool IsRewardFull(Values& values) {
    const Context* reward = values.Node().Exists("reward");
    const auto count = [&](Name path) { return int64_t(reward->GetValueOrElse(path, 0)); };
    return reward && reward->GetValueOrElse("tag", "") == BaseNames::TAG_CONSUMABLE
        && count("productType.curPersistent") + count("replacedPersistentItemRedirect.cur") >= count("softCap");
}

// ---- Kinds of items ----

static bool HasInfo(Values& values, Name path) {
    static constexpr Name WITHOUT[] = {
        "Part", "Core", "Scrap", "Pattern", "Element", "Coins", "Void", "Rads", "Ore", "Amber"};
    return !IsIn(WITHOUT, values.Node().GetValueOrElse(path, ""));
}

static bool HasStats(Values& values, Name path) {
    static constexpr Name WITHOUT[] = {"Part", "Core", "Scrap", "Pattern", "MysteryBox", "TokenFragment",
        "TokenEliteFragment", "TokenFragmentHull", "TokenFragmentModule", "FleetCommander", "Element"};
    return !IsIn(WITHOUT, values.Node().GetValueOrElse(path, ""));
}

static bool HasFreePersistentComponent(Values& values) {
    return PersistentComponentController::HasFreePersistentWithToken(values.Node());
}

static bool IsModuleUpgrade(Values& values, Name prefix) {
    const std::string tag = values.Text(Join(prefix, "tag"));
    return values.Int(Join(prefix, "level")) != 1 && tag != BaseNames::TAG_GOLDMINE
        && IsIn(BaseNames::MODULE_TAGS_ALL, tag);
}

static bool IsMultiModuleUpgrade(Values& values, Name prefix) {
    static constexpr Name TAGS[] = {
        BaseNames::TAG_MODULE, BaseNames::TAG_MINEFEILD, BaseNames::TAG_PRODUCTION, BaseNames::TAG_ACADEMY};
    return IsIn(TAGS, values.Text(Join(prefix, "tag")));
}

// Whether a refit takes less time than usual, and the difference is visible in this format.
static bool HasRefitDiscount(Values& values, Name format) {
    const int time = std::max(values.Node().GetValueOrElse("cost.Time.cost", -1), 0),
              full = values.Node().GetValueOrElse("fullCost.Time.cost", -1);
    if (full < 0 || time == full) return false;
    return format.empty()
        || StringUtil::ProcessTextFormat(std::to_string(time), format)
        != StringUtil::ProcessTextFormat(std::to_string(full), format);
}

// ---- Outposts in the chat. The attacked outpost is the message's "defender" or its object ----

static bool IsAttacked(Values& values, bool (*isOwner)(Name owner, Name alliance)) {
    const Context* defender = values.Node().Exists("defender");
    const std::string outpost = defender ? "defender." : "", owner = values.Text(outpost + "currentAllianceInfo.id");
    return values.Int(outpost + "currentState") != 0
        && isOwner(owner, values.Node().GetValueOrElse("/instances.base.BaseAlliance.allianceId", "0"))
        && values.Text(outpost + "battle.state") != "none";
}

static const ConditionFunction FUNCTIONS[] = {
    {"DoesFleetCommanderIDExist([commanderid])",
        [](Values& r) {
            return r.Node().GetDataNode(Join("/instances.base.", std::to_string(r.Int("commanderid")))) != nullptr;
        }},
    {"IsAtBaseGuardSlotLimit([/global.vars.baseGuardFleetLimit][baseGuardCount])",
        [](Values& r) {
            const auto* planet = dynamic_cast<const PlanetController*>(
                doors::Maps::Find(doors::Maps::HomePlanet()).Get());
            const MetaObjectController* own = planet ? planet->PlayerBaseController.Get() : nullptr;
            return (own ? own->Node().GetValueOrElse("baseGuardCount", 0) : 0)
                >= r.Int("/global.vars.baseGuardFleetLimit");
        }},

    {"IsSectorNonResidential([meta][/global.vars.planetsPerSector][/global.vars.sectorsPerCluster][/global.vars.playerSectorCount])",
        [](Values& r) { return IsEventSector(r.Int("meta")); }},
    {"IsContextMenuInNonResidentialSector([/meta.contextMenu.mapId][/global.vars.planetsPerSector][/global.vars.sectorsPerCluster][/global.vars.playerSectorCount])",
        [](Values& r) {
            return IsEventSector(r.Int("/meta.contextMenu.mapId"))
                && doors::RootView::CurrentViewType() == ViewType::Sector;
        }},
    {"CannotAttackInNonPvPSector([meta][/meta.contextMenu.mapId][/meta.contextMenu.isAIFleet][/meta.contextMenu.isCargoThief][/nonResidentialSectorThemes.pvpIndex])",
        CannotAttackInNonPvPSector},
    {"CannotMoveToNonResidentialSector([meta][/meta.contextMenu.mapId][/nonResidentialSectorThemes.lockIndex])",
        [](Values& r) { return IsLocked(r, Aim::MOVE); }},
    {"CannotAttackInNonResidentialSector([meta][/meta.contextMenu.mapId][/nonResidentialSectorThemes.lockIndex])",
        [](Values& r) { return IsLocked(r, Aim::ATTACK); }},
    {"CannotWarpSector([meta][/meta.contextMenu.mapId][/meta.contextMenu.selectedFleetMapId][/nonResidentialSectorThemes.warpIndex])",
        [](Values& r) {
            return !CanWarp(r.Int("/meta.contextMenu.selectedFleetMapId"), r.Int("/meta.contextMenu.mapId"));
        }},
    {"CannotWarpSector([/dialog.deepSpacePanel.detailedMapId][mapId][/nonResidentialSectorThemes.warpIndex])",
        [](Values& r) { return !CanWarp(r.Int("mapId"), r.Int("/dialog.deepSpacePanel.detailedMapId")); }},
    // clang-format off
    {"IsContextMenuSectorInMaintenance([/meta.contextMenu.mapId][/meta.contextMenu.staticDestId])", IsTargetSectorInMaintenance},
    {"ShouldHideBookmark([/meta.contextMenu.mapId])", ShouldHideBookmark},
    {"[SectorHasFactionLocks]", [](Values& r) { return IsList(r.Node(), "masterSector.allowedFactions"); }, "[masterSector.allowedFactions.count]"},
    {"[!SectorHasFactionLocks]", [](Values& r) { return !IsList(r.Node(), "masterSector.allowedFactions"); }, "[masterSector.allowedFactions.count]"},
    {"[SectorHasHullRestrictions]", [](Values& r) { return IsList(r.Node(), "masterSector.allowedHulls"); }, "[masterSector.allowedHulls.count]"},
    {"[!SectorHasHullRestrictions]", [](Values& r) { return !IsList(r.Node(), "masterSector.allowedHulls"); }, "[masterSector.allowedHulls.count]"},
    {"[SelectedFleetMeetsSectorFactionRequirements]", MeetsFactionLimits, SECTOR_OF_FLEET},
    {"[!SelectedFleetMeetsSectorFactionRequirements]", [](Values& r) { return !MeetsFactionLimits(r); }, SECTOR_OF_FLEET},
    {"[SelectedFleetMeetsSectorHullRequirements]", MeetsHullLimits, SECTOR_OF_FLEET},
    {"[!SelectedFleetMeetsSectorHullRequirements]", [](Values& r) { return !MeetsHullLimits(r); }, SECTOR_OF_FLEET},
    {"[SectorAllowsEscortFleets]", AllowsEscorts, "[/meta.contextMenu.mapId]"},
    {"[!SectorAllowsEscortFleets]", [](Values& r) { return !AllowsEscorts(r); }, "[/meta.contextMenu.mapId]"},
    // clang-format on

    {"MiningOutpostUnownedAttackChat([defender.currentState][defender.currentAllianceInfo.id][defender.battle.state])",
        [](Values& r) { return IsAttacked(r, [](Name owner, Name) { return owner == "0"; }); }},
    {"MiningOutpostAllianceAttackChat([defender.currentState][defender.currentAllianceInfo.id][defender.battle.state])",
        [](Values& r) { return IsAttacked(r, [](Name owner, Name alliance) { return owner == alliance; }); }},
    {"MiningOutpostEnemyAttackChat([defender.currentState][defender.currentAllianceInfo.id][defender.battle.state])",
        [](Values& r) {
            return IsAttacked(r, [](Name owner, Name alliance) { return owner != "0" && owner != alliance; });
        }},

    {"BMMaxLimit([type.tag][type.consumableInstance.count][type.softCap][quantity][completedItem.cur][completedItem.max])",
        IsMarketItemAtMax},
    {"DoesNotHavePassiveBoostStat([passiveBoostStats.0])",
        [](Values& r) { return !r.Node().Exists("passiveBoostStats.0"); }},
    {"CraftMAX([productType.tag][productType.consumableInstance.displayCount][productType.softCap][productNum][productType.cur][productType.max]"
     "[finalItemType.isPersistent][finalItemType.curPersistent][finalItemType.tokenRedirect.softCap]"
     "[finalItemType.persistentItemReplacementRedirect.isPersistent][finalItemType.persistentItemReplacementRedirect.curPersistent]"
     "[finalItemType.persistentItemReplacementRedirect.tokenRedirect.softCap])",
        IsCraftedItemAtMax},
    // clang-format off
    {"ShouldShowItemInfoButton([type.invCategory])", [](Values& r) { return HasInfo(r, "type.invCategory"); }},
    {"ShouldShowItemInfoButton([invCategory])", [](Values& r) { return HasInfo(r, "invCategory"); }},
    {"InvCategoryHasStats([invCategory])", [](Values& r) { return HasStats(r, "invCategory"); }},
    {"InvCategoryHasStats([reward.invCategory])", [](Values& r) { return HasStats(r, "reward.invCategory"); }},
    {"HasFreePersistentWithToken([numFreeTotal][consumableContext.displayCount])", HasFreePersistentComponent},
    {"NotHasFreePersistentWithToken([numFreeTotal][consumableContext.displayCount])", [](Values& r) { return !HasFreePersistentComponent(r); }},
    // clang-format on
    {"RiotRewardAtMax([reward.tag][reward.cur][reward.max][reward.consumableInstance.count][reward.softCap][reward.instance.curPieces][reward.instance.cur]"
     "[reward.instance.max])",
        [](Values& r) { return IsRewardAtMax(r, ""); }},
    {"RiotNextRewardAtMax([next.reward.tag][next.reward.cur][next.reward.max][next.reward.consumableInstance.count][next.reward.softCap]"
     "[next.reward.instance.curPieces][next.reward.instance.cur][next.reward.instance.max])",
        [](Values& r) { return IsRewardAtMax(r, "next."); }},
    // clang-format off
    {"IsUpgradeModuleStoreItem([tag][level])", [](Values& r) { return IsModuleUpgrade(r, ""); }},
    {"IsUpgradeModuleStoreItem([type.tag][type.level])", [](Values& r) { return IsModuleUpgrade(r, "type."); }},
    {"IsUpgradeModuleStoreItem([contents.0.type.tag][contents.0.type.level])", [](Values& r) { return IsModuleUpgrade(r, "contents.0.type."); }},
    {"IsMultiUpgradeModuleStoreItem([tag][level])", [](Values& r) { return IsMultiModuleUpgrade(r, ""); }},
    {"IsMultiUpgradeModuleStoreItem([type.tag][type.level])", [](Values& r) { return IsMultiModuleUpgrade(r, "type."); }},
    {"IsMultiUpgradeModuleStoreItem([contents.0.type.tag][contents.0.type.level])", [](Values& r) { return IsMultiModuleUpgrade(r, "contents.0.type."); }},
    {"HasRefitDiscountSimple([cost.Time.cost][fullCost.Time.cost])", [](Values& r) { return HasRefitDiscount(r, ""); }},
    {"HasRefitDiscount([cost.Time.cost][fullCost.Time.cost])", [](Values& r) { return HasRefitDiscount(r, "t"); }},
    {"HasRefitDiscountMobile([cost.Time.cost][fullCost.Time.cost])", [](Values& r) { return HasRefitDiscount(r, "c"); }},
    {"IsAnymoduleType()", [](Values& r) { return IsIn(BaseNames::MODULE_TAGS_ALL, r.Text("tag")); }, "[tag]"},
    {"IsRewardFullRIInstances", IsRewardFull, "[reward.tag][reward.productType.curPersistent][reward.replacedPersistentItemRedirect.cur][reward.softCap]"},
    // clang-format on
};
const std::span<const ConditionFunction> CONDITION_FUNCTIONS = FUNCTIONS;

}  // namespace qd
