/*
 * Builds small source folders with ContentBuilder and compares the problems it returns, the count
 * from Made and the output files. Sources are written with Put below "in", and results are read
 * with Got from "out" or "other". Some tests build several times into the same folder, so their
 * steps depend on each other: a later build is judged against what the earlier ones left there.
 * Other tests call the checks for templates, translations and effects, which return what they find
 * as strings.
 */
#include "Content/Tool/ContentBuilder.h"
#include "Content/Tool/Pictures.h"
#include "Content/Tool/TemplateChecks.h"
#include "Content/Tool/Translations.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include "Platform/Images/Image.h"
#include "Tests/Content/ContentTest.h"

namespace qd {

TEST_F(ContentTest, RebuildsOnlyWhatHasChanged) {
    Put("in/Theme.json", R"({"colors": {"accent": "#4CC4F2FF"}})");
    Put("in/UIAssets/Sprites/dot.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="3" height="2"><rect width="3" height="2" fill="{accent}" fill-opacity="0.5"/></svg>)");
    // One family stands for several files: the values of each entry in "pictures" fill the
    // drawing, so "large" with size 5 gives large.png with a width of 5.
    Put("in/stars.family",
        R"({"drawing": ["<svg xmlns='http://www.w3.org/2000/svg' width='{size}' height='2'>", "<rect width='9' height='9' fill='{accent}'/></svg>"],
        "pictures": {"small": {"size": 2}, "large": {"size": 5}}})");
    Put("in/beep.json", R"({"a": 1})");
    Put("in/README.md", "for readers");
    // The names in "for" replace the star in a key, one key for each name: "*Tab" turns into
    // "xTab" and "yTab", while "z" is taken over as it is and "for" itself is gone.
    Put("in/config/a.txt", R"({"for": ["x", "y"], "*Tab": {"type": "bool"}, "z": 1})");
    ContentBuilder builder(In("in"));
    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    EXPECT_EQ(builder.Made(), 6);
    Image dot;
    ASSERT_TRUE(ReadImage(Got("out/UIAssets/Sprites/dot.png"), dot));
    EXPECT_EQ(dot.Width * 10 + dot.Height, 32);
    EXPECT_NEAR(dot.At(1, 1)[0], 0x4C, 1);
    // An opacity of 0.5 is 127.5 out of 255, so a difference of 1 is allowed for rounding.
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
    // A source that goes takes its output with it, while beep.json, which can't be parsed any
    // longer, leaves its output alone. "{}" can be parsed, but has nothing that a family needs.
    fs::remove(In("in/UIAssets/Sprites/dot.svg"));
    Put("in/beep.json", "{");
    Put("in/bad.template", "{");
    Put("in/stars.family", "{}");
    const auto problems = builder.Build(In("out"));
    ASSERT_EQ(problems.size(), 3u);
    EXPECT_TRUE(problems[0].starts_with("bad.template: ") && problems[1].starts_with("beep.json: ")
        && problems[2].starts_with("stars.family: "));
    EXPECT_EQ(Got("out/beep.json"), R"({"a": 1})");  // the last version without an error is kept
    EXPECT_FALSE(fs::exists(In("out/UIAssets/Sprites/dot.png")));
    EXPECT_EQ(builder.Build(In("out")).size(), 3u);  // all three problems are reported again
}

TEST_F(ContentTest, ReportsMistakesInTemplates) {
    Put("in/text/en_US.json", R"({"ok": "OK"})");
    Put("in/text/boot/en_US.json", R"({"pre_ok": "OK"})");
    Put("in/Parts/Row.template", R"({"id": "Row"})");
    // Must stay without a complaint: the key behind "state_" is put together from [state] while
    // the game runs, so it can't be looked up beforehand, and @Parts/Row does exist.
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
    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    std::string all;
    for (const std::string& problem : CheckTemplates(In("in"), In("out"))) all += problem + "\n";
    for (const char* expected :
        {"UI/Templates/Lost.template: paths leave out", "Row.template:2: there is no template @Parts/TableRow",
            "Text.template:3: there is no text \"no\"", "Text.template:3: there is no text \"pre_no\"", "OnNoClick",
            "Color.template:1: there is no condition \"[a]==[b]\""})
        EXPECT_NE(all.find(expected), std::string::npos) << expected << " isn't in\n" << all;
    EXPECT_EQ(all.find("Good"), std::string::npos) << all;
    // Each problem ends with one line break, so six of them mean that nothing is reported beyond
    // the six expected.
    EXPECT_EQ(std::ranges::count(all, '\n'), 6) << all;
    Assets::SetFolder("");
}

TEST_F(ContentTest, ComparesTranslationsWithTheEnglishTexts) {
    Put("in/definitions/hulls.json",
        R"({"root": {"objects": [{"type": "HUL_A", "tag": "Hull", "name": "Pike", "description": "A long ship"}]}})");
    Put("in/text/en_US.json", R"({"ok": "OK", "left": "[time:c] left", "now": "<b>Now</b>", "pay": "Pay [s0:l]"})");
    // "ok" and the ship's description aren't translated, and "old" has no English text. [time]
    // lacks the :c of the English text and counts as another placeholder, but [s0] without its :l
    // doesn't. Names from the definitions are looked up by their English text, as with Pike.
    Put("in/text/de_DE.json",
        R"({"left": "noch [time]", "now": "<b>Jetzt</b>", "pay": "[s0] zahlen", "Pike": "Hecht", "old": "alt"})");
    // The list of texts is itself a valid translation file: fr_FR.json gives no line in the
    // result.
    Put("in/text/fr_FR.json", ListTexts(In("in")));
    Put("in/text/xx_XX.json", "{}");
    EXPECT_EQ(CheckTranslations(In("in")),
        (std::vector<std::string>{"text/de_DE.json: 2 missing, shown in English: ok, A long ship; 1 unknown: old; "
                                  "1 with other placeholders than in English: left",
            "text/xx_XX.json: the game doesn't offer this language: see Config::AllLanguageList"}));
}

TEST_F(ContentTest, ReportsEffectsThatShowNothing) {
    Put("out/data/atlasmanifest.txt", "atlases/fxsystem/fxsystem.asset:glow\natlases/ground/ground.asset:deck\n");
    const std::string good = R"({"Type": "Sprite", "Url": "glow", "SpriteData": {"Keyframes": [{}]}})";
    const auto child = [](std::string_view name) {
        return R"({"Type": "FxObject", "FxObjectData": {"FxObjectName": ")" + std::string(name) + "\"}}";
    };

    // ring/a and ring/b make each other, so both are reported, but good, which only starts the
    // ring, isn't. Its child has "fxsystem/" before the name and is still found. Time and Events
    // are pasted into the JSON as they stand, so an empty Events gives an empty list.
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
    // Cuts off "GameAssets/FX/", which has 14 characters.
    for (const std::string& problem : CheckEffects(In("out"))) all += problem.substr(14) + "\n";
    EXPECT_EQ(all,
        "empty.template: it has no events, so it shows nothing\nlost.template: there is no effect nobody\nring/a.template: it makes itself without end\n"
        "ring/b.template: it makes itself without end\nshort.template: it lives for no time: \"EventsTime\"\nstill.template: a sprite has no keyframes\n"
        "unseen.template: no atlas of effects has the picture \"deck\"\n");
}

TEST_F(ContentTest, ReportsMistakesInFamilies) {
    Put("in/Drawn/fxsystem/glow.svg",
        "<svg xmlns='http://www.w3.org/2000/svg' width='4' height='4'><rect width='4' height='4'/></svg>");
    const std::string good =
        R"({"Type": "Sprite", "Url": "glow", "SpriteData": {"ViewportName": "fxst5add", "Keyframes": [{"Size": [1, 1]}]}})";
    const std::string light = R"({"Type": "Light", "LightData": {"Components": [{"Name": "position_object"}]}})";

    // Each row after the first changes working events or parameters in one place. The first has no
    // change and expects no problem, which shows that the rest of the family is in order. Params
    // goes before "EventsTime", so it has to end with a comma.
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
        // Only the first match is replaced, and a From that isn't in the events would make replace
        // throw. "Name" with its quotes skips "ViewportName" and meets the one in the light.
        if (!row.From.empty()) events.replace(events.find(row.From), row.From.size(), row.To);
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

TEST_F(ContentTest, RendersEachSceneOnlyOnce) {
    Put("in/Pictures/shared.inc", "#declare Half = 1;\n#macro Unused(A)\n  box { A }\n#end\n");
    // The scene is 4 units wide on 64 pixels, so one unit is 16 pixels. With Half = 1 the ball's
    // middle lies 16 pixels left of and above the middle of the scene, and at level 2 its radius
    // of .5 makes it 16 pixels wide.
    Put("in/Pictures/ball.pov", R"(#version 3.7;
#include "shared.inc"
global_settings { assumed_gamma 1 }
camera { orthographic location -z * 5 direction z right x * 4 up y * 4 }
sphere { <-Half, 1, 0>, LEVEL * .25 pigment { rgb <SHADE, 0, 0> } finish { emission .25 diffuse 0 } })");
    // Two levels make red_1 and red_2 from the first pattern; the second fixes level 2, so it
    // gives one icon, fitted into 8 by 8 pixels.
    Put("in/Pictures/pictures.json",
        R"([{"scenes": {"red": {"scene": "ball", "SHADE": 0.5}}, "values": {"size": 64, "levels": 2},
        "pictures": {"Drawn/things/{name}_{level}": {}, "UIAssets/Sprites/{name}": {"level": 2, "fit": 8}}}])");
    ASSERT_EQ(setenv("CCACHE_DIR", In("cache").c_str(), 1), 0);
    ContentBuilder builder(In("in"));
    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    EXPECT_EQ(builder.Made(), 7);  // 3 pictures, their atlas, its mipmap, its description, and the manifest
    Image large, icon;
    ASSERT_TRUE(
        ReadImage(Got("out/Drawn/things/red_2.png"), large) && ReadImage(Got("out/UIAssets/Sprites/red.png"), icon));
    EXPECT_NEAR(large.Width, 17, 3);  // cut off around the visible ball and its glow
    EXPECT_EQ(icon.Width * 10 + icon.Height, 88);
    EXPECT_GT(icon.At(4, 4)[0], 150);
    EXPECT_LT(icon.At(4, 4)[1], 60);
    const auto spot = HotSpotOf(Got("out/Drawn/things/red_2.png"));
    ASSERT_TRUE(spot);  // the middle of the scene, to the lower right of the ball
    // The ball begins 8 pixels from the left and the top of the scene, and 32 - 8 = 24.
    EXPECT_NEAR(spot->X, 24, 2);
    EXPECT_NEAR(spot->Y, 24, 2);

    const std::string path = getenv("PATH");  // other copies of the project get the same files without the renderer
    setenv("PATH", "/nowhere", 1);
    EXPECT_EQ(builder.Build(In("other")), std::vector<std::string>());
    EXPECT_EQ(Got("other/Drawn/things/red_1.png"), Got("out/Drawn/things/red_1.png"));
    // The ball uses only Half, so a comment, another macro that isn't called and a new value that
    // isn't read don't make the pictures out of date.
    Put("in/Pictures/shared.inc",
        "#declare Half = 1;      // a comment\n#macro Unused(A, B)\n  box { A, B }\n#end\n#declare More = 7;\n");
    EXPECT_EQ(builder.Build(In("other")), std::vector<std::string>()) << "nothing that is seen";
    // Half now comes from More: the change from 1 to .9 has to be noticed through another name.
    Put("in/Pictures/shared.inc", "#declare More = .9;  #declare Half = More;\n");
    // this source changes the pictures, and there is no renderer to draw them
    EXPECT_EQ(builder.Build(In("other")).size(), 3u);
    setenv("PATH", path.c_str(), 1);
    Put("in/Pictures/ball.pov", "sphere {");
    const auto problems = builder.Build(In("other"));
    ASSERT_FALSE(problems.empty());
    EXPECT_NE(problems[0].find("ball.pov, \"sphere {\": Parse Error"), std::string::npos) << problems[0];
    unsetenv("CCACHE_DIR");
}

TEST_F(ContentTest, PacksPicturesIntoAtlases) {
    // The rectangle is larger than the picture, so each picture is one solid color up to its
    // edges.
    const auto put = [&](const std::string& name, int width, int height, const std::string& color) {
        Put("in/Drawn/" + name + ".svg",
            FillPlaceholders(
                "<svg xmlns='http://www.w3.org/2000/svg' width='{0}' height='{1}'><rect width='99' height='99' fill='{2}'/></svg>",
                width, height, color));
    };
    put("things/red", 6, 5, "#FF0000");
    put("things/gun@00", 3, 9, "#00FF00");
    put("things/gun@01", 4, 2, "#0000FF");
    put("strokes/line", 16, 2, "#FFFFFF");
    put("strokes/dash", 16, 3, "#FFFF00");
    ContentBuilder builder(In("in"));
    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    EXPECT_EQ(Got("out/data/atlasmanifest.txt"),
        "atlases/strokes/strokes.asset:dash\natlases/strokes/strokes.asset:line\natlases/things/things.asset:gun\natlases/things/things.asset:red\n");
    // `x` and `y` are pixels from the top left corner of the frame.
    const auto colorAt = [&](const std::string& atlas, size_t key, size_t frame, float x, float y) {
        Json record;
        Image page;
        EXPECT_TRUE(ParseJson(Got("out/atlases/" + atlas + "/" + atlas + ".asset"), record)
            && (ReadImage(Got("out/atlases/" + atlas + "/" + atlas + ".png"), page)
                || ReadImage(Got("out/atlases/" + atlas + "/" + atlas + ".jpg"), page)));
        EXPECT_EQ(record["Size"][0].get<int>(), page.Width);
        const Json& info = record["Frames"][key]["FrameInfo"][frame];
        // Umin and Vmin are fractions of the page; adding 0.5 before the cut to int keeps 11.999
        // from landing on 11.
        const uint8_t* pixel = page.At(int(info["Umin"].get<float>() * float(page.Width) + x + 0.5f),
            int(info["Vmin"].get<float>() * float(page.Height) + y + 0.5f));
        // Gives one digit each for red, green and blue, so 110 is yellow and 111 white. The limit
        // of 200 leaves room for the losses of a .jpg.
        return (pixel[0] > 200) * 100 + (pixel[1] > 200) * 10 + (pixel[2] > 200);
    };
    EXPECT_EQ(colorAt("things", 1, 0, 0, 0), 100);
    // Red is 6 by 5, so 9 and 8 are the last column and row of its border: 5 + 4 and 4 + 4.
    EXPECT_EQ(colorAt("things", 1, 0, 9, 8), 100);  // each frame has a border of 4 pixels that repeats its edge
    EXPECT_EQ(colorAt("things", 0, 0, 2, 8), 10);
    EXPECT_EQ(colorAt("things", 0, 1, -4, -4), 1);
    EXPECT_EQ(colorAt("strokes", 0, 0, 15, 2), 110);
    EXPECT_EQ(colorAt("strokes", 1, 0, 0, 5), 111);
    EXPECT_NE(Got("out/atlases/strokes/strokes.asset").find(R"("RepeatsSideways":true)"), std::string::npos);

    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    EXPECT_EQ(builder.Made(), 0);
    // With its last picture an atlas disappears, along with its lines in the manifest.
    fs::remove_all(In("in/Drawn/strokes"));
    EXPECT_EQ(builder.Build(In("out")), std::vector<std::string>());
    EXPECT_FALSE(fs::exists(In("out/atlases/strokes/strokes.asset")));
    EXPECT_EQ(Got("out/data/atlasmanifest.txt"), "atlases/things/things.asset:gun\natlases/things/things.asset:red\n");
}

}  // namespace qd
