#include "Game/Visual/BackgroundList.h"
#include "Game/Visual/ModuleFireArcMesh.h"
#include "Game/Visual/ShapeLines.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GfxStage.h"

namespace qd {
namespace {

struct View : ZelObject, ISceneView {
    ScrollCamera* GetScrollCamera() const override { return nullptr; }

    void InitCameraPosition(SceneObject&) override {}

    void SetScrollPos(Vector2&, SceneObject&) override {}

    Vector2 ScreenToGamePos(const Vector2&, const Camera&) const override { return {}; }

    Vector2 ToDisplayPos(const Vector2& game) const override { return game * 10.0f; }

    ISceneView* Get() { return this; }
};

struct SceneVisualTest : testing::Test {
    static std::vector<std::pair<std::string, std::string>> Files() {
        auto files = TestAtlasFiles();
        Image map(2, 2);  // objects may only be at the bottom right
        map.At(1, 1)[3] = 255;
        files.emplace_back("map.png", WritePng(map));
        files.emplace_back("GameAssets/Shapes/Shapes.template",
            R"({"components": [{"is": "ShapesParams", "Shapes": [{"Name": "line", "Url": "red", "Type": "Line", "Color": "#FFFFFF"}]}]})");
        files.emplace_back("GameAssets/Shapes/BeamWeapons.template",
            R"({"components": [{"is": "BeamWeaponsParams", "Beams": [{"Name": "solarminingpower_2", "Viewport": "lines",
            "Shapes": [{"Url": "red", "Type": "Line", "Color": "#FF8000", "Width": 4}, {"Url": "green", "Type": "Line", "ScrollSpeedU": 1}]}]}]})");
        files.emplace_back("GameAssets/Shapes/FireArcs.template",
            R"({"components": [{"is": "ModuleFireArcsParams", "FireArcs": [{"Name": "gun", "Cap": {"Url": "x:red", "Width": 10}, "Fill": {"Url": "green"}}]}]})");
        return files;
    }

    SceneVisualTest() { GameFactory::RecreateSingleton(); }

    CapturedLog Log;
    World Scene;
    GfxStage Stage{Files()};
};

}  // namespace

TEST_F(SceneVisualTest, ABackgroundIsTheSameEachTime) {
    const auto params = New<BackgroundParams>();
    LayerParams even, gathered;
    even.Count = 50;
    even.ZMin = even.ZMax = 0.2f;
    even.FogZMin = 0;
    even.FogZMax = 0.2f;
    even.FogColor = {10, 20, 30};
    even.Elements = {{.Url = "red"}, {.Url = ""}, {.Url = "green"}};
    gathered.Count = 30;
    gathered.DistributionMap = "map.png";
    gathered.DistanceSpread = false;
    gathered.Elements = {{.Url = "green", .Width = 2, .Height = 2}};
    BackgroundMeshParams mesh;
    mesh.BackgroundSize = {400, 400};
    for (const auto& [name, layer] : {std::pair("even", even), {"gathered", gathered}, {"again", gathered}}) {
        mesh.MeshName = name;
        mesh.Layers = {layer};
        params->BackgroundMeshes.push_back(mesh);
    }
    params->BackgroundMeshes.push_back({});  // an empty entry, which shows nothing
    params->Backgrounds = {
        {"space", {{"even", "stars", ""}, {"gathered", "dust", "ships"}, {"again", "more", ""}, {"", "empty", ""}}}};
    params->OnInit();
    EXPECT_TRUE(params->IsComplete());

    GfxViewport& known = Stage.Action->CreateViewport({.Name = "dust"});
    const auto list = New<BackgroundList>(params);
    for (const BackgroundViewportParams& entry : params->Backgrounds[0].BackgroundViewports)
        list->Add(entry, *Stage.Action, 15);
    Stage.Content.Load();
    EXPECT_TRUE(list->IsLoaded()) << "an entry without a picture must not be waited for";
    Gfx::Inst().Render(0.1f);
    const auto stars = Stage.Shown("stars # even"), dust = Stage.Shown("dust # gathered"),
               more = Stage.Shown("more # again");
    EXPECT_GT(stars.size(), 40u) << Log.Lines();
    EXPECT_LT(stars.size(), 200u) << "elements without a picture must leave gaps";
    EXPECT_EQ(stars[0].Tint, Color32(10, 20, 30));
    ASSERT_EQ(dust.size(), 120u);
    for (size_t i = 0; i < dust.size(); ++i) {
        EXPECT_EQ(dust[i].Position, more[i].Position);
        EXPECT_GT(dust[i].Position.x, -2);
        EXPECT_GT(dust[i].Position.y, -2) << "the picture must not lie outside the mirrored view";
    }
    list->Dispose();
    EXPECT_EQ(Gfx::Inst().GetViewport("dust"), &known) << "a viewport that the list hasn't created must stay";
    EXPECT_EQ(Gfx::Inst().GetViewport("stars"), nullptr);
    EXPECT_EQ(Gfx::Inst().GetViewport("ships"), nullptr);
}

TEST_F(SceneVisualTest, AFireArcFollowsTheBuildingsOutline) {
    GfxViewport& viewport = Stage.Action->CreateViewport({.Name = "rings"});
    const auto mesh = New<ModuleFireArcMesh>(viewport, Stage.Load("red"));
    viewport.Add(GfxBatchKind::Mesh, "ring", mesh);
    const IsoCartXForms iso(96, 45);
    const ModuleFireArcParams* params = GameFactory::Inst().GetModuleFireArcParams("gun");
    ASSERT_TRUE(params) << Log.Lines();

    const struct {
        ModuleFireArcMesh::Ranges Ranges;
        size_t Sections;
    } ROWS[] = {{{0, 500}, 2}, {{100, 500}, 3}, {{100, 500, false}, 2}};

    for (const auto& row : ROWS) {
        mesh->Generate(*params, ModuleFootprint::MODULE_SIZE_2x1, row.Ranges, iso);
        Gfx::Inst().Render(0);
        const auto vertices = Stage.Shown("rings # fire arc");
        ASSERT_EQ(vertices.size(), row.Sections * ModuleFireArcMesh::SEGMENTS * 4);
        EXPECT_NEAR(length(iso.isoToServerCoords(Vector2(vertices[1].Position))), 600, 0.1);
        EXPECT_NEAR(length(iso.isoToServerCoords(Vector2(vertices[50 * 4 + 1].Position))), 550, 0.1);
    }
    EXPECT_EQ(GameFactory::Inst().GetModuleFireArcParams("none"), nullptr);

    ModuleFireArcMesh::Ranges ofAll;  // the common range of all weapons of a building
    for (const auto& [min, max] : {std::pair(200.f, 500.f), {100.f, 300.f}, {0.f, 0.f}}) ofAll.Add(min, max);
    EXPECT_EQ(ofAll, (ModuleFireArcMesh::Ranges{100, 500}));
}

TEST_F(SceneVisualTest, AConnectionHasTheShapesOfItsDefinition) {
    Stage.Action->CreateViewport({.Name = "lines"});
    const auto connection = New<ModuleConnectionEffect>("solar", "_2");
    ASSERT_EQ(connection->Shapes().size(), 2u) << Log.Lines();
    EXPECT_EQ(connection->Shapes()[0]->Width(), 4);
    connection->SetPositions({0, 0}, {3, 4});
    connection->UpdateAnimations(0.1f);
    EXPECT_TRUE(New<ModuleConnectionEffect>("rope", "")->Shapes().empty());

    connection->Dispose();
}

}  // namespace qd
