/*
 * Tests the content builder on small folders made for the purpose, and then the game's own content
 * in CONTENT_FOLDER. The first tests Put sources into "in", build them and compare problems,
 * counts and output. GameContentTest points the singletons for configuration and data at the real
 * content, and its tests read files, templates, texts, settings and sounds through the game's
 * classes. They fill shared state such as templates, the root context and singletons, so many end
 * by clearing what they filled; the fixture resets assets, data and configuration.
 */
#include "Content/Tool/ContentBuilder.h"
#include "Content/Tool/Pictures.h"
#include "Content/Tool/TemplateChecks.h"
#include "Game/Data/GameState.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/IAudioPropertyProvider.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/Workers.h"
#include "Platform/Device/Paths.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Scene/World.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Images/Image.h"
#include "Platform/Sound/AudioClip.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Depths.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Theme.h"
#include "Tests/Support/CapturedConsole.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/ContentUser.h"
#include "Tests/Support/HttpsServer.h"
#include "Tests/Support/InterfaceStage.h"
#include "Tests/Support/PictureScene.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <regex>
#include <set>

namespace qd {

namespace fs = std::filesystem;

// Gives each test a folder with the process id in its name, so that runs side by side don't meet,
// and deletes it afterwards. The thread that constructs the test is made the main thread.
struct ContentTest : testing::Test {
    ContentTest() { MainThread::SetHere(); }

    ~ContentTest() override { fs::remove_all(mFolder); }

    std::string In(const std::string& name) const { return mFolder + "/" + name; }

    void Put(const std::string& name, const std::string& text) const { EXPECT_TRUE(WriteFile(In(name), text)); }

    // An unreadable file comes back as "nothing", which differs from an empty file.
    std::string Got(const std::string& name) const {
        std::string bytes;
        return ReadFile(In(name), bytes) ? bytes : "nothing";
    }

    const std::string mFolder = testing::TempDir() + "contentbuild" + std::to_string(getpid());
};

TEST_F(ContentTest, MakesWhatHasChanged) {
    Put("in/Theme.json", R"({"colors": {"accent": "#4CC4F2FF"}})");
    Put("in/UIAssets/Sprites/dot.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="3" height="2"><rect width="3" height="2" fill="{accent}" fill-opacity="0.5"/></svg>)");
    // The drawing is filled in once for each entry of "pictures", so one family gives small.png
    // and large.png, 2 and 5 pixels wide.
    Put("in/stars.family",
        R"({"drawing": ["<svg xmlns='http://www.w3.org/2000/svg' width='{size}' height='2'>", "<rect width='9' height='9' fill='{accent}'/></svg>"],
        "pictures": {"small": {"size": 2}, "large": {"size": 5}}})");
    Put("in/beep.json", R"({"a": 1})");
    Put("in/README.md", "for readers");
    // A key with a star is repeated for each name in "for", here as xTab and yTab; the plain key z
    // appears once.
    Put("in/config/a.txt", R"({"for": ["x", "y"], "*Tab": {"type": "bool"}, "z": 1})");
    ContentBuilder builder(In("in"));
    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    EXPECT_EQ(builder.Made(), 6);
    Image dot;
    ASSERT_TRUE(ReadImage(Got("out/UIAssets/Sprites/dot.png"), dot));
    EXPECT_EQ(dot.Width * 10 + dot.Height, 32);
    EXPECT_NEAR(dot.At(1, 1)[0], 0x4C, 1);
    // Half of 255 is 127.5, which leaves the rounding open.
    EXPECT_NEAR(dot.At(1, 1)[3], 128, 1);
    Image large;
    ASSERT_TRUE(ReadImage(Got("out/large.png"), large));
    EXPECT_EQ(large.Width, 5);
    EXPECT_NE(
        Got("out/descriptors/config/config_.bytes").find(R"({"xTab":{"type":"bool"},"yTab":{"type":"bool"},"z":1})"),
        std::string::npos);
    EXPECT_FALSE(fs::exists(In("out/README.md")));

    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    EXPECT_EQ(builder.Made(), 0);
    fs::remove(In("in/UIAssets/Sprites/dot.svg"));
    // Two files that can't be parsed and one that can, but lacks all that a family needs.
    Put("in/beep.json", "{");
    Put("in/bad.template", "{");
    Put("in/stars.family", "{}");
    const auto problems = builder.Build(In("out"));
    ASSERT_EQ(problems.size(), 3u);
    EXPECT_TRUE(problems[0].starts_with("bad.template: ") && problems[1].starts_with("beep.json: ")
        && problems[2].starts_with("stars.family: "));
    EXPECT_EQ(Got("out/beep.json"), R"({"a": 1})");  // the last good one stays
    EXPECT_FALSE(fs::exists(In("out/UIAssets/Sprites/dot.png")));
    EXPECT_EQ(builder.Build(In("out")).size(), 3u);  // and is told again
}

TEST_F(ContentTest, TellsMistakesInTemplates) {
    Put("in/text/en_US.json", R"({"ok": "OK"})");
    Put("in/text/boot/en_US.json", R"({"pre_ok": "OK"})");
    Put("in/Parts/Row.template", R"({"id": "Row"})");
    // Has to pass without a report, though "state_[state]" is only complete when the game knows
    // the state.
    Put("in/Good.template",
        R"({"id": "Good", "label": {"Text": "[/s.ok:U] [/s.state_[state]]"}, "children": [{"use": "@Parts/Row"}]})");
    Put("in/Row.template",
        "{\n\"components\": [{\"is\": \"DynamicZelTableComponent\", \"TableItemTemplate\": \"@Parts/TableRow\"}]}");
    Put("in/Text.template",
        "{\n\n\"label\": {\"Text\": \"[/s.no]\"}, \"components\": [{\"is\": \"LocalizedText\", \"Key\": \"pre_no\"}]}");
    Put("in/Handler.template", R"({"components": [{"is": "Button", "m_OnClick": "#root.OnNoClick"}]})");
    Put("in/UI/Templates/Lost.template", R"({"id": "Lost"})");
    Put("in/Color.template",
        R"({"components": [{"is": "ContextConditionalColorComponent", "Conditions": [{"ContextValue1": "[a]==[b]", "Condition": "CompiledCondition", "Value": "#FFFFFF"}]}]})");
    ContentBuilder builder(In("in"));
    // None of these mistakes stops the build; CheckTemplates finds them afterwards from the
    // sources and the output.
    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    std::string all;
    for (const std::string& problem : CheckTemplates(In("in"), In("out"))) all += problem + "\n";
    for (const char* expected :
        {"UI/Templates/Lost.template: paths leave out", "Row.template:2: there is no template @Parts/TableRow",
            "Text.template:3: there is no text \"no\"", "Text.template:3: there is no text \"pre_no\"", "OnNoClick",
            "Color.template:1: there is no condition \"[a]==[b]\""})
        EXPECT_NE(all.find(expected), std::string::npos) << expected << " isn't in\n" << all;
    EXPECT_EQ(all.find("Good"), std::string::npos) << all;
    EXPECT_EQ(std::ranges::count(all, '\n'), 6) << all;
    // Assets has one folder for the whole process, and the fixture is about to delete this test's
    // files.
    Assets::SetFolder("");
}

TEST_F(ContentTest, TellsEffectsThatShowNothing) {
    // Both pictures exist, but only glow lies in the atlas of effects.
    Put("out/data/atlasmanifest.txt", "atlases/fxsystem/fxsystem.asset:glow\natlases/ground/ground.asset:deck\n");
    const std::string good = R"({"Type": "Sprite", "Url": "glow", "SpriteData": {"Keyframes": [{}]}})";
    // The first piece ends within the quotes of the name, and the last closes them and two
    // objects.
    const auto child = [](std::string_view name) {
        return R"({"Type": "FxObject", "FxObjectData": {"FxObjectName": ")" + std::string(name) + "\"}}";
    };

    // Time and Events are pasted into the JSON as they are. ring/a and ring/b make each other and
    // are both reported; good starts the same ring from outside and isn't.
    const struct {
        std::string Name, Time, Events;
    } EFFECTS[] = {{"good", "1", good + "," + child("fxsystem/ring/a")}, {"ring/a", "1", child("ring/b")},
        {"ring/b", "1", child("ring/a")}, {"short", "0", good}, {"empty", "1", ""},
        {"still", "1", R"({"Type": "Sprite", "Url": "glow"})"}, {"unseen", "1", R"({"Type": "Trail", "Url": "deck"})"},
        {"lost", "1", child("nobody")}};

    for (const auto& effect : EFFECTS)
        Put("out/GameAssets/FX/" + effect.Name + ".template",
            R"({"components": [{"is": "FxParams", "Params": {"EventsTime": )" + effect.Time + R"(, "Events": [)"
                + effect.Events + "]}}]}");
    std::string all;
    // The 14 characters are "GameAssets/FX/".
    for (const std::string& problem : CheckEffects(In("out"))) all += problem.substr(14) + "\n";
    // Compared as a whole, so a further problem or another order fails as well.
    EXPECT_EQ(all,
        "empty.template: it has no events, so it shows nothing\nlost.template: there is no effect nobody\nring/a.template: it makes itself without end\n"
        "ring/b.template: it makes itself without end\nshort.template: it lives for no time: \"EventsTime\"\nstill.template: a sprite has no keyframes\n"
        "unseen.template: no atlas of effects has the picture \"deck\"\n");
}

TEST_F(ContentTest, TellsMistakesInFamilies) {
    Put("in/Drawn/fxsystem/glow.svg",
        "<svg xmlns='http://www.w3.org/2000/svg' width='4' height='4'><rect width='4' height='4'/></svg>");
    const std::string good =
        R"({"Type": "Sprite", "Url": "glow", "SpriteData": {"ViewportName": "fxst5add", "Keyframes": [{"Size": [1, 1]}]}})";
    const std::string light = R"({"Type": "Light", "LightData": {"Components": [{"Name": "position_object"}]}})";

    // The first row is the unchanged family, which must give no problem; each other row makes one
    // mistake, either through Params or by putting To in place of From.
    const struct {
        std::string Events, Params, From, To, Told;
    } ROWS[] = {
        {good, "", "", "", ""},
        {good, R"("Curvatura": 1, )", "", "", "Curvatura"},
        {good, "", "fxst5add", "fxst9", "there is no layer \"fxst9\""},
        {good, "", "\"glow\"", "\"glwo\"", "no atlas of effects has the picture \"glwo\""},
        {good + "," + light, "", "position_object", "position_objekt", "position_objekt"},
        {good + "," + light, "", "\"Name\"", "\"intensitie\": 1, \"Name\"", "intensitie"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Told);
        std::string events = row.Events;
        // Every From that isn't empty must occur in the events, or replace throws. The quotes
        // around "Name" keep it from matching the end of "ViewportName".
        if (!row.From.empty()) events.replace(events.find(row.From), row.From.size(), row.To);
        // One name in the family gives one template, GameAssets/FX/shots/a.template.
        Put("in/GameAssets/FX/shots.family",
            R"({"names": ["shots/a"], "record": {"components": [{"is": "FxParams", "Params": {)" + row.Params
                + R"("EventsTime": 1, "Events": [)" + events + "]}}]}}");
        const std::vector<std::string> problems = ContentBuilder(In("in")).BuildAndCheck(In("out"));
        ASSERT_EQ(problems.size(), row.Told.empty() ? 0u : 1u) << (problems.empty() ? "" : problems[0]);
        if (problems.empty()) continue;
        EXPECT_TRUE(problems[0].starts_with("GameAssets/FX/shots.family: GameAssets/FX/shots/a.template:"))
            << problems[0];
        EXPECT_NE(problems[0].find(row.Told), std::string::npos) << problems[0];
    }
    Assets::SetFolder("");
}

TEST_F(ContentTest, DrawsScenesOnce) {
    Put("in/Pictures/shared.inc", "#declare Half = 1;\n#macro Unused(A)\n  box { A }\n#end\n");
    // The view is 4 units across and 64 pixels wide, 16 pixels for a unit. The ball's middle is 1
    // unit left of and above the scene's; its radius is .5 at level 2, or 8 pixels.
    Put("in/Pictures/ball.pov", R"(#version 3.7;
#include "shared.inc"
global_settings { assumed_gamma 1 }
camera { orthographic location -z * 5 direction z right x * 4 up y * 4 }
sphere { <-Half, 1, 0>, LEVEL * .25 pigment { rgb <SHADE, 0, 0> } finish { emission .25 diffuse 0 } })");
    // {level} runs up to "levels", so the first pattern gives red_1 and red_2, and the second,
    // with its level fixed, a single icon.
    Put("in/Pictures/pictures.json",
        R"([{"scenes": {"red": {"scene": "ball", "SHADE": 0.5}}, "values": {"size": 64, "levels": 2},
        "pictures": {"Drawn/things/{name}_{level}": {}, "UIAssets/Sprites/{name}": {"level": 2, "fit": 8}}}])");
    ASSERT_EQ(setenv("CCACHE_DIR", In("cache").c_str(), 1), 0);
    ContentBuilder builder(In("in"));
    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    EXPECT_EQ(builder.Made(), 7);  // with an atlas, its small copy, what lies where, and the list
    Image large, icon;
    ASSERT_TRUE(
        ReadImage(Got("out/Drawn/things/red_2.png"), large) && ReadImage(Got("out/UIAssets/Sprites/red.png"), icon));
    EXPECT_NEAR(large.Width, 17, 3);  // what is seen of it, with its glow
    EXPECT_EQ(icon.Width * 10 + icon.Height, 88);
    EXPECT_GT(icon.At(4, 4)[0], 150);
    EXPECT_LT(icon.At(4, 4)[1], 60);
    const auto spot = HotSpotOf(Got("out/Drawn/things/red_2.png"));
    ASSERT_TRUE(spot);  // the middle of the scene, right of and below the ball
    // The ball's edge is 16 - 8 = 8 pixels from the left and the top of the scene, whose middle is
    // at 32: 24 remain.
    EXPECT_NEAR(spot->X, 24, 2);
    EXPECT_NEAR(spot->Y, 24, 2);

    const std::string path = getenv("PATH");  // another clone needs no renderer, and gets the same bytes
    setenv("PATH", "/nowhere", 1);
    EXPECT_EQ(builder.Build(In("other")), std::vector<std::string>());
    EXPECT_EQ(Got("other/Drawn/things/red_1.png"), Got("out/Drawn/things/red_1.png"));
    // The ball reads only Half, which keeps its value; the macro isn't called and More isn't used.
    Put("in/Pictures/shared.inc",
        "#declare Half = 1;      // a comment\n#macro Unused(A, B)\n  box { A, B }\n#end\n#declare More = 7;\n");
    EXPECT_EQ(builder.Build(In("other")), std::vector<std::string>()) << "nothing that is seen";
    Put("in/Pictures/shared.inc", "#declare More = .9;  #declare Half = More;\n");
    EXPECT_EQ(builder.Build(In("other")).size(), 3u);  // but this has to be drawn
    setenv("PATH", path.c_str(), 1);
    Put("in/Pictures/ball.pov", "sphere {");
    const auto problems = builder.Build(In("other"));
    ASSERT_FALSE(problems.empty());
    EXPECT_NE(problems[0].find("ball.pov, \"sphere {\": Parse Error"), std::string::npos) << problems[0];
    unsetenv("CCACHE_DIR");
}

TEST_F(ContentTest, PacksAtlases) {
    // The rectangle covers more than the picture, so that each one is a single color up to the
    // edge.
    const auto put = [&](const std::string& name, int width, int height, const std::string& color) {
        Put("in/Drawn/" + name + ".svg",
            FillPlaceholders(
                "<svg xmlns='http://www.w3.org/2000/svg' width='{0}' height='{1}'><rect width='99' height='99' fill='{2}'/></svg>",
                width, height, color));
    };
    put("things/red", 6, 5, "#FF0000");
    // The number after @ is that of a frame: both files make one picture, gun.
    put("things/gun@00", 3, 9, "#00FF00");
    put("things/gun@01", 4, 2, "#0000FF");
    put("strokes/line", 16, 2, "#FFFFFF");
    put("strokes/dash", 16, 3, "#FFFF00");
    ContentBuilder builder(In("in"));
    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    EXPECT_EQ(Got("out/data/atlasmanifest.txt"),
        "atlases/strokes/strokes.asset:dash\natlases/strokes/strokes.asset:line\natlases/things/things.asset:gun\natlases/things/things.asset:red\n");
    // pixels from the frame's upper left
    const auto colorAt = [&](const std::string& atlas, size_t key, size_t frame, float x, float y) {
        Json record;
        Image page;
        // EXPECT rather than ASSERT, which returns no value and so doesn't compile in a lambda
        // that returns one. The page may be a .png or a .jpg.
        EXPECT_TRUE(ParseJson(Got("out/atlases/" + atlas + "/" + atlas + ".asset"), record)
            && (ReadImage(Got("out/atlases/" + atlas + "/" + atlas + ".png"), page)
                || ReadImage(Got("out/atlases/" + atlas + "/" + atlas + ".jpg"), page)));
        EXPECT_EQ(record["Size"][0].get<int>(), page.Width);
        const Json& info = record["Frames"][key]["FrameInfo"][frame];
        // Umin and Vmin are parts of the page's size. The added 0.5 makes the cut to int round, so
        // 11.999 gives 12.
        const uint8_t* pixel = page.At(int(info["Umin"].get<float>() * float(page.Width) + x + 0.5f),
            int(info["Vmin"].get<float>() * float(page.Height) + y + 0.5f));
        // One digit each for red, green and blue: 110 is yellow, 111 white. Limits instead of
        // exact values allow for the losses of a .jpg.
        return (pixel[0] > 200) * 100 + (pixel[1] > 200) * 10 + (pixel[2] > 200);
    };
    EXPECT_EQ(colorAt("things", 1, 0, 0, 0), 100);
    EXPECT_EQ(colorAt("things", 1, 0, 9, 8), 100);  // edges repeat four times around it
    EXPECT_EQ(colorAt("things", 0, 0, 2, 8), 10);
    // -4 is the outermost pixel of the border, above and to the left of the frame.
    EXPECT_EQ(colorAt("things", 0, 1, -4, -4), 1);
    EXPECT_EQ(colorAt("strokes", 0, 0, 15, 2), 110);
    EXPECT_EQ(colorAt("strokes", 1, 0, 0, 5), 111);
    EXPECT_NE(Got("out/atlases/strokes/strokes.asset").find(R"("RepeatsSideways":true)"), std::string::npos);

    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    EXPECT_EQ(builder.Made(), 0);
    fs::remove_all(In("in/Drawn/strokes"));
    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    EXPECT_FALSE(fs::exists(In("out/atlases/strokes/strokes.asset")));
    EXPECT_EQ(Got("out/data/atlasmanifest.txt"), "atlases/things/things.asset:gun\natlases/things/things.asset:red\n");
}

// ---- The game's own content ----

static const std::string CONTENT_FOLDER = Paths::Program() + "/Content";

// Reads the real content: Config and DataManager start afresh, and the folder of assets is set
// before DataManager::Init. The captures are members, so they begin before the constructor's body
// and are there when Init runs.
struct GameContentTest : ContentTest {
    GameContentTest() {
        Config::RecreateSingleton();
        DataManager::RecreateSingleton();
        Config::Inst().WAIT_FOR_CDN_PATH = false;
        Assets::SetFolder(CONTENT_FOLDER);
        Theme::Forget();  // of what another test has made
        DataManager::Inst().Init("Content");
    }

    ~GameContentTest() override {
        Assets::SetFolder("");
        DataManager::RecreateSingleton();
        Config::RecreateSingleton();
    }

    // Fills a new GameState from its pack and the schemas that go with it. A file that is missing
    // or isn't a BytesAsset is passed on as an empty string. Tests hold the returned Ref while
    // they read the root context.
    static Ref<GameState> ReadDefinitions() {
        const auto load = [](const char* file) {
            const Ref<ZelObject> asset = DataManager::Inst().LoadFromResourcesImmediately(file);
            const auto* bytes = dynamic_cast<BytesAsset*>(asset.Get());
            return bytes ? bytes->Bytes : std::string();
        };
        auto state = New<GameState>();
        EXPECT_TRUE(state->ReadPack(load("descriptors/gamestate_en_US/gamestate_en_US_.bytes"),
            load("descriptors/gamestate_en_US/schemas.bytes")));
        return state;
    }

    // Drops each change to a setting, as no server is there to keep it.
    struct NoServer : IClientSettingsComms {
        void ChangeClientSetting(std::string_view, std::string_view) override {}
    };

    CapturedLog Log;
    CapturedConsole mConsole;
};

// A picture stored as .jpg is asked for as .png: "a/b.jpg" turns into "a/b.png", and other paths
// stay as they are.
static std::string AskedFor(const std::string& path) {
    return path.ends_with(".jpg") ? path.substr(0, path.size() - 4) + ".png" : path;
}

TEST_F(GameContentTest, EveryFileIsRead) {
    World world;  // models have places
    for (const auto& entry : fs::recursive_directory_iterator(CONTENT_FOLDER)) {
        // Assets go by their path below the content folder, with forward slashes on each platform.
        const std::string path = entry.path().lexically_relative(CONTENT_FOLDER).generic_string();
        if (!entry.is_regular_file() || path == ".built" || ContentAddress::GetResourceType(path) == ResourceType::Text)
            continue;
        if (path.ends_with(".template")) EXPECT_TRUE(Template::Find(path)) << path;
        else EXPECT_TRUE(DataManager::Inst().LoadFromResourcesImmediately(AskedFor(path))) << path;
    }
    // A file can load and still be complained about, so the console has to be empty too.
    EXPECT_EQ(mConsole.Lines(), "");
    // Templates are kept beyond a single test, so they are forgotten here.
    Template::ForgetAll();
}

// A panel of its own, or a place inside the list, brings such a widget to the front.
TEST_F(GameContentTest, NothingLiesBehindAList) {
    {
        // Tests the check itself first: the sprite has depth 9 and the list only 1, but the list
        // has its own panel and the sprite lies in the outer one, so it has to be found hidden.
        InterfaceStage stage;
        const SceneObject& top = stage.Load(R"({"size": [100, 100], "panel": {}, "children": [
            {"size": [50, 50], "panel": {}, "depth": 1}, {"size": [50, 50], "sprite": {"Name": "white"}, "depth": 9}]})");
        stage.Frame();
        EXPECT_EQ(FindHiddenWidgets(top).size(), 1u) << "what the others are looked at for";
    }
    for (const auto& entry : fs::recursive_directory_iterator(CONTENT_FOLDER)) {
        const std::string path = entry.path().lexically_relative(CONTENT_FOLDER).generic_string();
        if (!path.ends_with(".template") || path.ends_with("UIRoot.template")) continue;
        InterfaceStage stage;
        const SceneObject& top = Template::Find(path)->Instantiate(stage.Root.Get());
        // A second frame catches what a component puts off in the first.
        for (int i = 0; i < 2; ++i) stage.Frame();
        for (const std::string& hidden : FindHiddenWidgets(top)) ADD_FAILURE() << path << ": " << hidden;
    }
    Template::ForgetAll();
}

TEST_F(GameContentTest, HasItsTexts) {
    const Ref<GameState> state = ReadDefinitions();
    EXPECT_EQ(Context::Root().Process("[/s.ok:U] [/s.hull_category_carrier]"), "OK Carrier");
    for (std::string_view key : Context::Root().Get("s")->Keys()) {
        const std::string text = Context::Root().GetValueOrElse("s." + std::string(key), "");
        // A bracket that isn't closed would spoil a placeholder: "[time left" has one opening
        // bracket and no closing one.
        EXPECT_EQ(std::ranges::count(text, '['), std::ranges::count(text, ']')) << key;
        EXPECT_NO_THROW(Context::Root().Process(text)) << key;
    }
    // The root context is shared, so it is set up anew after the definitions have filled it.
    Context::Init();
}

// What dialogs ask for by an object's definition: sprites by name, and pictures in its folder. Ships have only sprites;
// fleets and places are shown by maps.
TEST_F(GameContentTest, HasThePicturesOfItsDefinitions) {
    const Ref<GameState> state = ReadDefinitions();
    // A set, so the list is sorted and a picture asked for twice by one object appears once.
    std::set<std::string> missing;
    int count = 0;
    for (const std::string_view id : Context::Root().Get("objects")->Keys()) {
        const Context* object = Context::Root().Exists("objects." + std::string(id));
        if (!object) continue;
        const auto look = [&](const std::string& file) {
            // ++count is above zero whenever it is tested, so each look is counted and then
            // checked.
            if (++count && !Assets::Has(file, TEXTURE_KIND)) missing.insert(std::string(id) + ": " + file);
        };
        for (const char* key : {"iconSprite", "blueprinticonSprite", "miniIconSprite"})
            if (const std::string sprite = object->GetValueOrElse(key, ""); !sprite.empty())
                look("UIAssets/Sprites/" + sprite + ".png");
        // For a plan the folder is that of the item it completes, and the picture there is
        // iconbp.png instead of icon.png.
        const bool isPlan = object->GetValueOrElse("tag", "") == "Blueprint";
        const std::string folder = object->GetValueOrElse(isPlan ? "completedItem.rootPath" : "rootPath", "");
        if (!folder.empty() && !folder.starts_with("ship/") && !folder.starts_with("Fleet/")
            && !folder.starts_with("meta/"))
            look("GameAssets/UIComponents/" + folder + (isPlan ? "/iconbp.png" : "/icon.png"));
    }
    // Without definitions the loop would find nothing missing, so it has to have looked more than
    // 300 times.
    EXPECT_GT(count, 300);
    // Joined into one text, so that a failure lists all missing pictures.
    EXPECT_EQ(fmt::format("{}", fmt::join(missing, "\n")), "");
    Context::Init();
}

TEST_F(GameContentTest, ComesThroughTheNetworkToo) {
    ASSERT_EQ(PublishContent(CONTENT_FOLDER, In("network")), "");
    HttpsServer server;
    HttpTransfer::SetRootCertificates(TlsServer::RootCertificate());
    // Got takes names from the test's folder, while the address begins below "network", so the
    // same file is made relative to two folders.
    for (const auto& entry : fs::recursive_directory_iterator(In("network")))
        if (entry.is_regular_file())
            server.Serve("/" + entry.path().lexically_relative(In("network")).generic_string(),
                Got(entry.path().lexically_relative(mFolder).generic_string()));
    // Nothing may come from the local content: the folder of assets is unset, the cache lies in
    // the test's own folder, and DataManager starts again before it gets the server's address.
    Assets::SetFolder("");
    Paths::Cache = In("cache");
    DataManager::RecreateSingleton();
    DataManager::Inst().Init(server.Url("/assets/bundles/apk_etc/"));

    auto user = New<ContentUser>();
    std::map<std::string, int> asked;  // by bundle: some of each are enough
    for (const auto& entry : fs::recursive_directory_iterator(CONTENT_FOLDER)) {
        const std::string path = entry.path().lexically_relative(CONTENT_FOLDER).generic_string();
        if (!entry.is_regular_file() || path == ".built" || path.ends_with("_.bytes") || path.starts_with("Drawn/"))
            continue;
        // Groups by the first two parts of the path: "a/b/c.png" counts for "a/b". If there is no
        // second slash, the whole path is its own group; without any slash npos + 1 wraps to 0 and
        // the search still finds none. The first 8 of a group are asked for.
        if (++asked[path.substr(0, path.find('/', path.find('/') + 1))] <= 8) user->Ask(AskedFor(path));
    }
    user->Ask("config/load/ProfanityChineseCfg.txt");  // from its pack
    EXPECT_TRUE(RunFramesUntil(
        [&] {
            // The downloads move on through Update, so it runs before each look at what is
            // pending.
            DataManager::Inst().Update();
            return !DataManager::Inst().PendingCount();
        },
        90))
        << "all pictures are read";
    EXPECT_EQ(user->Errors, 0) << Log.Lines();
    // Guards against a folder so empty that hardly anything was asked for.
    EXPECT_GT(asked.size(), 10u);
    // Paths::Cache is shared and names a folder that is about to be deleted.
    Paths::Cache.clear();
}

TEST_F(GameContentTest, KnowsWhichNamesAreFit) {
    ProfanityFilter::RecreateSingleton();
    const ProfanityFilter& filter = ProfanityFilter::Inst();
    // Set before Init, so that it is in force when the filter starts to load.
    Config::Inst().CHINESE_FILTERING = true;
    ProfanityFilter::Inst().Init();
    EXPECT_TRUE(RunFramesUntil([&] {
        DataManager::Inst().Update();
        return !DataManager::Inst().PendingCount();
    }));
    // A bad word inside a longer name such as Scunthorpe must not count, while in Chinese, which
    // is written without blanks, it must be found in the middle.
    for (const char* name : {"Captain Nemo", "Dr. Scunthorpe", "Éowyn 2", "老船长"})
        EXPECT_TRUE(filter.IsAcceptableBaseName(name)) << name;
    for (const char* name : {"Game Master", "two  blanks", "a bastard", "一个混蛋"})
        EXPECT_FALSE(filter.IsAcceptableBaseName(name)) << name;
    EXPECT_EQ(filter.ValidateNameCharacter("Nem", 'o'), U'o');
    EXPECT_TRUE(filter.IsBadAllianceTagInput('!', 'A'));
    EXPECT_FALSE(filter.IsBadAllianceTagInput(U'Ж', 'A'));
    // English words are still masked with the Chinese filter switched off; each of the 7 letters
    // gives one star.
    Config::Inst().CHINESE_FILTERING = false;
    EXPECT_EQ(filter.FilterMessage("What a bastard!", '*'), "What a *******!");
    EXPECT_EQ(Log.Lines().find("[ERROR]"), std::string::npos) << Log.Lines();
    ProfanityFilter::RecreateSingleton();
}

TEST_F(GameContentTest, HasEverySettingThatTheGameAsksFor) {
    ClientSettingsManager::RecreateSingleton();
    ClientSettingsManager& settings = ClientSettingsManager::Inst();
    NoServer server;
    settings.Init(
        server, "config/load/SavedSettingsCfg.txt", MultiStageCallback::Create("settings", Call::EmptyCall()));
    // Stands in for five frames of the game: the workers are waited for, and then what was posted
    // to the main thread is run, so a load that takes several steps can finish.
    for (int frame = 0; frame < 5; ++frame) {
        DataManager::Inst().Update();
        Workers::Finish();
        MainThread::RunPosted();
    }
    // The server sends no settings, so the values have to be there without it.
    settings.LoadServerSettingsFromJSON("{}");
    for (const char* key : {"interface.volume", "dialog.sfhullselec.hullScrPos", "dialog.itemselector.s_weap.catScrPos",
             "camera.baseZoom"}) {
        float value;
        EXPECT_TRUE(settings.TryGetSetting(key, value)) << key;
    }
    // The fallback differs from the expected value, so a missing setting can't pass.
    EXPECT_EQ(settings.GetSettingOrElse("dialog.missionHub.tab", ""), "tlc");
    EXPECT_TRUE(settings.GetSettingOrElse("base.enablecoinspendwarning", false));
    EXPECT_EQ(Log.Reports(), "");
    // The singleton is replaced while server, which was handed to Init, still exists.
    ClientSettingsManager::RecreateSingleton();
}

// It guards all dialogs: whatever a template names must be there.
TEST_F(GameContentTest, TemplatesAllFit) {
    const Ref<Window> window = OpenTestWindow(1024, 768);
    CapturedConsole console;
    World world;
    const auto renderer = New<SceneRenderer>(world);
    InterfaceRoot& root = InterfaceRoot::Open();
    int count = 0;
    for (const auto& file : fs::recursive_directory_iterator(CONTENT_FOLDER)) {
        if (file.path().extension() != ".template") continue;
        const std::string path = fs::relative(file.path(), CONTENT_FOLDER).string();
        SCOPED_TRACE(path);
        const Template* found = Template::Find(path);
        ASSERT_TRUE(found) << console.Lines();
        // UIRoot only has to be found; the others are also put below the open root.
        if (path == "UIAssets/UIRoot.template") continue;
        SceneObject& shown = AddChild(root.Object(), *found);
        // One frame lets the components run, and the object is removed at once so that no two
        // templates meet.
        world.RunFrame();
        shown.DestroyNow();
        EXPECT_EQ(console.Lines(), "");
        ++count;
    }
    EXPECT_GT(count, 10);
    Template::ForgetAll();
}

TEST_F(GameContentTest, ButtonsTakeTheirLooksFromTheTheme) {
    World world;
    SceneObject& object = Template::Find("UIAssets/GenericComponents/RedButton")->Instantiate();
    auto& button = *object.Get<MultiStateButton>();
    // A reference, so it shows each new name without asking the sprite again.
    const std::string& look = object.Get<Sprite>()->Name();
    EXPECT_EQ(look, "button.danger");
    button.OnPress(true);
    EXPECT_EQ(look, "button.danger.down");
    button.OnPress(false);
    EXPECT_EQ(look, "button.danger");
    button.SetButtonEnabled(false);
    EXPECT_EQ(look, "button.danger.disabled");
    Template::ForgetAll();
}

TEST_F(GameContentTest, LooksAsItDid) {
    const struct {
        const char* Template;
        const char* Picture;
        int Width, Height;
    } ROWS[] = {
        {"Samples/Languages", "texts", 1280, 800},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Picture);
        Clock::Manual time;
        PictureScene scene(row.Width, row.Height);
        InterfaceRoot& root = InterfaceRoot::Open();
        root.GetCamera()->SetClearing(Clearing::COLOR_AND_DEPTH);
        const Template* found = Template::Find(row.Template);
        ASSERT_TRUE(found);
        AddChild(root.Object(), *found);
        scene.Draw();
        scene.Draw();
        ExpectPicture(row.Picture);
        EXPECT_LE(Graphics::LastFrame().Calls, 10);

        // Two frames have been drawn by now, so a third one without any change must not update a
        // panel.
        const int updates = Panel::CountUpdates();
        scene.Draw();
        EXPECT_EQ(Panel::CountUpdates(), updates);  // nothing is done where nothing changes
    }
    Template::ForgetAll();
}

// Whatever name the code gives to the engine, there is a bank that plays something for everybody.
TEST_F(GameContentTest, EachBankOfSoundsPlays) {
    AudioEngine& engine = AudioEngine::Inst();
    World world;
    engine.Init();
    std::set<std::string> banks{"uiselect"};
    // Finds names written as literals in a call, such as "boom" in PlayBank("boom"); names put
    // together at run time aren't seen. The delimiter re is needed because the pattern itself
    // contains )".
    static const std::regex NAMED(R"re((?:PlayBank|GetSoundFromBankName|PlayMusicStinger)\("([^"]+)")re");
    // These folders are relative, so the test has to run where the sources lie: the iterator
    // throws if one is missing.
    for (const char* room : {"Game", "Lib"})
        for (const auto& file : fs::recursive_directory_iterator(room)) {
            std::string text;
            if (!file.is_regular_file() || !ReadFile(file.path().string(), text)) continue;
            for (std::sregex_iterator found(text.begin(), text.end(), NAMED), end; found != end; ++found)
                banks.insert((*found)[1]);
        }
    for (const auto& file : fs::directory_iterator(std::string(CONTENT_FOLDER) + "/GameAssets/Audio/Banks"))
        banks.insert(file.path().stem().string());
    EXPECT_GE(banks.size(), 199u);

    // Says yes only to the category "rocket", so the weapon banks must choose another event than
    // they do without a provider.
    const struct Rocket : IAudioPropertyProvider {
        bool HasAudioProperty(std::string_view key, std::string_view value) const override {
            return key == "category" && value == "rocket";
        }
    } rocket;

    for (const char* bank : {"weaponfire", "weaponfly", "weaponhit"})
        EXPECT_NE(engine.GetSoundFromBankName(bank, &rocket)->EventName, engine.GetSoundFromBankName(bank)->EventName)
            << "each kind of weapon has its own voice";
    for (const std::string& bank : banks) {
        const Ref<SoundInitParams> request = engine.GetSoundFromBankName(bank);
        // Asserted, since BankObject is used right after.
        ASSERT_TRUE(request->IsValid) << bank;
        EXPECT_TRUE(request->BankObject->PoolObject && request->BankObject->CategoryObject) << bank;
        for (const AudioLookupParams& lookup : request->BankObject->Lookups) {
            // A silent entry needs no event and no clip.
            if (lookup.Event == AudioEventParams::SILENT) continue;
            ASSERT_TRUE(lookup.EventObject && !lookup.EventObject->AssetURLS.empty()) << bank << ": " << lookup.Event;
            // The events name clips without the first folder and the ending: "x" stands for
            // GameAssets/x.wav.
            for (const std::string& clip : lookup.EventObject->AssetURLS)
                EXPECT_TRUE(Assets::Has("GameAssets/" + clip + ".wav", SOUND_KIND)) << bank << ": " << clip;
        }
    }
    AudioEngine::RecreateSingleton();
}

}  // namespace qd
