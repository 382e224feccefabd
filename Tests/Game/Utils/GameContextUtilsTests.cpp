/*
 * Checks helpers that read item, fleet and dialog data from the context tree and derive limits,
 * references, pictures and texts from it. Each test writes just the values a helper looks up,
 * calls it, and compares either the returned value or the raw text written back into the tree.
 * Tables of cases reuse one path such as "item", which is cleared before each case. References are
 * kept as text, so the expectations contain markers such as ">" and ">!".
 */
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

using namespace GameContextUtils;

struct GameContextUtilsTest : testing::Test {
    GameContextUtilsTest() {
        Context::Init();
        Log.Clear();
    }

    ~GameContextUtilsTest() override { Context::Init(); }

    static void Write(std::string_view path, ContextValue value) { Context::Root().SetItem(path, std::move(value)); }

    // Returns the stored text without following it, so that a reference can be compared as it was
    // written.
    static std::string Read(std::string_view path) { return std::string(Context::Root().GetRawValue(path).Text()); }

    CapturedLog Log;
};

// The first consumable has 5 - 3 = 2 left, as curPersistent and not the smaller count is used.
// Going over a limit gives 0: 12 of 10 for the lifetime cap, 5 of 3 for blueprint pieces. The last
// flag matters for a Component: the same values give -1 with it and 4 - 1 = 3 without it, while a
// PersistentWeapon gives 4 - 3 = 1.
TEST_F(GameContextUtilsTest, KnowsHowManyMoreItemsThePlayerMayOwn) {
    struct Case {
        const char* Tag;
        std::vector<std::pair<const char*, int>> Values;
        bool CheckNonPersistent;
        int Remaining;
    };

    for (const Case& one : std::initializer_list<Case>{// clang-format off
             {"Consumable", {{"softCap", 5}, {"consumableInstance.count", 2}, {"productType.curPersistent", 3}}, false, 2},
             {"Consumable", {{"softCap", 5}, {"lifeTimeCap", 10}, {"consumableInstance.lifeTimeCount", 12}}, false, 0},
             {"Blueprint", {{"pieces", 3}, {"instance.curPieces", 5}}, false, 0},
             {"Resource", {{"instance.max", 9}, {"instance.cur", 5}}, true, 4},
             {"MysteryBox", {{"max", 9}, {"count", 5}}, true, 4},
             {"Component", {{"max", 4}, {"cur", 1}, {"numFreeTotal", 3}}, true, -1},
             {"Component", {{"max", 4}, {"cur", 1}, {"numFreeTotal", 3}}, false, 3},
             // clang-format on
             {"PersistentWeapon", {{"max", 4}, {"cur", 1}, {"numFreeTotal", 3}}, true, 1}}) {
        // Without this, a value such as max from the case before would still be found.
        Context::Root().ClearData("item");
        Context& item = *Context::Root().Get("item");
        item.SetItem("tag", one.Tag);
        for (const auto& [path, value] : one.Values) item.SetItem(path, value);
        bool hasSoftCap = false;
        EXPECT_EQ(GetRemainingTillMax(item, hasSoftCap, one.CheckNonPersistent), one.Remaining) << one.Tag;
        EXPECT_EQ(hasSoftCap, std::string_view(one.Tag) == "Consumable");
    }
    EXPECT_EQ(Log.Reports(), "");
}

TEST_F(GameContextUtilsTest, ChecksWhetherRequiredBuildingsExist) {
    Write("objects.A.cur", 1);
    Write("objects.B.cur", 0);
    // An empty list and unknown modules don't block the item; only a known module with a cur of 0
    // does. One such module is enough, as "A,,B" shows.
    for (const auto& [modules, isMet] :
        {std::pair("", true), {"A", true}, {"B", false}, {"Gone", true}, {"A,Gone", true}, {"A,,B", false}}) {
        Write("item.baseModuleRequirement", modules);
        EXPECT_EQ(IsBaseModuleRestrictionMet(*Context::Root().Get("item")), isMet) << modules;
    }
    // Looking for an unknown module must not add it to the tree, where it would then count as
    // known but not built.
    EXPECT_FALSE(Context::Root().Exists("objects.Gone"));
}

TEST_F(GameContextUtilsTest, CreatesReferencesToThemes) {
    Write("themes.evt.Red.name", "red");
    Write("themes.evt.None.name", "none");
    Context& dialog = *Context::Root().Get("dialog");

    struct Case {
        const char *Value, *Path, *Default;
        bool IsConstant;
        const char* Result;
    };

    // An existing theme gives a reference to it, with ">!" if it is constant and ">" if not,
    // whether or not the path begins with a slash. An unknown or empty value gives the default. An
    // empty path, or a default that isn't a reference, gives nothing, even though Red exists.
    for (const Case& one :
        std::initializer_list<Case>{{"Red", "/themes.evt", ">!/themes.evt.None", true, ">!/themes.evt.Red"},
            {"Red", "themes.evt", ">/themes.evt.None", false, ">/themes.evt.Red"},
            {"Blue", "themes.evt", ">!/themes.evt.None", true, ">!/themes.evt.None"},
            {"", "themes.evt", ">!/themes.evt.None", true, ">!/themes.evt.None"},
            {"Red", "", ">!/themes.evt.None", true, ""}, {"Red", "themes.evt", "None", true, ""}}) {
        // A reference left by the case before would hide a call that writes nothing.
        dialog.ClearData("theme");
        CreateRedirect(one.Value, one.Path, dialog, "theme", one.Default, one.IsConstant);
        EXPECT_EQ(Read("dialog.theme"), one.Result) << one.Value << " " << one.Path;
    }
    // One report each for the last two cases; falling back to the default isn't reported.
    EXPECT_EQ(std::ranges::count(Log.Reports(), '\n'), 2) << Log.Reports();
    // The four names are joined so that one comparison covers them. No faction was written to the
    // dialog, so the last one is a fallback.
    EXPECT_EQ(MapFactionName("IrSpec") + MapFactionName("ZOVAZUDER") + MapFactionName("Other")
            + GetFactionFromContext(dialog),
        "xdrobototherunowen");
}

// Follows one row through its changes: first a blueprint, then the ship it completes, then the
// same two again once the ship is a hull. Each call must replace what the one before wrote.
TEST_F(GameContextUtilsTest, WritesTheIconsOfListedItems) {
    Write("objects.Plan.tag", "Blueprint");
    Write("objects.Plan.type", "Plan");
    Write("objects.Plan.pieces", 3);
    Write("objects.Plan.completedItem", ">/objects.Ship");
    Write("objects.Ship.rootPath", "ships/a");
    Context& row = *Context::Root().Get("row");
    CreateSubItemContext(row, "Plan");
    // itemRootPath may contain references in brackets that are resolved from the row, so it goes
    // through Process, while itemIcon is a plain file name.
    const auto shown = [&] {
        return row.Process(row.GetValueOrElse("itemRootPath", "")) + "/" + row.GetValueOrElse("itemIcon", "");
    };
    EXPECT_EQ(shown(), "ships/a/iconbp.png");
    EXPECT_EQ(Read("row.itemTypeIconPath"), "ui_icons_feed_blueprint");
    row.SetItem("quantity", 3);
    SetupCompleteItemContext(row);
    EXPECT_EQ(shown(), "ships/a/icon.png");
    // The row refers to the field of the plan and not directly to the ship.
    EXPECT_EQ(Read("row.completedItem"), ">/objects.Plan.completedItem");
    Write("objects.Ship.tag", "Hull");  // hulls only have small pictures
    // Each sprite field holds its own name, so the result tells which field was read.
    for (const char* key : {"iconSprite", "blueprinticonSprite"}) Write("objects.Ship." + std::string(key), key);
    SetupCompleteItemContext(row);
    // The root path is joined in front to show that it is empty now; the "ships/a" from before
    // must not remain beside a sprite.
    EXPECT_EQ(row.GetValueOrElse("itemRootPath", "") + row.Process(row.GetValueOrElse("itemSprite", "")), "iconSprite");
    CreateSubItemContext(row, "Plan");
    EXPECT_EQ(row.GetValueOrElse("itemRootPath", "") + row.Process(row.GetValueOrElse("itemSprite", "")),
        "blueprinticonSprite");
}

// The result is four texts, joined by spaces: root path, icon, pieces held and pieces needed. They
// are patterns and paths with the given prefix "type.", not yet resolved, and empty ones leave
// only their spaces. The last case therefore expects three spaces and nothing else.
TEST_F(GameContextUtilsTest, ChoosesThePictureOfEachItem) {
    using Values = std::vector<std::pair<const char*, ContextValue>>;
    const TypeImageInfoFlags none, finished{.IgnoreBlueprintImage = true}, smallBoxes{.UseSmallBoxPath = true},
        formations{.HandleFormations = true}, credits{.HideBlueprintIfCreditsOwned = true};
    const Values formation = {{"type.completedItem.tag", "Formation"}, {"type.pieces", 3}};
    // Makes the item a prize: its id 7 leads to the entry in the prize data of its owner, whose
    // category then decides the picture.
    const auto prize = [](Values values, const char* category) {
        values.insert(values.end(), {{"id", "7"}, {"owner.prizeData.7.invCategoryData.id", category}});
        return values;
    };

    struct Case {
        const char* Tag;
        TypeImageInfoFlags Flags;
        Values Item;
        const char* Result;
    };

    // A blueprint shows iconbp.png until it counts as complete: a quantity of 3 for 3 pieces, a
    // PersistentWeapon as the final item, an owned consumable with the credits flag, or the prize
    // category BlueprintFull each give icon.png. With HandleFormations, a formation gives its type
    // and piece counts instead of a file: all pieces for BlueprintFull, 1 for Blueprint, and
    // otherwise the pieces held.
    for (const Case& one : std::initializer_list<Case>{{"MysteryBox", none, {}, "[type.rootPath] icon.png  "},
             {"MysteryBox", smallBoxes, {{"invCategoryData.instanceIconFile", "box.png"}}, "[type.boxPath] box.png  "},
             {"GoldMine", none, {}, "[type.rootPath] icon.png  "},
             {"Unknown", none, {{"type.invCategoryData.instanceIconFile", "iconbp.png"}},
                 "[type.completedItem.rootPath] iconbp.png  "},
             {"Unknown", finished, {{"type.invCategoryData.instanceIconFile", "iconbp.png"}},
                 "[type.completedItem.rootPath] icon.png  "},
             {"Formation", none, {}, "[type.completedItem.rootPath] icon.png  "},
             {"Formation", formations, {}, "type.type  type.instance.curPieces type.pieces"},
             {"Blueprint", none, {{"type.pieces", 3}}, "[type.completedItem.rootPath] iconbp.png  "},
             {"Blueprint", none, {{"type.pieces", 3}, {"quantity", 3}}, "[type.completedItem.rootPath] icon.png  "},
             {"Blueprint", none, {{"type.pieces", 3}, {"finalItemType.tag", "PersistentWeapon"}},
                 "[type.completedItem.rootPath] icon.png  "},
             {"Blueprint", finished, {{"type.pieces", 3}, {"type.completedItem.invCategoryData.id", "x"}},
                 "[type.completedItem.rootPath] [type.completedItem.invCategoryData.instanceIconFile]  "},
             // clang-format off
             {"Blueprint", credits, {{"type.pieces", 3}, {"type.finalItemType.consumableContext.count", 1}}, "[type.completedItem.rootPath] icon.png  "},
             {"Blueprint", formations, formation, "type.type  type.instance.curPieces type.pieces"},
             {"Blueprint", formations, prize(formation, "BlueprintFull"), "type.type  type.pieces type.pieces"},
             {"Blueprint", formations, prize(formation, "Blueprint"), "type.type  1 type.pieces"},
             {"Blueprint", none, prize({}, "BlueprintFull"), "[type.completedItem.rootPath] icon.png  "},
             {"Blueprint", none, prize({}, "Blueprint"), "[type.completedItem.rootPath] iconbp.png  "},
             // clang-format on
             {"Blueprint", none, prize({}, "Hulls"), "   "}}) {
        Context::Root().ClearData("item");
        Context& item = *Context::Root().Get("item");
        for (const auto& [path, value] : one.Item) item.SetItem(path, value);
        const ContextImageInfo info = GetTypeImageInfo(item, one.Tag, "type.", one.Flags);
        EXPECT_EQ(
            info.ItemRootPath + " " + info.ItemIcon + " " + info.BlueprintPieces + " " + info.BlueprintTotalPieces,
            one.Result)
            << one.Tag;
    }
}

TEST_F(GameContextUtilsTest, KnowsSectorFleetsAndTheirResistances) {
    // Each kind of fleet has its own lowest level, and the three values differ so that a mix-up
    // shows.
    Write("global.vars.minEventSectorFleetLevel", 10);
    Write("global.vars.minIrSecSectorFleetLevel", 20);
    Write("global.vars.minGrindSectorFleetLevel", 30);
    Write("objects.P.findTargetOverride", "Planet");
    Write("objects.S.findTargetOverride", "Sector");
    // findTargetOverride decides first, whatever the level: P fails at 99 and S passes at 0.
    // Otherwise the name chooses the lowest level: 10 for "bigEVENT" and 20 for "IRSEC1". Plain
    // "irsec" doesn't get the 20, since it still fails at 29.
    for (const auto& [type, level, is] : {std::tuple("P", 99, false), {"S", 0, true}, {"bigEVENT", 10, true},
             {"IRSEC1", 19, false}, {"IRSEC1", 20, true}, {"irsec", 29, false}})
        EXPECT_EQ(IsSectorFleet(type, level), is) << type;

    Context& fleet = *Context::Root().Get("fleet");
    Write("s.npc_fleet_resistances", "Resists [s0]");
    Write("fleet.fleetTemplate.resistanceKey", "R");
    Write("meta.damageResistance.keys.R.a.dmgType.name", "heat");
    // A resistance of 0 isn't worth a text, so the result is empty rather than "Resists heat".
    Write("meta.damageResistance.keys.R.a.res", 0.0f);
    EXPECT_EQ(GetResistanceString(fleet), "");
    Write("meta.damageResistance.keys.R.a.res", 0.5f);
    Write("meta.damageResistance.keys.R.b.dmgType.name", "cold");
    Write("meta.damageResistance.keys.R.b.res", 0.5f);
    EXPECT_EQ(GetResistanceString(fleet), "Resists heat, cold");
    // With true as the second argument, the same two resistances of 0.5 give no text.
    EXPECT_EQ(GetResistanceString(fleet, true), "");
}

TEST_F(GameContextUtilsTest, ListsTheStatsOfAKindOfItem) {
    // The values equal their keys, so the result shows which entries were taken: the rows without
    // the title.
    for (const char* key : {"title", "row1", "row2"}) Write("dialog.stats.Hull." + std::string(key), key);
    EXPECT_EQ(GetStats("Hull"), (std::vector<std::string>{"row1", "row2"}));
    // The stats may also be a list, to which the key "NEW" appends. The number and the empty text
    // are skipped.
    const Ref<ContextList> list = Context::Root().Get<ContextList>("dialog.stats.Gun");
    for (const ContextValue& value : {ContextValue("speed"), ContextValue(5), ContextValue("")})
        list->SetItem("NEW", value);
    EXPECT_EQ(GetStats("Gun"), std::vector<std::string>{"speed"});
    EXPECT_TRUE(GetStats("unheard").empty());
}

}  // namespace qd
