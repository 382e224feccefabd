/*
 * Feeds small JSON definition documents to DefinitionBuild::Run and checks what the build derives
 * from them or complains about. Run fills a GameState and returns its problems as lines of text,
 * so a clean build is an empty text, and the derived values are then read back by path through
 * Context::Root(). The first four tests expect no problems and compare derived values, and the
 * next two expect a certain problem for each small set of broken records. The last one builds the
 * real definitions from disk, writes them to a pack and reads that pack back.
 */
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Platform/Base/Files.h"
#include "Tests/Support/CapturedLog.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

// GoogleTest creates a new fixture object for each test, so each test has its own Store and Log.
// Context::Root() is reached statically rather than through the fixture, which is why the
// destructor has to clear up. Its body runs before the members are destroyed, so Store and Log
// still exist while Reset runs.
struct DefinitionBuildTest : testing::Test {
    ~DefinitionBuildTest() override { Store->Reset(); }

    // Takes the inside of a JSON object, such as "objects": [...], without outer braces, and wraps
    // it as the "root" of a.json. A section may hold an array of records or a single record as a
    // plain object; the tests use both. The same Store is used again when a test calls this
    // repeatedly. Checks are left out by default, as most tests give only the few records they
    // need.
    std::string Build(std::string_view sections, DefinitionBuild::Checks checks = DefinitionBuild::Checks::LEFT_OUT) {
        // gamestate.json lists the documents to load, by names relative to definitions/. Its
        // testData becomes ABTestOverrideFiles, so "prices" and "Ops" lead to "b" in the first
        // test.
        const std::map<std::string, std::string> documents = {
            {"definitions/gamestate.json",
                R"({"gamestate": ["a.json"], "testData": {"prices": {"low": "a", "Ops": "b"}}})"},
            {"definitions/a.json", "{\"root\": {" + std::string(sections) + "}}"}};
        // The problems are joined by line breaks. This lets a test compare the whole result with
        // "" or search it for one message, and a failed comparison prints what was found.
        return fmt::format("{}", fmt::join(DefinitionBuild::Run(documents, *Store, checks), "\n"));
    }

    // A path that doesn't exist gives "-", which no row expects, so a value that wasn't derived
    // fails its comparison instead of passing as empty or zero.
    std::string Text(std::string_view path) { return Context::Root().GetValueOrElse(path, "-"); }

    const Ref<GameState> Store = New<GameState>();
    CapturedLog Log;
};

TEST_F(DefinitionBuildTest, DerivesValuesFromRecords) {
    using Texts = DefinitionLists::Texts;
    // HUL_02 stands before HUL_01 and refers back to it, and TOK, REC_A and RES_REC_A build on one
    // another, so the build can't depend on the order in which records are read. ASSERT ends the
    // test here if there are problems, since the values below would then mean little.
    ASSERT_EQ(Build(R"(
        "rarities": {"level": 1, "color": "red"}, "factions": {"type": "Rebel", "overrideId": 7}, "categories": [{"id": "Upgrade"}, {"id": "Hull"}],
        "fleetCommanderLevel": [{"level": 1, "xp": 0}, {"level": 2, "xp": 100}, {"level": 5, "xp": 500}],
        "objects": [
            {"type": "HUL_02", "tag": "Hull", "name": "Pike", "level": 2, "rarity": 1, "health": 150, "coreHullRef": "HUL_01", "sortOrder": 9},
            {"type": "HUL_01", "tag": "Hull", "name": "Pike", "level": 1, "rarity": 0, "health": 100, "upgradeTo": "HUL_02", "faction": "Rebel", "role": "Carrier", "tier": 2,
             "sortOrder": 1, "refundConsumable": "CORE"},
            {"type": "RES_REC_A", "tag": "Tech", "filter": "Technology", "techType": "NAL"},
            {"type": "TOK", "tag": "Consumable", "name": "Kit: [finalItemType.name]", "invCategory": "Upgrade:Hull", "product": "HUL_02", "part1": "HUL_01:1", "rarity": 1},
            {"type": "REC_A", "tag": "Recipe", "filter": "Recipe", "product": "TOK", "part1": "HUL_01:1"},
            {"type": "MOD_A", "tag": "Module", "upgradesTo": "MOD_B"}, {"type": "MOD_B", "tag": "Module", "upgradesTo": "MOD_C"}, {"type": "MOD_C", "tag": "Module"}]
    )"),
        "");

    // Many values come from other records than the one asked. HUL_01.healthMax is 150 because its
    // upgrade HUL_02 has 150 health against its own 100. REC_A makes TOK, and TOK makes HUL_02, so
    // REC_A's finalItemType is HUL_02. RES_REC_A finds REC_A by its id without "RES_". Names turn
    // red at rarity 1, the only rarity defined, so HUL_01 with rarity 0 stays plain. MOD_C lists
    // its nearest predecessor first: MOD_B, then MOD_A.
    const struct {
        std::string_view Path, Value;
    } ROWS[] = {
        // clang-format off
        {"objects.HUL_01.healthMax", "150"}, {"objects.HUL_01.upgradeInfo.0.upgradesTo.type", "HUL_02"}, {"objects.HUL_01.upgradeInfo.0.tokenType.type", "TOK"},
        {"objects.HUL_01.upgradeInfo.0.recipeType.type", "REC_A"}, {"objects.HUL_01.upgradeInfo.0.upgradeResearchType.type", "RES_REC_A"},
        {"objects.HUL_02.upgradeInfo.0.hasUpgrade", "0"}, {"objects.HUL_02.upgradesFromList", "HUL_01"}, {"objects.HUL_01.roleType", "5"},
        {"objects.HUL_01.nameAndLevel", "Pike [/returnKey.1:L]"}, {"objects.HUL_02.nameAndLevel", "<font color = 'red'>Pike [/returnKey.2:L]</font>"},
        {"objects.TOK.name", "<font color = 'red'>Kit: Pike</font>"}, {"objects.TOK.invCategory", "Upgrade"}, {"objects.REC_A.finalItemType.type", "HUL_02"},
        {"objects.MOD_C.upgradesFromList", "MOD_B,MOD_A"}, {"themes.npc.7.type", "Rebel"}, {"static.emptyMetaFleet.escort.state", "0"},
        {"objects.HUL_01.skinCount", "0"}, {"objects.HUL_02.uiCategory", "HUL"},
        // clang-format on
    };

    // The path is printed with a failure, as the line number is the same for the whole table.
    // EXPECT lets the remaining rows run after one fails.
    for (const auto& row : ROWS) EXPECT_EQ(Text(row.Path), row.Value) << row.Path;
    const DefinitionLists& lists = Store->Lists();
    // The document has HUL_02 first, so this order shows that the list is sorted; the sortOrder
    // values are 1 and 9.
    EXPECT_EQ(lists.HullList, (Texts{"HUL_01", "HUL_02"}));
    EXPECT_EQ(lists.ResearchListNAL, Texts{"RES_REC_A"});
    EXPECT_EQ(lists.HullMarkLookupDictionary.at("HUL_01"), (Texts{"HUL_01", "HUL_02"}));
    EXPECT_EQ(lists.CoreLookupDictionary.at("CORE"), Texts{"HUL_01"});
    // The list has one entry for each level from 1 to 5. Levels 3 and 4 aren't defined and take
    // the 500 of the next defined level, 5.
    EXPECT_EQ(lists.FleetCommanderXpLevels, (std::vector<int64_t>{0, 100, 500, 500, 500}));
    EXPECT_EQ(lists.ABTestOverrideFiles.at("prices").at("Ops"), "b");
}

TEST_F(DefinitionBuildTest, DerivesTheStatsOfEquipment) {
    // The raw string needs the delimiter "-" because the JSON contains )" itself, as in
    // "passiveBonus()", which would end a plain R"( literal early.
    ASSERT_EQ(Build(R"-(
        "damageTypes": [{"type": "D1", "dataName": "spec", "boostCategory": "energy"}], "factions": {"type": "Rebel"},
        "damage.matrix": [{"category": "spec", "hard": 0.25, "soft": 1}],
        "objects": [
            {"type": "LB", "tag": "TurretInfo", "arc": 90, "direction": 180},
            {"type": "HUL", "tag": "Hull", "slots": "LB_01,LB_02,AM_01", "stackingBonusType": "ST,ST", "hiddenEquipment": "TAC_PRIME",
             "hiddenConditionalEquipment": "TAC_B", "faction": "RetroSyn", "passiveShipDeathEffect": "GUN", "passiveDotDamageType": "spec"},
            {"type": "TAC_PRIME", "tag": "Component", "effects": "primeShift();passiveBonus();weaponBoost()", "primeShift_drainRate": 3, "category": "special",
             "passiveBonus_rangeBoost": 0.25, "passiveBonus_bonusDmg_gunship": 0.5, "damageResist_resistance": {"item": {"@id": "spec", "@amount": 0.1}}, "weaponBoost_rangeMin": 9},
            {"type": "MOD_BRIDGE", "tag": "Outpost", "hiddenEquipment": "TAC_DPS"},
            {"type": "TAC_DPS", "tag": "Component", "category": "special", "effects": "passiveBonus()", "passiveBonus_dpsBoost": 0.5},
            {"type": "TAC_B", "tag": "Component", "category": "special", "effects": "passiveBonus()", "weaponBoost_rangeMin": 50, "weaponBoost_aoeSizePercent": 1},
            {"type": "GUN", "tag": "Weapon", "damagePerShot": 9, "boostCategory": "heat,energy", "spawnWeaponType": "GUN", "spawnNebula_damageType": "spec", "spawnNebula_dps": 4},
            {"type": "ST", "tag": "StackingBonus", "bonusPassiveBoostStat": "dps", "bonusEffectType": "HUL"},
            {"type": "FIELD", "tag": "Component", "name": "Field", "carrierBoost_rangeMax": 70},
            {"type": "TAC_A", "tag": "Component", "filter": "Equipment", "race": "Rebel", "category": "carrierboost", "effects": "carrierBoost(1);jump(2)", "carrierBoost_type": "FIELD",
             "equipFactionRestriction": "Rebel"},
            {"type": "JMP_A", "tag": "Component", "filter": "Equipment", "race": "Rebel", "category": "jumpBoost", "effects": "carrierBoost(1);jump(2)", "carrierBoost_type": "FIELD",
             "modifiers": "MOD"},
            {"type": "MOD", "tag": "Modifier", "operator": "HUL"},
            {"type": "SHI_A", "tag": "Component", "equipSlotRestriction": "HI", "shield_category": "hard"},
            {"type": "BLU_TAC_A", "tag": "Blueprint", "blueprintType": "dialog/blueprint/ui_part"},
            {"type": "OLD", "tag": "PersistentComponent", "persistentReplacement": "TAC_A"},
            {"type": "TOK", "tag": "Consumable", "product": "TAC_A", "invCategory": "TokenModule"}]
    )-"),
        "");

    // HUL gets most of its values from what it names. Two LB slots with an arc of 90 give "90+90",
    // and the hidden TAC_PRIME brings the drain rate 3 and the range factor 1 + 0.25 = 1.25. GUN
    // boosts "heat,energy", and energy belongs to the damage type with the dataName "spec", hence
    // shipDeathBoost.spec. SHI_A is "hard", for which the matrix has 0.25, so its modifier is 1 -
    // 0.25 = 0.75. OLD is replaced by TAC_A, which TOK makes, so TOK leads back to OLD.
    const struct {
        std::string_view Path, Value;
    } ROWS[] = {
        {"objects.HUL.slotCounts.LB", "2"},
        {"objects.HUL.turretArc", "90+90"},
        {"objects.HUL.stackingBonusCounts.ST", "2"},
        {"objects.HUL.passiveBoostStats.0", "dps"},
        {"objects.HUL.primeShift_drainRate", "3"},
        {"objects.TAC_B.triggeredStats.count", "6"},
        {"objects.HUL.shipDeathDPS", "9"},
        {"objects.HUL.shipDeathBoost.spec", "1"},
        {"objects.HUL.turretRangeModifier", "1.25"},
        {"objects.HUL.passivePercDamageGunship", "0.5"},
        {"objects.HUL.passivePercSpecResist", "0.1"},
        {"objects.HUL.resist.spec", "0.1"},
        {"objects.HUL.passiveStaticMinRange", "9"},
        {"objects.HUL.passiveBoostStats.1", "[/s.stats_HullBonus_PassiveDamageGunship]"},
        {"objects.HUL.passiveDotDamage.spec", "1"},
        {"objects.MOD_BRIDGE.passiveBoostStats.0", "[/s.stats_Stack_dpsBoost]"},
        {"objects.GUN.subprojectileRedirect.type", "GUN"},
        {"objects.GUN.passiveSpawnNebulaDPS.spec", "4"},
        {"objects.ST.bonusEffectRedirect.type", "HUL"},
        {"objects.JMP_A.abilities.jump.hasAbility", "1"},
        {"objects.JMP_A.abilities.other.hasAbility", "0"},
        {"objects.JMP_A.carrierBoostRange", "70"},
        {"objects.TAC_A.carrierBoostItem.name", "Field"},
        {"objects.TAC_A.equipRestrictionType.0.type", "Rebel"},
        {"objects.BLU_TAC_A.equipRestrictionType.0.type", "Rebel"},
        {"objects.JMP_A.modifierBonus.type", "HUL"},
        {"damageTypes.energy.dataName", "spec"},
        {"objects.SHI_A.shieldDamageModifiers.spec", "0.75"},
        {"objects.OLD.persistentItemReplacementRedirect.type", "TAC_A"},
        {"objects.TOK.replacedPersistentItemRedirect.type", "OLD"},
        {"objects.TAC_A.tokenRedirect.type", "TOK"},
    };

    for (const auto& row : ROWS) EXPECT_EQ(Text(row.Path), row.Value) << row.Path;
}

TEST_F(DefinitionBuildTest, ListsConditionalStats) {
    // Three categories match stats that COM_A has, one of them inside damageResist_resistance by
    // its "@id". The fourth uses the speed stat again but belongs to "Stack Bonus", so it counts
    // among the stack stats, which gives the counts 3 and 1 below. The remarks are split at
    // commas: 0.5 becomes the threshold 50, and "Stacks:3" the maximum of 3 stacks.
    ASSERT_EQ(Build(R"(
        "dialog.statsCategories": [{"key": "speed", "genericStatType": "speedBoost_speed"}, {"key": "resist", "genericStatType": "damageResist_resistance.spec"},
            {"key": "stats_Spec_Resist", "genericStatType": "damageResist_stasisResist"}, {"key": "stacked", "category": "Stack Bonus", "genericStatType": "speedBoost_speed"}],
        "conditionalTriggers": [{"type": "HURT", "triggerType": "HEALTHLOST", "remarks": "0.5,x,Stacks:3", "displayKey": "hurt"}],
        "objects": [
            {"type": "COM_A", "tag": "Component", "conditionalTrigger": "HURT", "speedBoost_speed": 4, "damageResist_resistance": {"item": {"@id": "spec", "@amount": 0.1}},
             "damageResist_stasisResist": 1, "stackingEffect": "COM_B"},
            {"type": "COM_B", "tag": "Component", "conditionalTrigger": "HURT", "speedBoost_speed": 2},
            {"type": "HUL", "tag": "Hull", "hiddenConditionalEquipment": "COM_A;COM_B"}]
    )"),
        "");

    // Indexes in paths start at 0, so entry 1 of the list is COM_B, the second part of HUL's
    // "COM_A;COM_B". That list is read from COM_A, although only the hull names the two together.
    const struct {
        std::string_view Path, Value;
    } ROWS[] = {
        {"objects.COM_A.conditionalTriggerRedirect.displayKey", "hurt"},
        {"objects.COM_A.triggeredStats.count", "3"},
        {"objects.COM_A.triggeredStackStats.count", "1"},
        {"objects.COM_B.conditionalTriggerMaxStacks", "3"},
        {"conditionalTriggers.HURT.HEALTHLOST_activationThreshold0", "50"},
        {"objects.HUL.hiddenConditionalEquipmentRedirects.count", "2"},
        {"objects.HUL.passiveBoostStats.0", "[/s.hurt]"},
        {"objects.COM_A.multipleHiddenComponentsRedirectList.1.type", "COM_B"},
    };

    for (const auto& row : ROWS) EXPECT_EQ(Text(row.Path), row.Value) << row.Path;
    // Both components use the trigger HURT, yet its key is listed once.
    EXPECT_EQ(Store->Lists().ConditionalTriggerDisplayKeys, DefinitionLists::Texts{"hurt"});
}

TEST_F(DefinitionBuildTest, SumsUpTheStatsOfLaunchedShips) {
    // The references run in a loop: DRONE is built on HUL, which launches BARE, which is built on
    // HUL again. The build has to finish on this without reporting a circle.
    ASSERT_EQ(Build(R"(
        "damageTypes": {"type": "D", "dataName": "spec"}, "damage.matrix": {"category": "spec", "hard": 0.25},
        "spawnShips": [{"type": "DRONE", "hull": "HUL", "slots": "LB_01:GUN,AM_01:ARM_A,SP_01:TAC_A,SH_01:SHI_A"}, {"type": "BARE", "hull": "HUL", "slots": "AM_01:ARM_A"}],
        "objects": [
            {"type": "HUL", "tag": "Hull", "name": "Wasp", "health": 1000, "speed": 10, "passiveArmorBoost": 0.2, "passivePlayerSpawnShip": "BARE"},
            {"type": "GUN", "tag": "Weapon", "category": "spec", "boostCategory": "energy", "dps": 10, "damagePerShot": 5, "rangeMin": 3, "rangeMax": 90},
            {"type": "ARM_A", "tag": "Component", "armor_health": 500}, {"type": "SHI_A", "tag": "Component", "shield_category": "hard", "shield_health": 40},
            {"type": "TAC_A", "tag": "Component", "boostCategory": "energy", "weaponBoost_damagePerShot": 1, "weaponBoost_damagePerShotPercent": 0.2, "passiveBonus_dpsBoost": 0.1,
             "speedBoost_speed": 5, "speedBoost_speedPercent": 0.5, "passiveBonus_thrusterBoost": 0.2, "playerSpawnEffect_spawnedShip": "DRONE"}]
    )"),
        "");

    // DRONE's health is the hull's 1000 plus armour of 500 * (1 + 0.2), so 1600; the shield's 40
    // is kept apart. Its speed adds the two percentages before the flat bonus: 10 * (1 + 0.5 +
    // 0.2) + 5 = 22. BARE carries no weapon, and its dps and rangeMin must then be 0 rather than
    // missing.
    const struct {
        std::string_view Path, Value;
    } ROWS[] = {
        {"objects.TAC_A.passivePlayerSpawnRedirect.name", "Wasp"},
        {"spawnShips.DRONE.totalHealth", "1600"},
        {"spawnShips.DRONE.shield_health", "40"},
        {"spawnShips.DRONE.speed", "22"},
        {"spawnShips.DRONE.rangeMin", "3"},
        {"spawnShips.DRONE.shield_resistance.specshield_diffBase", "0.75"},
        {"spawnShips.DRONE.slotObject.1.item.type", "ARM_A"},
        {"spawnShips.BARE.dps", "0"},
        {"spawnShips.BARE.rangeMin", "0"},
    };

    for (const auto& row : ROWS) EXPECT_EQ(Text(row.Path), row.Value) << row.Path;
    // 10 * (5 * 1.2 + 1) / 5 * 1.2. The last factor is there since a booster's weaponBoost_damagePerShotPercent also
    // counts as its passiveBonus_dpsBoost.
    EXPECT_NEAR(Context::Root().GetValueOrElse("spawnShips.DRONE.spec_dps", 0.0f), 16.8f, 0.01f);
}

TEST_F(DefinitionBuildTest, ReportsMissingAndCircularReferences) {
    // A circle is reported with the ids passed on the way. Products are followed from A itself,
    // giving "A, B, A", while the upgrade chain is followed backwards and starts with A's
    // predecessor: "B, A".
    const struct {
        std::string_view Sections, Problem;
    } ROWS[] = {
        {R"("objects": {"type": "RES_A", "tag": "Tech"})",
            "objects.RES_A, completedItem: what it unlocks isn't defined: >!/objects.A"},
        {R"("objects": [{"type": "A", "tag": "Consumable", "product": "B"}, {"type": "B", "tag": "Consumable", "product": "A"}])",
            "objects.A: its products lead in a circle: A, B, A"},
        {R"("objects": [{"type": "A", "tag": "Module", "upgradesTo": "B"}, {"type": "B", "tag": "Module", "upgradesTo": "A"}])",
            "objects.A: what it is upgraded from leads in a circle: B, A"},
        {R"("objects": {"type": "A", "tag": "Hull", "coreHullRef": "B"})",
            "objects.A, coreHullRef: the first hull of its family isn't defined: B"},
        {R"("objects": {"type": "A", "tag": "Consumable", "name": "[name]"})",
            "objects.A, name: the name leads back to itself: [name]"},
    };

    // The rows reuse the ids A and B on one Store, so Run must not keep records of an earlier
    // build: the coreHullRef row needs B to be undefined, though the two rows before it define B.
    // Only part of the result is compared, so other problems may stand beside the expected one.
    // The second Build runs only if the check fails, as GoogleTest evaluates the message only
    // then.
    for (const auto& row : ROWS)
        EXPECT_NE(Build(row.Sections).find(row.Problem), std::string::npos)
            << row.Problem << "\nfound: " << Build(row.Sections);
    // gone.json is listed but not given, and new.json is given but not listed. Both directions
    // count, which makes two problems.
    const std::map<std::string, std::string> documents = {
        {"definitions/gamestate.json", R"({"gamestate": ["gone.json"]})"}, {"definitions/new.json", "{}"}};
    EXPECT_EQ(DefinitionBuild::Run(documents, *Store, DefinitionBuild::Checks::LEFT_OUT).size(), 2);
}

TEST_F(DefinitionBuildTest, ReportsIncompleteDefinitions) {
    // Records are filled in just far enough to reach the problem meant. The second blueprint has
    // "pieces", so the missing 'Time' is reported next, and the row about slots gives B a level
    // one higher and more xp. In the storage row 100000 * 100000 is 10000000000, more than 32 bits
    // can hold, so the message also shows that the product doesn't overflow.
    const struct {
        std::string_view Objects, Problem;
    } ROWS[] = {
        {R"({"type": "A"})", "definitions/a.json, objects.A: it has no 'tag'"},
        {R"({"type": "A", "tag": "Module", "dependsOn": {"item": {"@id": "B"}}})",
            "it depends on objects.B, which isn't defined"},
        {R"({"type": "BLU_A", "tag": "Blueprint", "blueprintType": "dialog/blueprint/ui_part"}, {"type": "A", "tag": "Hull"})",
            "it has no 'pieces'"},
        {R"({"type": "BLU_A", "tag": "Blueprint", "blueprintType": "dialog/blueprint/ui_part", "pieces": 1}, {"type": "A", "tag": "Hull"})",
            "its cost has no 'Time'"},
        // clang-format off
        {R"({"type": "A", "tag": "Recipe"})", "it has no 'product'"}, {R"({"type": "A", "tag": "Recipe", "product": "B"})", "there is no product B"},
        {R"({"type": "A", "tag": "TimeToken", "queue": "nap"})", "there is no queue 'nap'"},
        {R"({"type": "A", "tag": "Module", "fleets": 8})", "it has more than 7 'fleets'"},
        {R"({"type": "A", "tag": "Module", "level": 3, "upgradesTo": "B"}, {"type": "B", "tag": "Module", "level": 5})", "its level is 3, but 5 follows"},
        {R"({"type": "A", "tag": "Module", "level": 1, "upgradesTo": "B"}, {"type": "B", "tag": "Module", "level": 2})", "doesn't give more 'xp'"},
        // clang-format on
        {R"({"type": "A", "tag": "Module", "level": 1, "slots": "LB_01,LB_02", "upgradesTo": "B"}, {"type": "B", "tag": "Module", "level": 2, "xp": 1, "slots": "LB_02"})",
            "lacks the slot LB_01"},
        // clang-format off
        {R"({"type": "A", "tag": "MysteryBox"})", "'max' must be at least 1"},
        {R"({"type": "A", "tag": "Hull", "hiddenEquipment": "B;C"})", "'hiddenEquipment' names B, which isn't defined"},
        {R"({"type": "A", "tag": "PersistentComponent"})", "it has no 'persistentReplacement'"},
        {R"({"type": "A", "tag": "Module", "max1": 100000, "globalStorage": 100000, "globalStorageType": "Ore"})", "a base may store 10000000000"},
        // clang-format on
        {R"({"type": "A", "tag": "TimeToken", "filter": "TimeToken", "queue": "build", "conditions": {"item": {"@id": "tag:Castle"}}})",
            "no item meets its conditions"},
    };

    for (const auto& row : ROWS) {
        // Three fixed records follow the row's own after a comma, so a row must hold at least one
        // record and must not end in a comma. Checks are included here, unlike in the other tests
        // that call Build.
        const std::string problems = Build(
            "\"objects\": [" + std::string(row.Objects) + R"(, {"type": "BaseAllianceIncomingInvite", "tag": "Record"},
            {"type": "FleetIVRA03", "tag": "Fleet"}, {"type": "FleetIRSEC03", "tag": "Fleet"}])",
            DefinitionBuild::Checks::INCLUDED);
        EXPECT_NE(problems.find(row.Problem), std::string::npos)
            << "expected: " << row.Problem << "\nfound: " << problems;
    }
}

// Builds the game's real definitions. Checks that all names exist which the game needs, and that the finished pack can
// be read.
TEST_F(DefinitionBuildTest, BuildsTheGamesDefinitions) {
    std::map<std::string, std::string> documents;
    // The path is relative, so the test has to run from the directory that holds Content. If the
    // directory isn't there, the iterator throws and the test fails.
    for (const auto& entry : std::filesystem::directory_iterator("Content/definitions")) {
        const std::string name = entry.path().filename().string();
        if (name.ends_with(".json")) {
            // The keys need the "definitions/" prefix, as in Build. Indexing the map creates the
            // entry that ReadFile then fills.
            ASSERT_TRUE(ReadFile(entry.path().string(), documents["definitions/" + name]));
        }
    }
    // Run gets no checks argument here and uses its own default.
    ASSERT_EQ(fmt::format("{}", fmt::join(DefinitionBuild::Run(documents, *Store), "\n")), "");
    Writer writer;
    Store->Serialize(writer);
    // The pack is read into a second GameState, so nothing left in Store can stand in for data
    // that the pack lacks.
    const auto read = New<GameState>();
    ASSERT_TRUE(read->ReadPack(writer.Bytes(), Schema::HashOfAll())) << Log.Lines();
    for (std::string_view id : {"Ore", "Coins", "Time", "Store", "EmptyHull", "MOD_REB_POP_01", "HullA",
             "MOD_REB_WOR_01", "RES_HUL_REB_FLA_MET_01", "BOX_MISS_01", "FleetIVRA03"})
        EXPECT_TRUE(Context::Root().Exists("objects." + std::string(id))) << id;
    // Process replaces each path in brackets by its value and keeps the space between them. The
    // second path goes from a research through finalItemType to what it finally unlocks. 100 and
    // 28 come from the real definitions, so changing that cost or dps there means changing them
    // here.
    EXPECT_EQ(Context::Root().Process("[objects.HullA.cost.Ore] [objects.RES_WEA_REB_HUL_GRA_01_02.finalItemType.dps]"),
        "100 28");
    // This comes last so that errors logged by the lookups above count as well, not just those of
    // building and reading.
    EXPECT_EQ(Log.Lines().find("ERROR"), std::string::npos) << Log.Lines();
}

}  // namespace qd
