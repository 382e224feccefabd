#include "Game/Utils/Loot/LootHelper.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include <gtest/gtest.h>

namespace qd {

struct LootHelperTest : testing::Test {
    LootHelperTest() { Context::Init(); }

    ~LootHelperTest() override { Context::Init(); }

    using Values = std::vector<std::pair<const char*, ContextValue>>;

    static void Define(const std::string& path, const std::string& type, const char* tag, const Values& values = {}) {
        Context& object = *Context::Root().Get(path + type);
        object.SetItem("type", type);
        object.SetItem("tag", tag);
        for (const auto& [key, value] : values) object.SetItem(key, value);
    }

    static void Add(const std::string& table, const char* type, const Values& values) {
        const auto entry = New<ContextMap>();
        entry->SetItem("type", type);
        for (const auto& [key, value] : values) entry->SetItem(key, value);
        Context::Root().Get<ContextList>("lootTables." + table + ".items")->SetItem("NEW", entry);
    }

    static std::string Items(
        std::vector<std::string> tables, bool sorted, bool shouldRecurse, LootVersions versions = {5, 1}) {
        std::string text;
        for (const std::string& path : LootHelper::GetLootItems(tables, versions, sorted, shouldRecurse))
            text += Context::Root().GetValueOrElse(path + ".type.type", "?") + " ";
        return text;
    }
};

TEST_F(LootHelperTest, ListsWhatIsOpen) {
    Define("objects.", "Gun", "Weapon", {{"minVersion", 1}, {"maxVersion", 9}});
    Define("objects.", "Plan", "Blueprint", {{"blueprintVersion", 2}});
    Define("objects.", "Task", "Weapon", {{"category", "mission"}});
    Define("objects.", "Ore", "Resource");
    Define("lootTables.", "Inner", "LootTable");
    Add("Outer", ">/objects.Gun", {});
    Add("Outer", ">/objects.Plan", {{"minVersion", 0}, {"maxVersion", 9}});
    Add("Outer", ">/objects.Task", {{"minVersion", 0}, {"maxVersion", 9}});
    Add("Outer", ">/objects.Ore", {{"minVersion", 0}});
    Add("Outer", ">/lootTables.Inner", {{"minVersion", 0}, {"maxVersion", 9}});
    Add("Inner", ">/objects.Ore", {{"minVersion", 5}, {"maxVersion", 5}});
    Add("Inner", ">/lootTables.Inner", {{"minVersion", 0}, {"maxVersion", 9}});  // holds itself
    EXPECT_EQ(Items({"Outer", "Gone"}, false, false), "Gun Inner ");
    EXPECT_EQ(Items({"Outer"}, false, true), "Gun Ore ");
    EXPECT_EQ(Items({"Outer"}, false, true, {6, 2}), "Gun Plan ");
    EXPECT_EQ(Items({"Outer"}, false, true, {10, 2}), "");
    EXPECT_FALSE(Context::Root().Exists("lootTables.Gone"));
    Context::Root().SetItem("lootTables.Named.first.type", ">/objects.Gun");
    Context::Root().SetItem("lootTables.Named.Inner.type", ">/lootTables.Inner");
    EXPECT_EQ(Items({"Named"}, false, false), "Gun ");
    EXPECT_EQ(Items({"Named"}, false, true), "Gun Ore ");

    EXPECT_TRUE(LootHelper::TableHasValidItem("Inner", {5, 0}));
    EXPECT_FALSE(LootHelper::TableHasValidItem("Inner", {10, 0}));
    EXPECT_FALSE(LootHelper::CanDisplayLootTable(Context::Root().Exists("lootTables.Inner")));
    EXPECT_TRUE(LootHelper::CanDisplayLootTable(Context::Root().Exists("objects.Gun")));
    EXPECT_FALSE(LootHelper::CanDisplayLootTable(nullptr));
}

TEST_F(LootHelperTest, SortsByTierAndKind) {
    const auto add = [](const char* type, const char* tag, int rarity, int tier) {
        Define("objects.", type, tag, {{"rarity", rarity}});
        Add("T", (">/objects." + std::string(type)).c_str(), {{"tier", tier}, {"minVersion", 0}, {"maxVersion", 9}});
    };
    add("e", "Weapon", 0, 2);
    add("d", "Blueprint", 1, 1);
    add("c", "Blueprint", 0, 1);
    add("b", "Blueprint", 0, 1);
    add("a", "Resource", 5, 1);
    EXPECT_EQ(Items({"T"}, true, false), "a b c d e ");
}

}  // namespace qd
