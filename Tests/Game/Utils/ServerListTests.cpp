#include "Game/Utils/Loot/LootTableOverrideData.h"
#include "Game/Utils/Loot/MysteryBoxUtils.h"
#include "Platform/Base/Text.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

struct ServerListTest : testing::Test {
    ServerListTest() {
        Context::Init();
        for (std::string type : {"a", "b", "c", "d"}) Context::Root().SetItem("objects." + type + ".type", type);
        Log.Clear();
    }

    ~ServerListTest() override { Context::Init(); }

    static MysteryBoxData Box(std::string_view line) { return MysteryBoxUtils::ToMysteryBoxData(Split(line, ',')); }

    static std::string Told(const std::vector<MysteryBoxItemData>& items) {
        std::string text;
        for (const auto& item : items)
            text += item.ContextPath + ":" + ToText(item.Min) + ":" + ToText(item.Max) + ":" + ToText(item.RollGroup)
                + " ";
        return text;
    }

    static void Override(std::string_view line) {
        LootHelper::CreateNewLootTableOverride(Split(line, ','))
            .WriteValuesToContext(*Context::Root().Get("lootTables.t"));
    }

    static std::string Table() {
        return Context::Root().Get("lootTables.t")->Process("[minimumProgressRequired]:") + Entries();
    }

    static std::string Entries() {
        std::string text;
        const Context& items = *Context::Root().Exists("lootTables.t.items");
        for (std::string_view key : items.Keys())
            if (const Context* entry = items.Exists(key))
                text += " " + entry->Process("[type.type]/[tier]/[minVersion]/[maxVersion]");
        return text;
    }

    CapturedLog Log;
};

TEST_F(ServerListTest, ReadsTheContentsOfAMysteryBox) {
    const MysteryBoxData box = Box(
        "v,-1,my,Box,1,;x:1:1:0;a:1:1:0,b:1:2:1;c:1:1:2;b:5:5:5;d:1:1:1;a:1:2;a:one:2:1;a:1:2:g");
    EXPECT_EQ(box.Name + " " + box.TopItem, "Box a");
    EXPECT_EQ(Told(box.AlwaysItems), "objects.a:1:1:0 ");
    EXPECT_EQ(Told(box.RandomItems), "objects.b:1:2:1 objects.c:1:1:2 objects.d:1:1:1 ");
    EXPECT_EQ(std::ranges::count(Log.Reports(), '\n'), 3) << Log.Reports();
    EXPECT_FALSE(Context::Root().Exists("objects.x"));
    EXPECT_TRUE(Box("v,-1,my,Box,1,a:1:1:0,").IsValid());
    for (const char* line : {"v,-1,my,Box,1,x:1:1:0,y:1:1:0", "v,-1,my,Box,0,a:1:1:0,", "v,-1,my,Box,1,a:1:1:0", ""})
        EXPECT_FALSE(Box(line).IsValid()) << line;

    Context::Root().SetItem("objects.a.tag", "Blueprint");
    Context::Root().SetItem("objects.a.completedItem", ">/objects.b");
    Context& shown = *Context::Root().Get("dialog");
    box.WriteTopItemContext(shown);
    EXPECT_EQ(shown.GetValueOrElse("topItem.type", ""), "b");
    EXPECT_EQ(shown.GetValueOrElse("topItemGenericName", ""), "[/s.common_blueprint_piece]");
}

TEST_F(ServerListTest, ChangesLootTables) {
    Override("v,-1,lto,t,Replace,7,a;b:3;a:4:2:9;c:x:2:y,");
    EXPECT_EQ(Table(), "7: a/0/0/2147483647 b/3/0/0 a/4/2/9 c/0/2/2147483647");
    EXPECT_EQ(std::ranges::count(Log.Reports(), '\n'), 2) << Log.Reports();
    Override("v,-1,lto,t,ModifyExisting,,a:1:1:1;d:2:2:2,b;c;gone");
    EXPECT_EQ(Table(), "0: a/1/1/1 a/1/1/1 d/2/2/2");
    Override("v,-1,lto,t,ModifyExisting,,,a");
    EXPECT_EQ(Table(), "0: d/2/2/2");
    for (const auto& [line, isValid] :
        {std::pair("v,-1,lto,t,Replace,,,a", false), {"v,-1,lto,t,ModifyExisting,,,a", true},
            {"v,-1,lto,t,Replace,,a,", true}, {"v,-1,lto,t,Replace,,a", false}})
        EXPECT_EQ(LootHelper::CreateNewLootTableOverride(Split(line, ',')).IsValid(), isValid) << line;
}

TEST_F(ServerListTest, KnowsWhenAnItemIsAtItsLimit) {
    Context& item = *Context::Root().Get("reward");
    item.SetItem("quantity", 1);
    item.SetItem("completedItem.max", 5);
    item.SetItem("completedItem.cur", 4);
    EXPECT_FALSE(GameUtils::IsItemAtMax("reward"));
    item.SetItem("completedItem.cur", 5);
    EXPECT_TRUE(GameUtils::IsItemAtMax("reward"));
    item.SetItem("type.tag", "Resource");
    item.SetItem("type.instance.max", 10);
    EXPECT_FALSE(GameUtils::IsItemAtMax("reward"));
    EXPECT_FALSE(GameUtils::IsItemAtMax("nowhere"));
}

}  // namespace qd
