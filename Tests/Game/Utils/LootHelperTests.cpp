/*
 * Checks which items of loot tables are shown, in what order, and how far a player has come in
 * tables with steps. The helpers of the fixture write objects and table entries into the context
 * tree, and LootHelper and LootProgress read them from there by table name. Entries refer to their
 * objects by path, so an entry may also point to another table or to an object that doesn't exist.
 */
#include "Game/Utils/Loot/LootProgress.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include <gtest/gtest.h>

namespace qd {

struct LootHelperTest : testing::Test {
    LootHelperTest() { Context::Init(); }

    ~LootHelperTest() override { Context::Init(); }

    using Values = std::vector<std::pair<const char*, ContextValue>>;

    // The path ends with a dot and the type is appended, so the same helper defines both objects
    // and loot tables.
    static void Define(const std::string& path, const std::string& type, const char* tag, const Values& values = {}) {
        Context& object = *Context::Root().Get(path + type);
        object.SetItem("type", type);
        object.SetItem("tag", tag);
        for (const auto& [key, value] : values) object.SetItem(key, value);
    }

    // "NEW" appends, so entries get the indices 0, 1, 2 and so on in the order of the calls.
    static void Add(const std::string& table, const char* type, const Values& values) {
        const auto entry = New<ContextMap>();
        entry->SetItem("type", type);
        for (const auto& [key, value] : values) entry->SetItem(key, value);
        Context::Root().Get<ContextList>("lootTables." + table + ".items")->SetItem("NEW", entry);
    }

    // LootHelper returns paths of entries; this follows each one to the type of its object, with
    // "?" for an entry that leads nowhere. By default the version is 5 and the blueprint version
    // 1.
    static std::string Items(
        std::vector<std::string> tables, bool sorted, bool shouldRecurse, CurrentLootVersions versions = {5, 1}) {
        std::string text;
        for (const std::string& path : LootHelper::GetLootItems(tables, versions, sorted, shouldRecurse))
            text += Context::Root().GetValueOrElse(path + ".type.type", "?") + " ";
        return text;
    }
};

// The entry for Gun has no versions, so those of the object, 1 to 9, apply. Plan needs blueprint
// version 2, Task is a mission, Ore has no maxVersion in Outer, and Unknown isn't defined, so none
// of these is listed at first.
TEST_F(LootHelperTest, ListsOnlyAvailableItems) {
    Define("objects.", "Gun", "Weapon", {{"minVersion", 1}, {"maxVersion", 9}});
    Define("objects.", "Plan", "Blueprint", {{"blueprintVersion", 2}});
    Define("objects.", "Task", "Weapon", {{"category", "mission"}});
    Define("objects.", "Ore", "Resource");
    Define("lootTables.", "Inner", "LootTable");
    Add("Outer", ">/objects.Gun", {});
    Add("Outer", ">/objects.Plan", {{"minVersion", 0}, {"maxVersion", 9}});
    Add("Outer", ">/objects.Task", {{"minVersion", 0}, {"maxVersion", 9}});
    Add("Outer", ">/objects.Ore", {{"minVersion", 0}});
    Add("Outer", ">/objects.Unknown", {{"minVersion", 0}, {"maxVersion", 9}});
    Add("Outer", ">/lootTables.Inner", {{"minVersion", 0}, {"maxVersion", 9}});
    Add("Inner", ">/objects.Ore", {{"minVersion", 5}, {"maxVersion", 5}});
    Add("Inner", ">/lootTables.Inner", {{"minVersion", 0}, {"maxVersion", 9}});  // a table that contains itself
    // Without recursion the inner table is listed as an entry; with it, its items take its place.
    // Ore is valid there for version 5 only, so it disappears at 6, where Plan appears because of
    // blueprint version 2.
    EXPECT_EQ(Items({"Outer", "Gone"}, false, false), "Gun Inner ");
    EXPECT_EQ(Items({"Outer"}, false, true), "Gun Ore ");
    EXPECT_EQ(Items({"Outer"}, false, true, {6, 2}), "Gun Plan ");
    EXPECT_EQ(Items({"Outer"}, false, true, {10, 2}), "");
    EXPECT_FALSE(Context::Root().Exists("lootTables.Gone"));
    // A table may also hold its entries directly by name instead of in an items list. Inner has no
    // versions here and isn't listed itself, but recursion still enters it.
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

// The items are added in the reverse of the expected order. Tier comes first, so e is last. In
// tier 1 the resource precedes the blueprints despite its rarity of 5, then the lower rarity wins,
// and b comes before c, which is equal in all else, by its name.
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

// The items belong to the steps 1, 1, 2, 2 and 3. Those that are complete are marked.
TEST_F(LootHelperTest, KnowsTheCurrentStepOfALootTable) {
    // Step is the first step with an incomplete item, Done counts the complete items in it, and
    // Next is the index of its first incomplete item. Reached goes one further once Done is at
    // least Needed: "xxx--" has one of two items done in step 2, so it reaches 3 if 1 is needed
    // but stays at 2 if 2 are. It can't pass the last step, 3.
    const struct {
        const char* Complete;
        int Needed, Step, Done, Reached;
        const char* Next;
    } ROWS[] = {
        {"-----", 1, 1, 0, 1, "0"},
        {"xx---", 2, 2, 0, 2, "2"},
        {"xxx--", 1, 2, 1, 3, "3"},
        {"xxx--", 2, 2, 1, 2, "3"},
        {"-x---", 1, 1, 1, 2, "0"},
        {"xxxxx", 1, 3, 1, 3, ""},
    };
    constexpr int STEPS[] = {1, 1, 2, 2, 3};
    for (size_t i = 0; i < 5; ++i) {
        const std::string name = "Plan" + std::to_string(i);
        Define("objects.", name, "Blueprint", {{"pieces", 3}});
        Add("Steps", (">/objects." + name).c_str(), {{"tier", STEPS[i]}});
    }
    // A table that doesn't exist must not disturb the result of the other.
    const std::vector<std::string> tables{"Steps", "Gone"};
    for (const auto& row : ROWS) {
        Context::Root().SetItem("lootTables.Steps.minimumProgressRequired", row.Needed);
        // 3 of 3 pieces make a plan complete; 1 piece is a start that must not count.
        for (size_t i = 0; i < 5; ++i)
            Context::Root().SetItem(
                "objects.Plan" + std::to_string(i) + ".instance.curPieces", row.Complete[i] == 'x' ? 3 : 1);
        const LootProgress now = LootProgress::In(tables, {5, 1});
        EXPECT_EQ(
            std::tuple(now.Step, now.Complete, now.Reached, now.Last), std::tuple(row.Step, row.Done, row.Reached, 3))
            << row.Complete << row.Needed;
        EXPECT_EQ(now.Next, *row.Next ? std::string("lootTables.Steps.items.") + row.Next : "") << row.Complete;
    }
    // The steps follow the tiers and not the positions: the entry with tier 1 is the second one,
    // so Next has index 1. The object is unknown, so no entry counts as complete and Reached stays
    // at 1.
    for (const int step : {3, 1, 2}) Add("Mixed", ">/objects.Gone", {{"tier", step}});
    Context::Root().SetItem("lootTables.Mixed.minimumProgressRequired", 1);
    const LootProgress mixed = LootProgress::In(std::vector<std::string>{"Mixed"}, {5, 1});
    EXPECT_EQ(std::tuple(mixed.Reached, mixed.Last, mixed.Next), std::tuple(1, 3, "lootTables.Mixed.items.1"));
}

}  // namespace qd
