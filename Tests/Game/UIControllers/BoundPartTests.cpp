#include "Game/UIControllers/Common/Bound/Dependencies.h"
#include "Game/UIControllers/Common/Bound/ItemParts.h"
#include "Game/Utils/Prices/CostModifier.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Tests/Support/DialogStage.h"
#include <fstream>

namespace qd {

struct BoundPartTest : testing::Test {
    BoundPartTest() { Context::Init(); }
    static void Set(std::string_view json) {
        Json data;
        std::string problem;
        ASSERT_TRUE(ParseJson(json, data, &problem)) << problem;
        SampleData::Fill(Context::Root(), data);
    }
    // Below "/objects.item".
    SceneObject& Load(const std::string& component, const std::string& children = "") {
        SceneObject& object = Stage.Load(R"({"id": "Part", "size": [100, 20], "components": [{"is": "ContextPathComponent", "Path": "/objects.item"}, )" + component + R"(], "children": [
            {"id": "Icon", "size": [20, 20], "sprite": {"Name": "white"}}, {"id": "Text", "size": [20, 20], "label": {}, "components": [{"is": "ContextLabelComponent"}]})" + children + "]}");
        Stage.Frame();
        return object;
    }
    static std::string Icon(const SceneObject& part) { return part.FindChild("Icon")->IsActive() ? part.FindChild("Icon")->Get<Sprite>()->Name() : "hidden"; }
    InterfaceStage Stage;
};

TEST_F(BoundPartTest, Categories) {
    Set(R"({"categories": {"Gun": {"name": "Guns", "image": "icon.gun"}, "Laser": {"name": "Lasers", "image": "icon.laser"}, "BlueprintFull": {"name": "Plans", "image": "icon.plan"},
        "Persistent_Hull": {"name": "Kept", "image": "icon.kept"}, "Half": {"image": "icon.half"}}})");
    const struct { const char* Item; const char* Icon; } ROWS[] = {
        {R"({"type": {"tag": "Gun"}})", "icon.gun"}, {R"({"type": {"tag": "Gun", "invCategory": "Laser"}})", "icon.laser"}, {R"({"type": {"tag": "Gun", "invCategory": "Half"}})", "icon.gun"},
        {R"({"tag": "Blueprint", "cur": 1, "type": {"tag": "Gun", "invCategory": "Gun"}})", "icon.plan"}, {R"({"isPersistent": 1, "filter": "Equipment", "type": {"tag": "Gun", "invCategory": "Gun"}})", "icon.kept"},
        {R"({"filter": "aComponent", "type": {"tag": "Other"}})", "ui_icons_feed_base"}, {R"({"type": {"tag": "Other"}})", "hidden"}, {R"({"name": "x"})", "hidden"},
    };
    for (const auto& row : ROWS) {
        Context::Root().ClearData("objects");
        Set(std::string(R"({"objects.item": )") + row.Item + "}");
        EXPECT_EQ(Icon(Load(R"({"is": "ContextCategoryBindComponent", "IconSprite": "#Icon", "LabelComponent": "#Text", "DisableIfEmpty": true})")), row.Icon) << row.Item;
    }
}

TEST_F(BoundPartTest, Dependencies) {
    Set(R"({"objects": {"A": {"type": "A", "tag": "Module", "cur": 3}, "B": {"type": "B", "tag": "Blueprint", "cur": 0}, "item": {"type": "item", "tag": "Module", "needs": "A,,B,Gone"}}})");
    SceneObject& part = Load(R"({"is": "ContextConditionalOnDependencies", "BindString": "[needs]", "ShowOnMissingDepends": ["#Icon"], "ShowOnAllDependsOk": ["#Text"]},
        {"is": "ContextDependsOnSpawner", "BindString": "[needs]", "TargetPosition": "#Rows", "Template": {"id": "Plain", "size": [20, 20]}, "BlueprintTemplate": {"id": "Plan", "size": [20, 20]}})", R"(, {"id": "Rows", "table": {"Columns": 1}})");
    const auto rows = [&] {
        std::string names;
        for (const auto& row : part.FindChild("Rows")->Children())
            if (!row->IsGoing()) names += row->Name().substr(0, row->Name().find('(')) + " " + row->Get<ContextPathComponent>()->Path() + " ";
        return names;
    };
    EXPECT_EQ(Icon(part), "white");
    EXPECT_FALSE(part.FindChild("Text")->IsActive());
    EXPECT_EQ(rows(), "Plain /objects.A Plan /objects.B ");
    Context::Root().SetItem("objects.B.cur", 1);
    EXPECT_EQ(Icon(part), "hidden");
    EXPECT_TRUE(part.FindChild("Text")->IsActive());
    Context::Root().SetItem("objects.item.needs", "B");
    EXPECT_EQ(rows(), "Plan /objects.B ");
    Context::Root().SetItem("objects.B.cur", 0);
    EXPECT_EQ(Icon(part), "white");

    Set(R"({"objects.RES": {"type": "RES", "tag": "Tech", "dependsOn": "A", "researchItem": {"type": "item"}}})");
    Context::Root().SetItem("objects.item.needs", "RES");
    EXPECT_EQ(Icon(part), "hidden") << "what its research needs is there";
}

TEST_F(BoundPartTest, Tokens) {
    Set(R"({"objects": {"item": {"displayCount": 0, "numFree": 3, "isPersistent": 0}, "other": {"displayCount": 2}}})");
    SceneObject& part = Load(R"({"is": "TokenCounter", "TokenCountLabel": "#Text", "TokenSprite": "#Icon", "Shown": "#Icon"})");
    auto& counter = *part.Get<TokenCounter>();
    const auto shown = [&] { Stage.Frame(); return part.FindChild("Text")->Get<Label>()->Text() + " " + Icon(part); };
    EXPECT_EQ(shown(), "x0 hidden");
    counter.AddContextPath("objects.item.displayCount");
    counter.AddContextPath("/objects.item.numFree");
    counter.AddContextPath("/objects.item.numFree");
    EXPECT_EQ(shown(), "x3 ui_icons_stat_token_reusable");
    counter.AddContextPath("/objects.other.displayCount");
    EXPECT_EQ(shown(), "x2 ui_icons_stat_token_gold");
    Context::Root().SetItem("objects.other.displayCount", 5);
    EXPECT_EQ(shown(), "x5 ui_icons_stat_token_gold");
    counter.Clear();
    EXPECT_EQ(shown(), "x0 hidden");
}

TEST_F(BoundPartTest, DamageHasItsPicture) {
    const std::string folder = testing::TempDir();
    std::ofstream(folder + "/Damage.asset") << R"({"is": "ContextDamageIconData", "IconData": [{"ContextValue": "none", "Values": [{"Value": "heat", "Sprite": "wrong"}]},
        {"ContextValue": "kind", "Values": [{"Value": "cold", "Sprite": "ice"}, {"Value": "heat", "Sprite": "fire", "HasColour": true}]}],
        "ColourData": [{"ContextValue": "kind", "Values": [{"Value": "heat", "Colour": "#FF0000"}]}], "DefaultIcon": {"Sprite": "plain"}})";
    Assets::SetFolder(folder);
    Set(R"({"objects.item": {"type": "gun", "kind": "heat"}})");
    SceneObject& part = Load(R"({"is": "ContextDamageIcon", "BindString": "[kind]", "Sprite": "#Icon", "Data": "@Damage"})");
    EXPECT_EQ(Icon(part), "fire");
    EXPECT_EQ(part.FindChild("Icon")->Get<Sprite>()->GetColor(), Color(1, 0, 0));
    Context::Root().SetItem("objects.item.kind", "cold");
    EXPECT_EQ(Icon(part), "ice");
    EXPECT_EQ(part.FindChild("Icon")->Get<Sprite>()->GetColor(), Color::WHITE);
    Context::Root().SetItem("objects.item.kind", "wind");
    EXPECT_EQ(Icon(part), "plain");
    Assets::SetFolder("");
}

TEST_F(BoundPartTest, ShorterTimesAreSeen) {
    Set(R"({"objects.item": {"isOverweight": 0}, "static.emptyModifierValue": {"time": 1.0, "cost": 1.0}})");
    Context::Root().Get<ContextMapWithDefault>("static.defaultModifierSubCat")->SetItem("_default", ">!/static.emptyModifierValue");
    CostModifier::RecreateSingleton();
    SceneObject& part = Load(R"({"is": "ContextCostModifierComponent", "Category": "refitship", "HighlightObjects": ["#Icon"]})");
    EXPECT_EQ(Icon(part), "hidden");
    Set(R"({"mods.m1": {"cat": "refitship", "multiplier": 0.8, "time": 0.8, "modType": "time"}})");
    CostModifier::Inst().AddActivityModifier({.category = "refitship", .currency = "time", .multiplier = 0.8f, .contextPath = "mods.m1"});
    EXPECT_EQ(Icon(part), "white");
    Context::Root().SetItem("objects.item.isOverweight", 1);
    EXPECT_EQ(Icon(part), "hidden");
}

}  // namespace qd
