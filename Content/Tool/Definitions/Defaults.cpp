// The values that the data tree contains before a server has sent anything. Many of them stand for an object that
// doesn't exist: a widget without a fleet shows the values of an empty fleet.
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

// Fills the data tree with its starting values from two tables. WriteDefaults first sets the
// single values in VALUES and a few more in code, then goes through DEFAULT_OBJECTS, where it
// makes each container that isn't there yet and writes its values. Only after that does it lock
// the containers marked LOCKED. A Preset pairs a path with a value; the path starts at the root of
// the tree in VALUES, but at the container in a DefaultObject. Values that begin with ">/" or
// ">!/" name the path of another node.
struct Preset {
    std::string_view Path;
    ContextValue Value;
};

// OPEN must stay the first, since WriteDefaults uses the value as a condition, and only 0 counts
// as false. LOCKED works only on containers that are an IImmutableContext; for others the cast in
// WriteDefaults gives null and nothing is locked.
enum Lock { OPEN, LOCKED };

// Both share the field Kind with the names of schemas, so no schema may be called "_default". The
// key "_default" among the values of "static.defaultModifierSubCat" is a separate thing: an
// ordinary entry of that map.
static constexpr std::string_view MAP = "", MAP_WITH_DEFAULT = "_default";

// One row of DEFAULT_OBJECTS: a container, how to make it and what to put into it.
struct DefaultObject {
    std::string_view Path, Kind;  // `Kind` is `MAP`, `MAP_WITH_DEFAULT` or the name of a schema
    // Takes effect at the very end of WriteDefaults, so a locked row can still be filled, and so
    // can rows for containers inside it.
    Lock IsLocked;
    // The paths may go deeper than one level, such as "battle.state" in "static.emptyMetaFleet".
    // The list may be empty: "static.allianceRankLink" has no values of its own and holds only
    // "permissions", which has the next row.
    std::vector<Preset> Values;
};

// Values outside the containers below, with full paths. The C++ type of each literal picks the
// type of the value: 0 is a whole number, 0.0f a float and "0" a text, so a change from one to
// another changes what readers get. The empty fleet has 'cargo.cur' 0 and 'cargo.max' 1, so its
// share of filled cargo comes to 0 / 1 = 0, without a division by zero.
static const Preset VALUES[] = {
    // clang-format off
    {"meta.emptyFleet.activity.type", "idle"}, {"meta.emptyFleet.mapId", 0}, {"meta.emptyFleet.name", ""},
    {"meta.emptyFleet.health.cur", 0}, {"meta.emptyFleet.cargo.cur", 0}, {"meta.emptyFleet.cargo.max", 1},
    {"meta.emptyFleet.warpcooldown.rem", 0}, {"meta.emptyFleet.jumpcooldown.rem", 0}, {"meta.emptyFleet.recallwait.rem", 0},
    {"meta.emptyFleet.timer.rem", 0}, {"meta.emptyFleet.map.isPlanet", 0}, {"meta.emptyFleet.escort.state", 0},
    {"meta.emptyFleet.escort.isTarget", 0}, {"meta.emptyFleet.escort.fleet.activity.type", "idle"},
    {"objects.Fleet.name", "[/s.fleet_object_name]"}, {"dialog.baseInCombat", 0}, {"objects.BaseAllianceIncomingInvite.cur", 0},
    {"hud.currentView", "none"}, {"meta.homePlanetView", 0}, {"contextMenu.isVisible", 0}, {"platformInfo.device", "unknown"},
    {"platformInfo.authPlatform", "unknown"}, {"platformInfo.authPlatformStr", ""},
    {"hud.timedMissionDefault.timedMission.timer.rem", 0}, {"hud.timedMissionDefault.state", "claim"},
    {"hud.timedMission", ">!/hud.timedMissionDefault"}, {"hud.unreadmissions", 0}, {"hud.missionstocollect", 0},
    {"hud.numInventoryItems", 0}, {"hud.onlinemembers", 0}, {"hud.bookmarks.lastTarget.template", ""}, {"hud.requiresAlliance", 0},
    {"hud.sought.template", ""},
    {"attackThresholds.useXPGlobal", 0},
    // clang-format on
};

// Rows are handled from top to bottom, so a container stands before those inside it, as
// "static.allianceRankLink" does before its "permissions". References don't follow this order:
// "static.consumable" and "static.consumableType" name each other, so the first one written names
// a path that isn't there yet. The cooldowns of "static.emptyMetaFleet" are those of a finished
// wait: 'rem' is 0, and 'elapsed' / 'duration' is 1 / 1 = 1. For "objects.EmptyCost.cost", the row
// sets the kind of 'cost' alone, not of "objects.EmptyCost" around it.
static const DefaultObject DEFAULT_OBJECTS[] = {
    {"static.consumable", MAP, LOCKED,
        {{"count", 0}, {"displayCount", 0}, {"usedCount", 0}, {"lifeTimeCount", 0}, {"Id", -1}, {"claimableCount", -1},
            {"type", ">!/static.consumableType"}}},
    {"static.consumableType", "ConsumableObjectContext", OPEN,
        {{"dependsOn", ""}, {"product", ""}, {"productType", ""}, {"filter", ""}, {"cb", 0}, {"cur", 0}, {"softCap", 0},
            {"lifeTimeCap", 0}, {"consumableInstance", ">!/static.consumable"}, {"faction", ""}}},
    {"static.moduleState", MAP, LOCKED,
        {{"tag", "NONE"}, {"duration", 0.0f}, {"cur", 0.0f}, {"rem", 0.0f}, {"elapsed", 0.0f}, {"instCost", 0},
            {"timeUntilFree", 0.0f}, {"helped", -1}, {"helpTime", 0}, {"helpTimePercent", 0.0f}}},
    {"static.blueprint", MAP, LOCKED, {{"curPieces", 0}}},
    {"objects.EmptyCost.cost", MAP, LOCKED,
        {{"Rads", 0}, {"Ore", 0}, {"Zyn", 0}, {"Void", 0}, {"Amber", 0}, {"Time", 0}, {"Coins", 0}}},
    {"static.eventfactiondefault", MAP, LOCKED,
        {{"name", ""}, {"description", ""}, {"selectionImage", ""}, {"bannerImgPath", ""}}},
    {"static.resource", MAP, LOCKED, {{"Id", -1}, {"cur", 0}, {"max", 0}}},
    {"static.emptyBaseFleet", MAP, LOCKED,
        {{"Id", -1}, {"index", -1}, {"hasFlagship", 0}, {"hasAllianceFlagship", 0}, {"hasDreadnought", 0}, {"name", ""},
            {"level", 1}, {"health", 0}, {"meta", 0}, {"miid", "0:0"}, {"launch", -2}, {"state", "empty"}}},
    {"objects.emptyTarget", MAP, LOCKED, {{"id", "-1"}}},
    {"static.fleetObject", "FleetObjectContext", OPEN,
        {{"type", "DEFAULT"}, {"tag", "Fleet"}, {"descriptor", ""}, {"rootPath", ""}, {"uiIconPath", ""},
            {"uiIcon", ""}}},
    {"static.fleetTemplate", "FleetTemplateObjectContext", OPEN,
        {{"type", "DEFAULT"}, {"tag", "FleetTemplate"}, {"iconType", ""}, {"loot", ""}, {"name", ""},
            {"nameContext", ""}, {"description", ""}, {"defeatedDescription", ""}, {"missionKey", ""},
            {"generalLoot", ""}, {"encounterType", ""}, {"fleetType", ">!/static.fleetObject"},
            {"theme", ">!/fleetThemes.standard_resource_fleet_theme"}, {"maxAssistingPlayer", 0},
            {"victoryMessage", ""}, {"findTargetOverride", ""}}},
    {"static.emptyMetaFleet", MAP, LOCKED,
        {{"playerbattle", 0}, {"playerId", "1"}, {"isLocalPlayer", 0}, {"level", 0}, {"typeName", ""}, {"player", ""},
            {"playerLevel", 1}, {"guardBase", "0"}, {"homePlanet", ""}, {"homeSector", -1}, {"isInHomeSector", 0},
            {"allianceId", "0"}, {"allianceTag", "0"}, {"fleetType", ""}, {"battle.state", "none"},
            {"activity.rem", 0.0f}, {"activity.cur", 0.0f}, {"activity.show", 0.0f}, {"timer.rem", -1.0f}, {"name", ""},
            {"health.cur", 1.0f}, {"health.max", 1.0f}, {"warpcooldown.rem", 0.0f}, {"warpcooldown.elapsed", 1.0f},
            {"warpcooldown.duration", 1.0f}, {"jumpcooldown.rem", 0.0f}, {"jumpcooldown.elapsed", 1.0f},
            {"jumpcooldown.duration", 1.0f}, {"recallwait.rem", 0.0f}, {"recallwait.elapsed", 1.0f},
            {"recallwait.duration", 1.0f}, {"cargo.cur", 0}, {"cargo.max", 0}, {"cargo.percent", 0}, {"map.visible", 0},
            {"map.isPlanet", 0}, {"map.id", 0}, {"pvpwait.rem", 0.0f}, {"pvpwait.elapsed", 1.0f},
            {"pvpwait.duration", 1.0f}, {"escort", ">/static.emptyEscortStatus"}, {"escortRemaining", 0},
            {"escortPinned", 0}, {"aggressionState", -1}, {"aggressionTarget", "unset"}, {"thief", 0},
            {"blackMarketDock", 0}, {"blackMarketId", ""}, {"blackMarketType", ""}, {"flagshipType", ""},
            {"flagshipTypeRedirect", ">/objects.EmptyHull"}, {"abilityCompType", ""},
            {"abilityCompRedirect", ">/static.fleetAbilityComp"}, {"fleetTemplate", ">/static.fleetTemplate"},
            {"modifiersEnabled", 0}, {"isBlitzable", 0}}},
    {"static.emptyCombatInstance", MAP, OPEN,
        {{"numParticipants", 0}, {"totalSlotsAvailable", 0}, {"playerFleet", ">/static.emptyMetaFleet"},
            {"coopLeader", ">/static.emptyMetaFleet"}}},
    {"static.emptyModifier", MAP, LOCKED, {{"rem", 0}, {"duration", 0}}},
    {"static.defaultActivity", MAP, LOCKED, {{"Id", "None"}, {"theme", ">!/static.defaultActivityTheme"}}},
    {"static.defaultActivityTheme", "ZezuRoduSectorActivityThemeObjectContext", OPEN,
        {{"type", "DEFAULT"}, {"activityName", "[/s.peak_play_default_activity]"}}},
    {"static.emptyTimedEncounter", MAP, LOCKED, {{"Id", -1}, {"lockAlliance", 0}, {"lockRelocate", 0}}},
    {"static.civilWarEncounter", MAP, LOCKED,
        {{"_inherits", ">!/static.emptyTimedEncounter"}, {"type", ">!/objects.CIVIL_WAR_DEFAULT"}}},
    {"static.allianceWarEncounter", MAP, LOCKED,
        {{"_inherits", ">!/static.emptyTimedEncounter"}, {"type", ">!/objects.ALLIANCE_WAR_DEFAULT"}}},
    {"static.emptyModifierValue", MAP, LOCKED, {{"time", 1.0f}, {"cost", 1.0f}, {"desc", ""}, {"modType", ""}}},
    {"static.defaultModifierSubCat", MAP_WITH_DEFAULT, LOCKED, {{"_default", ">!/static.emptyModifierValue"}}},
    {"static.defaultVIPRank", MAP_WITH_DEFAULT, LOCKED,
        {{"name", ""}, {"rank", 0}, {"points", 0}, {"modGroups", ">!/static.emptyModifierValue"}}},
    {"static.emptyEscort", MAP, LOCKED, {{"id", ""}, {"index", 0}, {"escortRemaining", 0}, {"escortPinned", 0}}},
    {"static.emptyEscortStatus", MAP, LOCKED, {{"state", 0}, {"isTarget", 0}}},
    {"static.escortTargetStatus", MAP, LOCKED, {{"state", 3}, {"isTarget", 1}}},
    {"static.escortPendingStatus", MAP, LOCKED, {{"state", 1}, {"isTarget", 0}}},
    {"static.escortEnemyStatus", MAP, LOCKED, {{"state", 3}, {"isTarget", 0}}},
    {"static.emptyProcess", MAP, LOCKED,
        {{"duration", 0.0f}, {"cur", 0.0f}, {"rem", 0.0f}, {"elapsed", 0.0f}, {"instCost", 0}}},
    {"static.allianceRankLink", MAP, LOCKED, {}},
    {"static.allianceRankLink.permissions", MAP, LOCKED, {{"stance", 0}}},
    {"static.baseEncounterEvent", MAP, LOCKED,
        {{"Id", "None"}, {"warpGateClose", 0}, {"targetSector", 0},
            {"NonResidentialSectorTheme", ">!/static.nonResidentialSectorTheme"}}},
    {"static.nonResidentialSectorTheme", MAP, LOCKED,
        {{"type", "None"}, {"sectorId", "-1"}, {"sectorBackground", "GameAssets/Background/Params/sector_1"},
            {"sectorCombatBackground", "GameAssets/Background/Params/combat_1"},
            {"sectorCombatBaseBackground", "GameAssets/Background/Params/combat_1"},
            {"sectorCombatBasePlanet", "MainPlanet01"}, {"sectorAudio", "music_tension"}, {"sectorColour", "0x000000"},
            {"warpGateCloseCounter", ">!/static.emptyProcess"}, {"lockState", -1}, {"requiresAlliance", 0}}},
    {"static.tlcRunthrough", MAP, OPEN, {{"isRunning", 0}, {"targetIndex", 0}, {"combatState", 0}}},
    {"static.tlcStats", MAP, OPEN,
        {{"total", 0}, {"active", 0}, {"available", 0}, {"availableNew", 0}, {"starting", 0}, {"startingNew", 0}}},
    {"static.emptyFleet", MAP, LOCKED, {{"commanderid", 0}}},
    {"static.emptyFleetCommander", MAP, LOCKED, {{"fleetid", 0}, {"level", 0}}},
    {"static.emptySector", MAP, LOCKED, {{"mapId", 0}, {"hasTarget", 0}}},
    {"static.defaultSkin", MAP, OPEN, {{"isDefault", 1}}},
};

// Gives a new container that isn't locked yet and has none of the row's values. A Kind that is
// neither of the two constants is passed on as the name of a schema, so a misspelt one isn't
// noticed here.
static Ref<Context> MakeDefaultObject(const DefaultObject& object) {
    if (object.Kind == MAP) return New<ImmutableContextMap>();
    if (object.Kind == MAP_WITH_DEFAULT) return New<ImmutableContextMapWithDefault>();
    return New<ObjectContext>(object.Kind);
}

void WriteDefaults(DefinitionBuild& build) {
    Context& root = build.Root();
    // These come before the containers, so if a path here leads into a container of the second
    // table, that container exists by the time its row is reached, and the row's Kind is then not
    // used.
    for (const Preset& preset : VALUES) root.SetItem(preset.Path, preset.Value);
    root.SetItem("dialog.freeTimeSeconds", 300);
    root.SetItem("dialog.scriptActive", 0);
    root.SetItem("dialog.tutorialState", "Unknown");
    root.SetItem("returnKey", New<ContextKeyAsValue>());
    // Sets nine scratch values: "f0" to "f2" are floats, "i0" to "i2" whole numbers and "s0" to
    // "s2" texts. They belong to Context::Scratch(), not to the tree that the rest is written to.
    // Whoever reads one before it is first set finds a zero or an empty text of the matching type.
    for (std::string_view number : {"0", "1", "2"}) {
        Context::Scratch().SetItem("f" + std::string(number), 0.0f);
        Context::Scratch().SetItem("i" + std::string(number), 0);
        Context::Scratch().SetItem("s" + std::string(number), "");
    }
    for (const DefaultObject& object : DEFAULT_OBJECTS) {
        // A container that is already there is kept with its kind and its other values, and only
        // the row's values are written into it. Replacing it would lose what was stored there
        // before.
        if (!root.Exists(object.Path)) root.SetItem(object.Path, MakeDefaultObject(object));
        // Looked up again, so that a container just made and one that was there before are filled
        // in the same way.
        const Ref<Context> node = root.Exists(object.Path);
        // The paths are relative to the container. A value that is already there under the same
        // path is overwritten.
        for (const Preset& preset : object.Values) node->SetItem(preset.Path, preset.Value);
    }
    // Some of these containers are inside others, so none is locked before everything is written.
    for (const DefaultObject& object : DEFAULT_OBJECTS)
        if (auto* map = dynamic_cast<IImmutableContext*>(root.Exists(object.Path)); map && object.IsLocked) map->Lock();
}

}  // namespace qd
