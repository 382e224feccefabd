#include "Game/Data/DefinitionParser.h"
#include "Game/Data/ObjectContext.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

struct DefinitionParserTest : testing::Test {
    DefinitionParserTest() { Context::ResetStaticDataContext(); }

    ~DefinitionParserTest() override { Context::ResetStaticDataContext(); }

    // Returns the problems, one on each line.
    std::string Parse(std::string_view sections, const DefinitionParser::Modifiers* modifiers = nullptr) {
        DefinitionParser parser(modifiers);
        parser.ParseDocument("a.json", "{\"root\": {" + std::string(sections) + "}}");
        std::string problems;
        for (const DefinitionProblem& problem : parser.Problems()) problems += problem.Text() + "\n";
        return problems;
    }

    std::string Text(std::string_view path) { return Context::Root().GetValueOrElse(path, "-"); }

    CapturedLog Log;
};

TEST_F(DefinitionParserTest, TurnsJsonRecordsIntoDefinitions) {
    EXPECT_EQ(Parse(R"(
        "rarities": {"level": 2, "color": "#fff"},
        "objects": [
            {"type": "HUL_A", "tag": "Hull", "name": "Lance", "level": 3, "rarity": 2, "descriptor": "hull/lance", "health": "120", "collisionRadius": "1,000.5",
             "cost": {"item": [{"@id": "Ore", "@amount": "100"}, {"@id": "Time", "@amount": 60}]}, "repair": {"item": {"@id": "Time", "@amount": 5}},
             "dependsOn": {"item": [{"@id": "RES_HUL_A"}, {"@id": "HUL_A"}, {"@id": "HUL_A"}]}, "layout": "x"},
            {"type": "RES_HUL_A", "tag": "Tech", "techType": "NAL", "level": 4, "cost": {"item": {"@id": "Coins", "@amount": 7}}},
            {"type": "XX_01", "tag": "Component", "shield_resistance": "hard", "isUnlockItem": 1},
            {"type": "SKN_A", "tag": "Component"},
            {"type": "EV", "tag": "DestroyCargoEvent", "factions": "a,,b", "consumePoints": "True"},
            {"type": "MOD", "tag": "Module", "level": 2, "costSubCats": "rush", "max1": 1, "max2": 5, "max4": 9, "cost": {"item": {"@id": "Ore", "@amount": 1}}},
            {"type": "MINE", "tag": "Production", "level": 1, "cost": {"item": {"@id": "Ore", "@amount": 1}}}],
        "hullSkins": {"id": "s", "equipment": "SKN_A", "hull": "HUL_A", "descriptor": "", "template": "", "skin": "red"},
        "missions": {"missionId": "m", "enableVersion": 2, "item": "HUL_A:3", "showMeta": "fleet:3"},
        "damage.matrix": [{"category": "hard_x", "spec": 0.75}, {"category": "hard", "spec": 0.8}],
        "scriptTriggers": [{"type": "t", "enabled": "False"}, {"type": "u", "enabled": true, "minVersion": "7"}],
        "timedSales": {"type": "SALE", "ship0": "3*HUL_A,x:SKN_A", "ship1": "HUL_A,y:SKN_A"},
        "loot": {"LT": [{"type": "HUL_A", "tier": "2"}, {"type": "MOD"}]}
    )"),
        "");

    const struct {
        std::string_view Path, Value;
    } ROWS[] = {
        // clang-format off
        {"objects.HUL_A.finalItemType.name", "Lance"}, {"objects.HUL_A.health", "120"}, {"objects.HUL_A.collisionRadius", "1000.5"},
        {"objects.HUL_A.cost.Ore", "100"}, {"objects.HUL_A.repair.Time", "5"}, {"objects.HUL_A.dependsOn", "objects.RES_HUL_A,objects.HUL_A"},
        {"missions.m.2.fleetShowTarget", "3"}, {"objects.HUL_A.miniIconSprite", "hull_lance_miniicon"}, {"objects.HUL_A.objectorder", "0"},
        {"objects.RES_HUL_A.researchItem.name", "Lance"}, {"objects.RES_HUL_A.discount", "/modifiers.researchNAL.NONE"}, {"objects.RES_HUL_A.level", "-"},
        {"objects.RES_HUL_A.cost.Coins", "7"}, {"objects.XX_01.max", "1"}, {"objects.XX_01.shield_resistance.spec_diffBase", "-0.2"},
        {"objects.EV.factionList.1", "b"}, {"objects.EV.consumePoints", "1"}, {"objects.MOD.maxMax", "5"},
        {"objects.HUL_A.skins.SKN_A.nameAndLevel", "<font color = '#fff'>Lance [/returnKey.3:L]</font>"}, {"objects.HUL_A.skins.SKN_A.skin", "red"},
        {"objects.SKN_A.hulls.HUL_A.tag", "HullSkin"}, {"objects.HUL_A.skinCount", "1"},
        {"missions.m.2.itemType.name", "Lance"}, {"missions.m.2.itemCount", "3"},
        {"damage.matrix.hard_x.spec_diffBase", "-0.05"}, {"scriptTriggers.t.type", "-"}, {"scriptTriggers.u.minVersion", "7"},
        {"objects.SALE.shipCount", "4"}, {"objects.SALE.equippedList", "SKN_A"}, {"lootTables.LT.items.0.type.name", "Lance"},
        {"lootTables.LT.items.1.maxVersion", "2147483647"},
        // clang-format on
    };

    for (const auto& row : ROWS) EXPECT_EQ(Text(row.Path), row.Value) << row.Path;
    const auto discountOf = [](const std::string& object) {
        const auto* cost = dynamic_cast<const CostMulContext*>(Context::Root().Exists("objects." + object + ".cost"));
        return cost ? cost->GetFullMultiplierMapPath("resources") : "-";
    };
    EXPECT_EQ(discountOf("MOD"), "/modifiers.upgrade.rush.resources");
    EXPECT_EQ(discountOf("MINE"), "/modifiers.build.NONE.resources");
    EXPECT_EQ(Log.Lines(), "");
}

// No value that an author writes in a definition may be lost, whatever its type is.
TEST_F(DefinitionParserTest, KeepsEveryValueOfARecord) {
    for (std::string_view type : {"A_Module", "A_Production", "A_GoldMine", "A_Hull", "A_Component", "SHI__Component",
             "ARM__Component", "TAC__Component", "JMP__Component", "SKN__Component", "A_PersistentWeapon", "A_Weapon",
             "A_Resource", "A_TimeToken", "A_FleetCommander", "A_MysteryBox", "A_Consumable", "A_DestroyCargoEvent",
             "A_Dependency", "A_FleetTemplate", "A_Fleet", "A_FleetCommanderBonus", "A_DamageType", "A_StackingBonus",
             "A_TurretInfo", "A_Modifier"}) {
        SCOPED_TRACE(type);
        const std::string path = "objects." + std::string(type), tag(type.substr(type.rfind('_') + 1));
        const std::string record = fmt::format(R"("type": "{}", "tag": "{}")", type, tag);
        ASSERT_EQ(Parse("\"objects\": {" + record + "}"), "");
        const Ref<ObjectContext> object = dynamic_cast<ObjectContext*>(Context::Root().Exists(path));
        const Schema& schema = object->GetSchema();
        std::string all = record;
        std::vector<std::string> keys;
        for (int slot = 0; slot < schema.Begin(Schema::Kind::NODE); ++slot) {
            const std::string key(schema.KeyAt(slot));
            static constexpr std::string_view SPECIAL[] = {"type", "tag", "cb", "objectorder", "descriptor",
                "rotateddescriptor", "hasFactionSelector", "internalSlotsCount", "fireAtWill", "expTargetRange",
                "consumePoints", "splitPoints", "showInfoPopup", "sequentialPrizes", "useGenericName", "inMarketCount",
                "inZezuRoduCount", "rootPath", "imagePath", "showBreadcrumbOnModule",
                "contextMenuIconIgnoresModuleRestriction", "upgradesTo", "upgradeStats"};
            if (!schema.IsFirst(slot) || Schema::IsIgnored(key) || std::ranges::find(SPECIAL, key) != std::end(SPECIAL))
                continue;
            keys.push_back(key);
            all += ", \"" + key + "\": \"7\"";
        }
        EXPECT_EQ(Parse("\"objects\": {" + all + "}"), "");
        for (const std::string& key : keys) EXPECT_EQ(object->GetValueOrElse(key, "-"), "7") << key;
    }
}

TEST_F(DefinitionParserTest, ALaterRecordChangesOnlyTheValuesThatItNames) {
    const DefinitionParser::Modifiers modifiers = {{"Half", [](ContextValue current) {
                                                        float number = 0;
                                                        static_cast<void>(current.Read(number));
                                                        return ToText(number / 2);
                                                    }}};
    Parse(
        R"("objects": {"type": "TAC_A", "tag": "Component", "health": 10, "passiveBonus_bonusDmg_titan": 0.5, "damageResist_resistance": {"item": {"@id": "spec", "@amount": 0.5}}})");
    EXPECT_EQ(
        Parse(
            R"("objects": {"type": "TAC_A", "name": "New", "damageResist_resistance": {"item": {"@id": "spec", "@amount": "Half"}}})",
            &modifiers),
        "");
    EXPECT_EQ(Text("objects.TAC_A.name"), "New");
    EXPECT_EQ(Text("objects.TAC_A.passivePercDamageTitan"), "0.5");
    EXPECT_EQ(Text("objects.TAC_A.damageResist_resistance.spec"), "0.25");
}

TEST_F(DefinitionParserTest, ReportsEveryMistake) {
    const struct {
        std::string_view Sections, Problem;
    } ROWS[] = {
        // clang-format off
        {R"("objekts": [])", "a.json, objekts: there is no such section"},
        {R"("objects": [{"tag": "Hull"}])", "a.json, objects 0: 'type' is missing"},
        {R"("objects": {"type": "HUL A", "tag": "Hull"})", "objects: Invalid format of key. Alpha Numeric, underscores and dashes only: HUL A"},
        {R"("objects": {"type": "HUL_A", "tag": "Hull", "helath": 5})", "objects.HUL_A, helath: a HullObjectContext has no such key"},
        {R"("objects": {"type": "HUL_A", "tag": "Hull", "health": "many"})", "objects.HUL_A, health: 'many' isn't a whole number"},
        {R"("objects": {"type": "HUL_A", "tag": "Hull", "name": null})", "objects.HUL_A, name: a text or number is expected, not null"},
        {R"("objects": {"type": "HUL_A", "tag": "Hull", "cost": {"item": {"@id": "Ore", "@amount": "x"}}})", "cost: Failed parsing \"x\" for key Ore"},
        {R"("objects": {"type": "HUL_A", "tag": "Hull", "cost": {"item": {"@id": "Ore"}}})", "cost: '@amount' is missing"},
        {R"("objects": {"type": "BPT_A", "tag": "Blueprint"})", "objects.BPT_A: 'blueprintType' is ''"},
        {R"("objects": {"type": "EV", "tag": "DestroyCargoEvent", "consumePoints": "1"})", "consumePoints: '1' isn't yes or no"},
        {R"("objects": {"type": "R", "tag": "Recipe", "part1": "Ore"})", "objects.R: Recipe R has a badly formatted part"},
        {R"("missions": {"missionId": "m", "enableVersion": 1, "showMeta": "a:b"})", "showMeta: 'a:b' has no number behind the colon"},
        {R"("damage.matrix": {"category": "a_b", "spec": 1})", "damage.matrix.a_b: Missing base damagematrix entry \"a\""},
        {R"("missions": {"missionId": "m"})", "missions: 'enableVersion' is missing"},
        {R"("missions": {"missionId": "m", "enableVersion": 1, "item": "A:b"})", "missions.m.1: 'item' is 'A:b'"},
        {R"("global.vars": {"key": "k", "value": "x"})", "global.vars.k: 'x' isn't a number"},
        {R"("boxloot": {"BOX": [{"type": "A"}]})", "objects.BOX: there is no such mystery box"},
        {R"("objects": {"type": "BOX", "tag": "MysteryBox"}, "boxloot": {"BOX": {"type": "A"}})", "objects.BOX: it may contain 'A', which isn't defined before it"},
        {R"("hullSkins": {"id": "s", "equipment": "E", "hull": "H"})", "hullSkins.s: the skin item 'E' isn't defined before it"},
        {R"("prize": {"g": {"index": 1}})", "'instanceType' is missing"},
        {R"("scriptTriggers": {"type": "t", "enabled": "maybe"})", "'enabled' is 'maybe', neither true nor false"},
        {R"("timedSales": {"type": "S", "ship0": "x*H,a:b"})", "objects.S: 'x*H,a:b' doesn't begin with a number of ships"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        Context::ResetStaticDataContext();
        const std::string problems = Parse(row.Sections);
        EXPECT_NE(problems.find(row.Problem), std::string::npos)
            << "expected: " << row.Problem << "\nfound: " << problems;
        EXPECT_EQ(std::ranges::count(problems, '\n'), 1) << problems;
    }
    EXPECT_EQ(
        std::ranges::count(
            Parse(
                R"("objects": [{"tag": "Hull"}, {"type": "HUL_A", "tag": "Hull", "x": 1, "y": 2}, {"type": "B", "tag": "Hull"}])"),
            '\n'),
        3);
    EXPECT_TRUE(Context::Root().Exists("objects.B"));
}

TEST_F(DefinitionParserTest, ReadsTheTextsOfALanguage) {
    DefinitionParser parser;
    parser.ParseGameText("en.json", R"({"base": "Base", "ship": "Sch\u00f6n [n\u00e4me]"})");
    EXPECT_EQ(Text("s.base"), "Base");
    EXPECT_EQ(Text("s.ship"), "Sch\u00f6n [nme]");
}

}  // namespace qd
