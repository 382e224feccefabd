#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Platform/Templates/TemplateEvent.h"
#include "Platform/Templates/TemplateReader.h"
#include "Tests/Support/CapturedConsole.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

class TextPart : public Component {
    DESCRIBED(TextPart, Component)
    FIELD(std::string, m_Text) = "?";
    FIELD(int, m_Size) = 12;
    DESCRIBED_END
public:
    const std::string& Text() const { return m_Text; }

    int Size() const { return m_Size; }
};

class PressPart : public Component {
    DESCRIBED(PressPart, Component)
    FIELD(TemplateEvent, m_OnPress);
    REQUIRED_FIELD(WeakRef<TextPart>, m_Caption);
    DESCRIBED_END
public:
    void Press(const Value& value) { m_OnPress.Raise(value); }

    std::string Caption() const { return m_Caption->Text(); }
};

class RowPart : public Component {
    DESCRIBED(RowPart, Component)
    FIELD(WeakRef<TextPart>, m_TitleLabel);
    FIELD(WeakRef<SceneObject>, mIcon);
    FIELD(std::vector<WeakRef<SceneObject>>, Targets);
    FIELD(WeakRef<PressPart>, m_Button);
    FIELD(TemplateRef, m_RowTemplate);
    METHOD(OnPressed);
    METHOD(OnCounted);
    DESCRIBED_END
public:
    void OnPressed() { Heard += "pressed "; }

    void OnCounted(int count) { Heard += ToText(count) + " "; }

    std::string Summary() const {
        std::string text = m_TitleLabel ? m_TitleLabel->Object().Path() + "=" + m_TitleLabel->Text() : "no title";
        text += mIcon ? ", " + mIcon->Path() : ", no icon";
        for (const auto& target : Targets) text += ", " + target->Path();
        return text;
    }

    PressPart& Button() const { return *m_Button; }

    const TemplateRef& Row() const { return m_RowTemplate; }

    std::string Heard;
};
DESCRIBE(TextPart)
DESCRIBE(PressPart)
DESCRIBE(RowPart)

class TemplateTest : public testing::Test {
protected:
    TemplateTest() {
        Write("Parts/Button",
            R"({"id": "Button", "params": {"text": "#Caption:TextPart.m_Text", "press": "#root:PressPart.m_OnPress"},
            "components": [{"is": "PressPart"}],
            "children": [{"id": "Caption", "components": [{"is": "TextPart"}]}]})");
    }

    ~TemplateTest() override {
        Template::ForgetAll();
        Assets::SetFolder("");
        std::filesystem::remove_all(mFolder);
    }

    void Write(const std::string& path, std::string_view text) {
        EXPECT_TRUE(WriteFile(mFolder + "/" + path + ".template", text));
        Assets::SetFolder(mFolder);
        Template::ForgetAll();
    }

    const std::string mFolder = testing::TempDir() + "templates" + std::to_string(getpid());
    CapturedConsole mConsole;
    World mWorld;
};

TEST_F(TemplateTest, CreatesObjectsWithReferencesToEachOther) {
    Write("UIAssets/Row", R"({
        "id": "Row", "pos": [1, 2], "layer": 5,
        "components": [{"is": "RowPart", "Targets": ["#Buttons", "#Buttons/Caption"], "m_RowTemplate": "@UIAssets/Row"}],
        "children": [
            {"id": "TitleLabel", "components": [{"is": "TextPart", "m_Text": "Repairs"}]},
            {"id": "Icon", "active": false, "scale": 2},
            {"id": "Buttons", "children": [
                {"id": "Button", "use": "@Parts/Button", "tag": "ok", "with": {"text": "OK", "press": ["#root.OnPressed", ["#root.OnCounted", 7], "#root.OnCounted"]}}]}
        ]})");
    const Template* found = Template::Find("@Assets/UIAssets/Templates/row.template");
    ASSERT_TRUE(found) << mConsole.Lines();
    auto parent = New<SceneObject>("Top");
    SceneObject& first = found->Instantiate(parent.Get());
    auto& row = *first.Get<RowPart>();
    EXPECT_EQ(row.Summary(),
        "Top/Row(Clone)/TitleLabel=Repairs, Top/Row(Clone)/Icon, Top/Row(Clone)/Buttons, Top/Row(Clone)/Buttons/Button/Caption");
    EXPECT_EQ(row.Button().Caption(), "OK");
    row.Button().Press(3);
    EXPECT_EQ(row.Heard, "pressed 7 3 ");
    EXPECT_TRUE(first.LocalPosition() == Vector3(1, 2, 0) && first.Children()[0]->Layer() == 5
        && row.Button().Object().Tag() == "ok");
    SceneObject* next = row.Row().Instantiate(&first);
    ASSERT_TRUE(next);
    EXPECT_EQ(next->Path(), "Top/Row(Clone)/Row(Clone)");
    next->Get<RowPart>()->Button().Press(4);
    EXPECT_EQ(row.Heard, "pressed 7 3 ");  // the copy's handler leads to the copy itself
    EXPECT_EQ(mConsole.Lines(), "");
}

TEST_F(TemplateTest, PutsChildrenIntoTheInsideNodeOfTheUsedTemplate) {
    Write("Parts/Box",
        R"({"id": "Box", "inside": "#Content", "children": [{"id": "Frame", "children": [{"id": "Content"}]}]})");
    Write("Parts/Window", R"({"id": "Window", "use": "@Parts/Box"})");
    Write("Dialog", R"({"children": [{"use": "@Parts/Window", "children": [{"id": "Text"}]}]})");
    const Template* dialog = Template::Find("Dialog");
    ASSERT_TRUE(dialog);
    EXPECT_TRUE(
        dialog->Root().FindChild("Box/Frame/Content/Text") || dialog->Root().FindChild("Window/Frame/Content/Text"));
    EXPECT_EQ(mConsole.Lines(), "");
}

TEST_F(TemplateTest, ReportsMistakesWithTheirLine) {
    Write("Parts/Circle", R"({"use": "@Parts/Circle"})");

    const struct {
        const char* Name;
        const char* Json;
        const char* Problem;
    } ROWS[] = {
        {"key", "{\n\"ide\": 1}", R"(2: expected a key of a node instead of "ide", got 1)"},
        {"not a node", R"({"children": [3]})", "1: expected a node, got 3"},
        {"class", R"({"components": [{"is": "Texxt"}]})",
            R"(1: expected a described component instead of Texxt, got {"is":"Texxt"})"},
        {"class that is no component", R"({"components": [{"is": "SceneObject"}]})",
            R"(1: expected a described component instead of SceneObject, got {"is":"SceneObject"})"},
        {"field", "{\"id\": \"a\", // a comment\n\"components\": [\n{\"is\": \"TextPart\",\n\n\"m_Txt\": \"x\"}]}",
            R"(5: a TextPart.m_Txt: expected a field of TextPart, got "x")"},
        {"type", "{\"components\": [{\"is\": \"TextPart\", \"m_Size\":\n1.5\n}]}",
            "2: Item TextPart.m_Size: expected a whole number, got 1.5"},
        {"dangling", R"({"components": [{"is": "RowPart", "mIcon": "#gone"}]})",
            R"(1: Item RowPart.mIcon: expected the name of an object, got "#gone")"},
        {"wrong class", R"({"components": [{"is": "RowPart", "m_TitleLabel": "#root"}]})",
            R"(1: Item RowPart.m_TitleLabel: expected TextPart, got "#root")"},
        {"two of a name",
            R"({"children": [{"id": "a"}, {"id": "a"}], "components": [{"is": "RowPart", "Targets": ["#a"]}]})",
            R"(1: Item RowPart.Targets[0]: expected the name of an object, got "#a")"},
        {"method",
            R"({"components": [{"is": "RowPart"}, {"is": "TextPart"}, {"is": "PressPart", "m_OnPress": "#root.OnGone"}]})",
            R"(1: Item PressPart.m_OnPress: expected a handler that is there, such as "#root.OnCloseClick", got "#root.OnGone")"},
        // clang-format off
        {"required", "{\"components\":\n[{\"is\": \"PressPart\"}]}", "2: Item PressPart.m_Caption: is required, and nothing fits"},
        {"parameter", R"({"use": "@Parts/Button", "with": {"txt": "x"}})", R"(1: expected a parameter of that template instead of "txt", got "x")"},
        {"its value", R"({"use": "@Parts/Button", "with": {"text": 1}})", "1: Caption TextPart.m_Text: expected a text, got 1"},
        {"template", R"({"use": "@Parts/Gone"})", R"(1: expected a template that is there, got "@Parts/Gone")"},
        {"a circle", R"({"use": "@Parts/Circle"})", ""},
        // clang-format on
        {"within a row", R"({"components": [{"is": "RowPart", "m_RowTemplate": {"ide": 1}}]})",
            R"(1: Item RowPart.m_RowTemplate: expected a key of a node instead of "ide", got 1)"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Json json;
        ASSERT_TRUE(ParseJson(row.Json, json));
        std::vector<std::string> problems;
        const Ref<Template> made = TemplateReader::BuildFile(json, row.Json, problems);
        EXPECT_EQ(problems, *row.Problem ? std::vector<std::string>{row.Problem} : std::vector<std::string>());
        made->Instantiate();  // a template with errors can still be used
    }
    EXPECT_EQ(mConsole.Lines(),
        mFolder + "/Parts/Circle.template:1: expected a template that is there, got \"@Parts/Circle\"\n");
}

TEST_F(TemplateTest, ListsLargePicturesForLoadingInTheBackground) {
    Write("Parts/Person", R"({"texture": {"Texture": "People/her.png"}, "children": [{"use": "@Parts/Person"}]})");
    std::string problem;
    const Ref<ZelObject> read = TEMPLATE_KIND.Read(
        R"({"texture": {"Texture": "Sky/far.jpg"}, "children": [{"sprite": "icon.lock"}, {"use": "@Parts/Person", "with": {"picture": "near.png"}}]})",
        problem);
    ASSERT_TRUE(read) << problem;
    std::vector<std::string> paths;
    for (const AssetNeed& need : TEMPLATE_KIND.ListNeeds(*read)) paths.push_back(need.Path);
    EXPECT_EQ(paths, (std::vector<std::string>{"Sky/far.jpg", "near.png", "People/her.png"}));
}

// Keys such as another folder could define. "fontSize" needs the component that "caption" creates, in whatever order
// they are written.
static const TemplateKey CAPTION("caption",
    [](TemplateReader& reader, SceneObject& object, const Json& json) { reader.Add<TextPart>(object, json); });
static const TemplateKey FONT_SIZE(
    "fontSize",
    [](TemplateReader& reader, SceneObject& object, const Json& json) {
        reader.Set(*object.Get<TextPart>(), "m_Size", json);
    },
    KeyOrder::LAST);
static const TemplateKey EVERY_NODE(
    "",
    [](TemplateReader&, SceneObject& object, const Json& node) {
        if (node.contains("caption")) object.SetTag(object.Get<TextPart>() ? "made" : "not yet");
    },
    KeyOrder::LAST);

TEST_F(TemplateTest, UsesKeysThatOtherFoldersDefine) {
    Write("Title", R"({"fontSize": 30, "caption": {"m_Text": "Repairs"}})");
    const Template* title = Template::Find("Title");
    ASSERT_TRUE(title);
    SceneObject& object = title->Instantiate();
    EXPECT_EQ(object.Get<TextPart>()->Text() + " " + ToText(object.Get<TextPart>()->Size()) + " " + object.Tag(),
        "Repairs 30 made");
    EXPECT_EQ(mConsole.Lines(), "");
}

class PricesRecord : public ZelObject {
    DESCRIBED(PricesRecord, ZelObject)
    FIELD(std::vector<int>, Prices);
    DESCRIBED_END
public:
    size_t Count() const { return Prices.size(); }
};

class ShopPart : public Component {
    DESCRIBED(ShopPart, Component)
    FIELD(Ref<PricesRecord>, m_Prices);
    FIELD(Ref<PressPart>, m_Look);
    DESCRIBED_END
public:
    std::string Summary() const { return ToText(m_Prices->Count()) + " prices, " + m_Look->Caption(); }
};
DESCRIBE(PricesRecord)
DESCRIBE(ShopPart)

TEST_F(TemplateTest, FieldsCanReferToRecordsInOtherFiles) {
    EXPECT_TRUE(
        WriteFile(mFolder + "/Data/Prices.asset", "{\"is\": \"PricesRecord\", \"Prices\": [1, 2, 3],\n\"Price\": 4}"));
    Write("Shop", R"({"components": [{"is": "ShopPart", "m_Prices": "@Data/Prices", "m_Look": "@Parts/Button"}]})");
    const Template* shop = Template::Find("Shop");
    ASSERT_TRUE(shop);
    EXPECT_EQ(shop->Instantiate().Get<ShopPart>()->Summary(), "3 prices, ?");
    EXPECT_EQ(mConsole.Lines(),
        mFolder + "/Data/Prices.asset:2: PricesRecord.Price: expected a field of PricesRecord, got 4\n");
}

TEST_F(TemplateTest, ForgetsUnusedTemplatesButKeepsReferencedOnes) {
    Write("Words", R"({"components": [{"is": "TextPart", "m_Text": "hull"}]})");
    Write("Show", R"({"components": [{"is": "PressPart", "m_Caption": "@Words"}]})");
    const WeakRef<const Template> own = Template::Find("Show");
    const auto& shown = *own->Instantiate().Get<PressPart>();
    Template::ForgetUnused();
    EndFrame();
    EXPECT_FALSE(own);
    EXPECT_EQ(shown.Caption(), "hull") << "what is in the scene goes on";
}

TEST(TemplatePath, IsTheSameForAllSpellingsOfAPath) {
    const struct {
        const char* Path;
        const char* Plain;
    } ROWS[] = {
        {"UIAssets/Chat/Templates/ChatTray.template", "uiassets/chat/chattray"},
        {"Assets/UIAssets/Chat/Prefabs/ChatTray.prefab", "uiassets/chat/chattray"},
        {"@UIAssets\\Chat/ChatTray", "uiassets/chat/chattray"},
        {"GameAssets/UI/Assets/Row.v2.template", "gameassets/ui/assets/row.v2"},
        {"Templates", "templates"},
        {"", ""},
    };

    for (const auto& row : ROWS) EXPECT_EQ(TemplatePath(row.Path), row.Plain);
}

}  // namespace qd
