#include "Game/UIControllers/Common/Bound/ItemParts.h"
#include "Lib/Core/Config.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

struct BoundPartTest : testing::Test {
    BoundPartTest() { Context::Init(); }

    static void Set(std::string_view json) {
        Json data;
        std::string problem;
        ASSERT_TRUE(ParseJson(json, data, &problem)) << problem;
        SampleData::Fill(Context::Root(), data);
    }

    // Loads an object with this component, which shows the item "/objects.item".
    SceneObject& Load(const std::string& component, const std::string& children = "") {
        SceneObject& object = Stage.Load(
            R"({"id": "Part", "size": [100, 20], "components": [{"is": "ContextPathComponent", "Path": "/objects.item"}, )"
            + component + R"(], "children": [
            {"id": "Icon", "size": [20, 20], "sprite": {"Name": "white"}}, {"id": "Text", "size": [20, 20], "label": {}, "components": [{"is": "ContextLabelComponent"}]})"
            + children + "]}");
        Stage.Frame();
        return object;
    }

    static std::string Icon(const SceneObject& part) {
        return part.FindChild("Icon")->IsActive() ? part.FindChild("Icon")->Get<Sprite>()->Name() : "hidden";
    }

    InterfaceStage Stage;
};

TEST_F(BoundPartTest, MillionsAreAbbreviatedInEachLanguage) {
    Set(R"({"objects.item": {"cur": 12345678, "few": 345678}})");
    for (const auto& [language, shown] :
        {std::pair("de-DE", "12,3M 345.678"), {"fr-FR", "12,3M 345\u00A0678"}, {"en-US", "12.3M 345,678"}}) {
        Config::Inst().CURRENT_CULTURE = &FindCulture(language);
        std::string texts;
        for (const char* source : {"[cur:,]", "[few:,]"})
            texts += (texts.empty() ? "" : " ")
                + Load(R"({"is": "Label"}, {"is": "AmountLabel", "SourceText": ")" + std::string(source) + "\"}")
                      .Get<Label>()
                      ->Text();
        EXPECT_EQ(texts, shown);
    }
}

TEST_F(BoundPartTest, ItemsShowTheIconsOfTheirCategories) {
    Set(R"({"categories": {"Gun": {"name": "Guns", "image": "icon.gun"}, "Laser": {"name": "Lasers", "image": "icon.laser"}, "BlueprintFull": {"name": "Plans", "image": "icon.plan"},
        "Persistent_Hull": {"name": "Kept", "image": "icon.kept"}, "Half": {"image": "icon.half"}}})");

    const struct {
        const char* Item;
        const char* Icon;
    } ROWS[] = {
        {R"({"type": {"tag": "Gun"}})", "icon.gun"},
        {R"({"type": {"tag": "Gun", "invCategory": "Laser"}})", "icon.laser"},
        {R"({"type": {"tag": "Gun", "invCategory": "Half"}})", "icon.gun"},
        {R"({"tag": "Blueprint", "cur": 1, "type": {"tag": "Gun", "invCategory": "Gun"}})", "icon.plan"},
        {R"({"isPersistent": 1, "filter": "Equipment", "type": {"tag": "Gun", "invCategory": "Gun"}})", "icon.kept"},
        {R"({"filter": "aComponent", "type": {"tag": "Other"}})", "ui_icons_feed_base"},
        {R"({"type": {"tag": "Other"}})", "hidden"},
        {R"({"name": "x"})", "hidden"},
    };

    for (const auto& row : ROWS) {
        Context::Root().ClearData("objects");
        Set(std::string(R"({"objects.item": )") + row.Item + "}");
        EXPECT_EQ(
            Icon(Load(
                R"({"is": "ContextCategoryBindComponent", "IconSprite": "#Icon", "LabelComponent": "#Text", "DisableIfEmpty": true})")),
            row.Icon)
            << row.Item;
    }
}

}  // namespace qd
