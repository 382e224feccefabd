#include "Game/Data/GameState.h"
#include "Game/Utils/Stats/StatRules.h"
#include "Game/Utils/TBarHelper.h"
#include "Lib/Engine/GameData/ContextList.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

std::string K(std::string_view key) { return "[/s." + std::string(key) + "]"; }

struct StatRulesTest : testing::Test {
    StatRulesTest() {
        const auto category = [&](const std::string& key, const char* property, const char* text) {
            root.SetItem("dialog.statsCategories." + key + ".dataProperty", property);
            root.SetItem("dialog.statsCategories." + key + ".icon", key);
            root.SetItem("s." + key, text);
        };
        category("dps", "dps", "Damage: [dps:,]");
        category("wait", "weaponBoost_delayBeforeFirePercent", "Waits\uFF1A[weaponBoost_delayBeforeFirePercent:.1] s");
        category("mass", "mass", "Mass: [mass:,] t");
        category("near", "weaponBoost_rangeMin", "Minimum range: [weaponBoost_rangeMin:,]");
        category(
            "boost", "speedBoost_speedPercent", "Speed: [speedBoost_speedPercent:s(+,,)][speedBoost_speedPercent:p]%");
        category("note", "", "Glows");
        category("stats_HullBonus_PassivePercentArmorMass", "passivePercentArmorMass",
            "Mass of armour: [passivePercentArmorMass:p]%");
        category("stats_Equip_Repair", "", "Repair time: [repair.Time:t]");
        root.SetItem("s.recipe_requirement", "Needs [name]");
        int row = 0;
        for (const char* key : {"dps", "wait", "mass", "note", "dps"})
            root.SetItem("dialog.stats.Gun.row" + std::to_string(++row), K(key));
        for (const char* name : {"A", "B", "C"}) Item(name).SetItem("keyStats", "Gun");
    }

    ~StatRulesTest() override { Context::Init(); }

    Context& Item(const std::string& name) const { return *root.Get("objects." + name); }

    static std::string Shown(const std::vector<StatRow>& rows) {
        std::string text;
        for (const StatRow& row : rows)
            text += StatRules::KeyOf(row.Stat) + (row.Item == "/objects.A" ? "" : "@" + row.Item)
                + (row.InfoItem.empty() ? "" : "?" + row.InfoItem) + " ";
        return text;
    }

    static std::string RowsOfA(StatRules::StatType type = StatRules::StatType::keyStats) {
        return Shown(StatRules::RowsOf("/objects.A", type));
    }

    Context& root = (Context::Init(), Context::Root());
};

}  // namespace

// For each row, what an item has, and the lines that must be shown for it.
TEST_F(StatRulesTest, ListsOnlyStatsThatAnItemHas) {
    const struct {
        const char* Case;
        std::vector<std::pair<const char*, ContextValue>> Values;
        const char* Rows;
    } ROWS[] = {
        // clang-format off
        {"stats that the item lacks are left out", {{"dps", 5}}, "dps note "},
        {"the repair comes first", {{"dps", 5}, {"repair.Time", 9}}, "stats_Equip_Repair dps note "},
        {"a minefield has no repair", {{"tag", "Minefield"}, {"repair.Time", 9}}, "note "},
        {"a modifier has the stat", {{"modifierBonus.operator", "B"}}, "dps@/objects.B note "},
        {"two modifiers refer to each other", {{"modifierBonus.operator", "C"}}, "note "},
        {"the item needs other buildings", {{"baseModuleRequirement", "Yard,,Gone"}}, "note Needs Yard "},
        {"the item's own trigger is explained", {{"conditionalTriggerRedirect.displayKey", "note"}}, "note?/objects.A "},
        {"the trigger of a hidden part is explained", {{"hiddenSlotEquipmentRedirects.0.x", 1}, {"hiddenSlotEquipmentRedirects.1.conditionalTriggerRedirect.displayKey", "note"}},
            // clang-format on
            "note?/objects.A.hiddenSlotEquipmentRedirects.1 "},
        {"the trigger of the finished item is explained",
            {{"finalItemType.hiddenSlotEquipmentRedirects.0.conditionalTriggerRedirect.displayKey", "note"}},
            "note?/objects.A.finalItemType.hiddenSlotEquipmentRedirects.0 "},
    };

    Item("B").SetItem("dps", 3);
    Item("C").SetItem("modifierBonus.operator", "A");
    Item("Yard").SetItem("tag", "RepairYard");
    Item("Yard").SetItem("name", "Yard");
    for (const auto& row : ROWS) {
        root.ClearData("objects.A");
        Item("A").SetItem("keyStats", "Gun");
        for (const auto& [key, value] : row.Values) Item("A").SetItem(key, value);
        EXPECT_EQ(RowsOfA(), row.Rows) << row.Case;
    }
    EXPECT_EQ(RowsOfA(StatRules::StatType::bonusStats), "") << "an item without such a list must have no rows";
    EXPECT_EQ(Shown(StatRules::RowsOf("/objects.Nothing", StatRules::StatType::keyStats)), "");
}

TEST_F(StatRulesTest, ReadingStatsCreatesNoData) {
    const auto keys = [](const Context& context) {
        std::string text;
        for (const std::string_view key : context.Keys()) text += std::string(key) + " ";
        return text;
    };
    const std::string before = keys(root) + keys(Item("A"));
    RowsOfA();
    (void)StatRules::RowsOf("/objects.A", {.Direct = "own", .List = "[keyStats]", .UsesBoth = true});
    (void)StatRules::Compare(Item("A"), Item("B"), K("dps"));
    EXPECT_EQ(keys(root) + keys(Item("A")), before);
}

TEST_F(StatRulesTest, LeavesOutUnimportantStatsIfThereIsLittleRoom) {
    const Ref<ContextList> own = Item("A").Get<ContextList>("own");
    int index = 0;
    for (const char* key : {"a", "stats_Equip_Mass", "b", "stats_Hull_SectorSpeed", "c"})
        own->SetItem(std::to_string(index++), K(key));
    const auto shown = [&](int most) {
        return Shown(StatRules::RowsOf("/objects.A", {.Direct = "own", .Most = most}));
    };
    EXPECT_EQ(shown(5), "a stats_Equip_Mass b stats_Hull_SectorSpeed c ");
    EXPECT_EQ(shown(4), "a stats_Equip_Mass b c ");
    EXPECT_EQ(shown(1), "a b c ") << "important stats must stay, however little room there is";
    EXPECT_EQ(Shown(StatRules::RowsOf("/objects.B", {.Direct = "own", .ShowsEmptyText = true})),
        "stats_HullBonus_No_Stats@/objects.B ");
}

TEST_F(StatRulesTest, ShowsWhetherAStatImproves) {
    EXPECT_EQ(StatRules::NameAndValue(K("dps")), std::pair(std::string("Damage"), std::string("[dps:,]")));
    EXPECT_EQ(StatRules::NameAndValue(K("wait")).first, "Waits") << "a full-width colon must end the name, too";
    EXPECT_EQ(StatRules::NameAndValue("Needs Yard"), std::pair(std::string("Needs Yard"), std::string()));
    EXPECT_EQ(StatRules::IconOf(K("dps"), Item("A")), "ui_icons_dps");

    const struct {
        const char* Stat;
        const char* Property;
        ContextValue Had, Has;
        const char* Text;
        bool IsBetter;
    } ROWS[] = {{"dps", "dps", 100, 1338, "+1,238", true}, {"dps", "dps", 100, 60, "-40", false},
        {"mass", "mass", 100, 60, "-40", true},
        {"wait", "weaponBoost_delayBeforeFirePercent", 1.f, 1.5f, "+0.5", false},
        {"near", "weaponBoost_rangeMin", 0, 250, "+250", false},
        {"boost", "speedBoost_speedPercent", 0.f, 0.2f, "+20%", true},
        {"boost", "speedBoost_speedPercent", 0.2f, 0.f, "-20%", false},
        {"stats_HullBonus_PassivePercentArmorMass", "passivePercentArmorMass", -0.25f, -0.5f, "-25%", true}};

    for (const auto& row : ROWS) {
        Item("A").SetItem(row.Property, row.Has);
        Item("B").SetItem(row.Property, row.Had);
        const auto change = StatRules::Compare(Item("A"), Item("B"), K(row.Stat));
        ASSERT_TRUE(change) << row.Text;
        EXPECT_EQ(change->Text, row.Text);
        EXPECT_EQ(change->IsBetter, row.IsBetter) << row.Text;
        EXPECT_FALSE(StatRules::Compare(Item("A"), Item("A"), K(row.Stat)));
    }
    EXPECT_FALSE(StatRules::Compare(Item("A"), Item("B"), K("note")));
}

TEST_F(StatRulesTest, ShowsARangeForItemsWithLevels) {
    root.SetItem("dialog.statsCategories.dps.multiLevelKey", "Damage: [i0:,] to [i1:,]");
    root.SetItem("dialog.statsCategories.wait.multiLevelKey", "[f0:.1] to [f1:.1]");
    const auto set = [&](const char* name, int dps, float wait) {
        Item(name).SetItem("dps", dps), Item(name).SetItem("weaponBoost_delayBeforeFirePercent", wait),
            Item(name).SetItem("mass", dps);
    };
    set("A", 90, 1.5f), set("B", 1200, 2.f);
    EXPECT_EQ(StatRules::RangeOf(Item("A"), Item("B"), K("dps")), "90 to 1,200");
    EXPECT_EQ(StatRules::RangeOf(Item("A"), Item("B"), K("wait")), "1.5 to 2.0");
    EXPECT_EQ(StatRules::RangeOf(Item("B"), Item("A"), K("dps")), "")
        << "the item with the highest level must have no range";
    EXPECT_EQ(StatRules::RangeOf(Item("A"), Item("B"), K("mass")), "")
        << "a stat without a text for ranges must have no range";
}

// Groups of stats can contain each other, so a comparison must look into each group only once.
TEST_F(StatRulesTest, ConditionalBonusesAreComparedByTheirStats) {
    for (const char* name : {"A", "B"}) {
        Item(name).SetItem("conditionalTriggerRedirect.displayKey", "note");
        for (const char* list : {"triggeredStats", "statsPopupBounce", "statsPopupChain"})
            for (int i = 0; i < 12; ++i)
                Item(name).SetItem(std::string(list) + "." + std::to_string(i) + ".key",
                    i % 2 == 0 ? "stats_bouncing" : "stats_chaining");
    }
    const Ref<GameState> state = New<GameState>();  // knows the groups of stats
    for (const char* name : {"A", "B"}) Item(name).SetItem("type", name);
    EXPECT_FALSE(StatRules::Differs(Item("A"), Item("B"), K("note")));
    Item("A").SetItem("statsPopupChain.20.genericStatType", "chainAmount");
    Item("A").SetItem("chainAmount", 2);
    EXPECT_TRUE(StatRules::Differs(Item("A"), Item("B"), K("note")));
    root.SetItem("s.stat_differs", "Changed");
    const auto change = StatRules::Compare(Item("A"), Item("B"), K("note"));
    ASSERT_TRUE(change) << "the row must show that the bonuses differ";
    EXPECT_EQ(change->Text, "Changed");
    EXPECT_TRUE(change->IsMixed);
    EXPECT_TRUE(StatRules::Differs(Item("A"), Item("C"), K("note")))
        << "a bonus that only one item has must count as a difference";
}

// "?" marks a line with an info button, "?!" a line whose popup only has text.
TEST_F(StatRulesTest, MarksShipStatsThatHaveAnExplanation) {
    const Ref<GameState> state = New<GameState>();

    const struct {
        const char* Name;
        const char* Popup;
        const char* DescriptionOnly;
    } ROWS[] = {{"plain", "", "1"}, {"full", "statsPopupChain", "0"}, {"words", "statsPopupChain", "1"}};

    for (const auto& row : ROWS) {
        const std::string category = "dialog.shipStatCategories." + std::string(row.Name);
        root.SetItem("dialog.shipStats.Ship." + std::string(row.Name), row.Name);
        root.SetItem(category + ".stat", "/s." + std::string(row.Name));
        root.SetItem(category + ".popupContext", row.Popup);
        root.SetItem(category + ".descriptionOnly", row.DescriptionOnly);
    }
    std::string shown;
    for (const StatRow& row : StatRules::RowsOfShip("/objects.A", "Ship")) {
        shown += StatRules::KeyOf(row.Stat);
        if (!row.InfoStat.empty()) shown += row.InfoItem.empty() ? "?!" : "?";
        shown += " ";
    }
    EXPECT_EQ(shown, "plain full? words?! ");
}

TEST(TBarHelper, FindsTheTabOfSlotsAndItems) {
    Context::Init();
    Context::Root().SetItem("objects.LB.shipFactoryTabGroup", "special");
    EXPECT_EQ(TBarHelper::TabGroupFromSlotType("XX,LB"), TBarHelper::None);
    EXPECT_EQ(TBarHelper::TabGroupFromSlotType("??,LB"), TBarHelper::Special);
    EXPECT_EQ(TBarHelper::TabGroupFromSlotType("??"), TBarHelper::Weapons);
    Context::Root().SetItem("objects.Gun.equipSlotRestriction", "LB");
    EXPECT_EQ(TBarHelper::DetermineTabGroup(*Context::Root().Exists("objects.Gun")), TBarHelper::Special);
    EXPECT_EQ(TBarHelper::DetermineTabGroup(*Context::Root().Exists("objects.LB")), TBarHelper::None);
    Context::Init();
}

}  // namespace qd
