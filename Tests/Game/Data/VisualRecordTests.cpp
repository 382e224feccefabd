/*
 * Tests records that describe how things look: which effects, lights, menus and replacement files
 * they choose for a given state. Some tests load records from templates held in memory, others
 * fill the fields directly and then query them. The conditions `[busy]` and `[idle]` are
 * registered by the fixture and read the key `busy` of the node they are given, so a test switches
 * between them by setting that key.
 */
#include "Game/Data/BackgroundParams.h"
#include "Game/Data/DataManagerOverridesParams.h"
#include "Game/Data/MapObjectParams.h"
#include "Game/Data/MobileContextMenuParams.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Tests/Support/BuiltInContent.h"
#include "Tests/Support/CapturedLog.h"

namespace qd {

struct VisualRecordTest : testing::Test {
    // The expression manager is shared by all tests, so it is emptied before the two conditions
    // are registered and again at the end. A node without the key `busy` counts as idle.
    VisualRecordTest() {
        Context::Init();
        ExpressionManager::Inst().UnRegisterAll();
        ExpressionManager::Inst().Register(
            "[busy]", [](const Context& context) { return context.GetValueOrElse("busy", 0) == 1; });
        ExpressionManager::Inst().Register(
            "[idle]", [](const Context& context) { return context.GetValueOrElse("busy", 0) == 0; });
    }

    ~VisualRecordTest() override { ExpressionManager::Inst().UnRegisterAll(); }

    CapturedLog Log;
};

TEST_F(VisualRecordTest, AStarHasTheEffectsThatItInherits) {
    // The star takes effects, status and groups from the other templates by their names after `@`.
    // Two references are special: `@groups` also lists itself, which must not lead to endless
    // loading, and `@none` has no template, which must not keep the star from loading.
    const BuiltInContent content({{"star.template",
                                      R"({"components": [{"is": "MetaObjectParams",
            "InheritedFxPlacements": "@placements", "MetaStatusFXParams": "@status", "FxPlacements": [{"Fx": "own", "Angle": 90}],
            "StateParams": [{"Name": "normal", "Type": "Display", "Display": {"Url": "star", "BitmapParams": {"Viewport": "map"}}}],
            "FxGroups": {"FxGroups": [{"Name": "normal", "GroupIndex": ["Radar", "Exhaust"]}], "ExternalFxGroups": ["@groups", "@none"]}}]})"},
        {"placements.template",
            R"({"components": [{"is": "FxCollectionParams", "FxPlacements": [{"Fx": "inherited", "Angle": 0.005}]}]})"},
        {"status.template",
            R"({"components": [{"is": "MetaStatusFxParams", "ProgressFxTimes": [{"FxName": "warp", "AnimationTime": 2}]}]})"},
        {"groups.template",
            R"({"components": [{"is": "FxGroupsBehaviourParams", "FxGroups": {"FxGroups": [{"Name": "engines", "Items": [{"Fx": "flame", "Skin": "a, b,,a"}]}], "ExternalFxGroups": ["@groups"]}}]})"}});
    // Two handles to the same record: if inherited effects were appended on each load, there would
    // be more than the two expected below.
    const RealtimeParameters<MetaObjectParams> star("star"), again("star");
    ASSERT_TRUE(star.Data()) << Log.Lines();
    ASSERT_EQ(star.Data()->FxPlacements.size(), 2u) << "loading the record again must not repeat its effects";
    // The star's own effect comes first. Its angle is in degrees, so 90 points along y, while the
    // inherited angle of 0.005 is so small that it counts as none.
    EXPECT_NEAR(star.Data()->FxPlacements[0].Direction().y, 1, 0.001);
    EXPECT_FALSE(star.Data()->FxPlacements[1].HasAngle());
    ASSERT_TRUE(star.Data()->SpecialFxPlacements() && star.Data()->StatusFx());
    EXPECT_EQ(star.Data()->SpecialFxPlacements()->FxPlacements.size(), 1u);
    EXPECT_EQ(star.Data()->StatusFx()->GetAnimationTime("warp"), 2);
    EXPECT_EQ(star.Data()->StatusFx()->GetAnimationTime("none"), -1);

    const std::vector<FxGroupParams>& groups = star.Data()->GroupList();
    ASSERT_EQ(groups.size(), 2u) << "groups that contain themselves must be read once";
    // The names in the list are combined as bit flags.
    EXPECT_EQ(groups[0].GroupIndex, GroupIndexType::Radar | GroupIndexType::Exhaust);
    // The skins `a, b,,a` are split at the commas and trimmed, so `b` matches in spite of its
    // space. The empty part between two commas must not match an empty skin.
    EXPECT_TRUE(groups[1].Items[0].IsFor("b") && !groups[1].Items[0].IsFor("c") && !groups[1].Items[0].IsFor(""));
}

TEST_F(VisualRecordTest, AnEffectIsShownOnlyForItsStateSkinAndMap) {
    using enum FxPlacementParams::ViewFlag;
    // The first row matches in every respect; each other row differs from it in just one, which
    // must be enough to hide the effect.
    const struct {
        std::string_view State, Skin;
        FxPlacementParams::ViewFlag View;
        bool Expected;
    } ROWS[] = {{"normal", "red", SectorOnly, true}, {"battle", "red", SectorOnly, false},
        {"normal", "blue", SectorOnly, false}, {"normal", "red", PlanetOnly, false}};
    FxPlacementParams placed;
    placed.State = "normal";
    placed.Skin = "red";
    placed.DisplayInView = SectorOnly;
    for (const auto& row : ROWS)
        EXPECT_EQ(placed.IsFor(row.State, row.Skin, row.View), row.Expected) << row.State << " " << row.Skin;
    // The reset also clears the skin and the view, so this placement has no limits left besides
    // the state `default`, which fits other states too.
    placed = {};
    placed.State = "default";
    EXPECT_TRUE(placed.IsFor("battle", "blue", PlanetOnly));
}

TEST_F(VisualRecordTest, ABackgroundDeterminesTheLightOnShips) {
    const auto space = New<BackgroundParams>();
    EXPECT_EQ(space->TintOfShips(), Color::WHITE) << "ships must keep their colours if no tint is set";
    EXPECT_NEAR(space->LightOfStar().r, 1, 0.001f);
    space->Lighting.ShipTint = {255, 0, 0, 64};
    space->EnvironmentLightIntensity = 0.5f;
    // Eight values are one too few: light in spherical harmonics of three bands needs 1 + 3 + 5 =
    // 9. The ninth is added below, and `OnInit` is called again to take it up.
    space->EnvironmentSHCoeffs.assign(8, Vector3(1));
    space->OnInit();
    EXPECT_NEAR(space->TintOfShips().r, 0.5f, 0.001f);
    // The sRGB curve turns a linear 0.5 into 1.055 * 0.5^(1/2.4) - 0.055, about 0.735.
    EXPECT_NEAR(space->LightOfStar().g, 0.735f, 0.01f)
        << "half of the light must give more than half of the colour value";
    EXPECT_FALSE(space->LightAround()) << "incomplete light values must not be used";
    space->EnvironmentSHCoeffs.emplace_back(2);
    space->OnInit();
    ASSERT_TRUE(space->LightAround());
    EXPECT_EQ(space->LightAround()->back(), Vector3(2));
}

TEST_F(VisualRecordTest, ConditionsChooseEffectsAndMenus) {
    const auto status = New<ModuleStatusFxParams>();
    // The first effect whose condition holds wins, and an empty condition holds at any time. So
    // `build` gives `b` when idle and `a` when busy, and the second `build` entry is not reached.
    // The condition `[unknown]` isn't registered and therefore counts as not met.
    status->m_ProcessCompleteFx = {{"build", {{NamedCondition("[busy]"), "a", 1}, {NamedCondition(), "b", 2}}},
        {"build", {{NamedCondition(), "c", 3}}}, {"repair", {{NamedCondition("[unknown]"), "d", 4}}}};
    status->m_AdditionalProgressFx = {{NamedCondition("[busy]"), "sparks"}, {NamedCondition("[idle]"), "smoke"}};
    Context& node = Context::Root();
    // Reads `node` by reference, so the same call gives another answer after `busy` is set below.
    const auto complete = [&](std::string_view state) {
        const auto* fx = status->GetProcessCompleteFx(state, node);
        return fx ? fx->FxName : "none";
    };
    EXPECT_EQ(complete("build") + complete("repair") + complete("sell"), "bnonenone");
    EXPECT_EQ(status->GetAdditionalProgressFx(node), "smoke");
    node.SetItem("busy", 1);
    EXPECT_EQ(complete("build"), "a");
    EXPECT_EQ(status->GetAdditionalProgressFx(node), "sparks");
    EXPECT_EQ(status->ProgressFxBindString(), "[busy][idle]");

    const auto menu = New<MobileContextMenuParams>();
    MobileContextMenuParams::ModuleStateStruct idle, busy;
    idle.State = "idle";
    busy.State = "busy";
    busy.Buttons = {"stop"};
    // Both entries describe `lab`. The search for a state must go on past the first one, but the
    // title must come from it, since the second has an empty title.
    menu->BaseData = {{"lab", "Lab", "", {idle}}, {"lab", "", "", {busy}}};
    ASSERT_TRUE(menu->GetDataForState("lab", "busy"));
    EXPECT_EQ(menu->GetDataForState("lab", "busy")->Buttons[0], "stop")
        << "buttons of a later entry must be found, too";
    EXPECT_FALSE(menu->GetDataForState("lab", "sold"));
    EXPECT_EQ(menu->GetTitleDetails("lab").Title, "Lab");
    EXPECT_EQ(menu->GetTitleDetails("dock").Level, "[type.level:LE=]");
}

TEST_F(VisualRecordTest, ReplacesFilesDependingOnTheDevice) {
    // Puts both singletons back when the test ends, also if it ends early, because the loop below
    // changes settings that other tests share.
    struct Restore {
        ~Restore() {
            GfxQualitySettings::RecreateSingleton();
            Config::RecreateSingleton();
        }
    } restore;

    const auto record = New<DataManagerOverridesParams>();
    record->OverrideAll = {{"a", "all"}, {"skull", "bone"}};
    record->SkullOverrides = {{"skull", "flower"}};
    // Only two kinds of device get a replacement for `b`, so on the desktop the key must be
    // missing from the result.
    DataManagerOverridesParams::OverrideItem item;
    item.Original = "b";
    item.Mobile = "mobile";
    item.HandheldDevice = "handheld";
    record->Overrides = {item};

    // The first two rows have the same platform, so it can't be what decides between `mobile` and
    // `handheld`. With `NoSkulls`, `flower` must take the place of the general `bone`.
    const struct {
        GfxQuality::Platform Platform;
        proto::DeviceTypes Device;
        bool NoSkulls;
        std::map<std::string, std::string> Expected;
    } ROWS[] = {
        {GfxQuality::Platform::TabletLow, proto::DeviceTypes::Mobile, false,
            {{"a", "all"}, {"b", "mobile"}, {"skull", "bone"}}},
        {GfxQuality::Platform::TabletLow, proto::DeviceTypes::Tablet, true,
            {{"a", "all"}, {"b", "handheld"}, {"skull", "flower"}}},
        {GfxQuality::Platform::Desktop, proto::DeviceTypes::Desktop, false, {{"a", "all"}, {"skull", "bone"}}},
    };

    for (const auto& row : ROWS) {
        GfxQualitySettings::Inst().CurrentPlatform = row.Platform;
        GfxQualitySettings::Inst().CurrentDevice = row.Device;
        Config::Inst().NO_SKULLS = row.NoSkulls;
        EXPECT_EQ(record->GetOverrides(), row.Expected) << EnumName(row.Device);
    }
}

}  // namespace qd
