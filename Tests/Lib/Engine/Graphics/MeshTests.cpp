/*
 * Runs models through their life: loading, measuring, hit tests, changes of material, attached
 * effects and disposal. The fixture serves a small set of files, and requests for models are
 * answered when a test calls Stage.Content.Load(), so a test decides what happens before the
 * answer. Models need the viewport "ships", which NewMesh creates when it is absent. Tests about
 * geometry skip loading and assign a model built by hand.
 */
#include "Lib/Engine/Graphics/GfxMesh.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include "Lib/Engine/Graphics/MeshComponents.h"
#include "Platform/Base/Random.h"
#include "Platform/Scene/BoxCollider.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GfxStage.h"

namespace qd {
namespace {

// Returns a model that consists of one triangle.
std::string TriangleModel() {
    // The buffer names no file, so its 36 bytes (3 corners of 3 floats) come from the binary chunk
    // that follows the JSON.
    std::string json =
        R"({"asset": {"version": "2.0"}, "buffers": [{"byteLength": 36}], "bufferViews": [{"buffer": 0, "byteLength": 36}],
        "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"}],
        "meshes": [{"primitives": [{"attributes": {"POSITION": 0}}]}], "nodes": [{"name": "hull", "mesh": 0}], "scenes": [{"nodes": [0]}]})";
    // Chunks of a binary glTF must end at a multiple of 4 bytes, and the JSON chunk is filled up
    // with spaces. A text of 401 bytes grows to 404.
    json.resize((json.size() + 3) / 4 * 4, ' ');
    const float corners[9] = {0, 0, 0, 1, 0, 0, 0, 1, 0};
    const auto number = [](size_t value) {
        const auto bytes = static_cast<uint32_t>(value);
        return std::string(reinterpret_cast<const char*>(&bytes), 4);
    };
    // The total length counts 28 bytes besides the contents: 12 for the header of the file and 8
    // for that of each chunk. "BIN\0" needs its explicit length, or the string would end before
    // the zero.
    return "glTF" + number(2) + number(28 + json.size() + 36) + number(json.size()) + "JSON" + json + number(36)
        + std::string("BIN\0", 4) + std::string(reinterpret_cast<const char*>(corners), 36);
}

struct MeshTest : testing::Test {
    // Counts the answers, to reveal a missing or a second one. It also keeps the last model alive
    // until Model is cleared.
    struct Listener : Disposable {
        void OnLoaded(Ref<GfxDisplay3D> model) {
            Model = model;
            ++Answers;
        }

        Ref<GfxDisplay3D> Model;
        int Answers = 0;
    };

    static std::vector<std::pair<std::string, std::string>> Files() {
        auto files = TestAtlasFiles();
        files.emplace_back("ships/paint.png", WritePng(StandInImage()));
        files.emplace_back("ships/box.glb", TriangleModel());
        files.emplace_back("glow.template", R"({"id": "Glow"})");
        return files;
    }

    Ref<GfxMesh> NewMesh() {
        // Resetting the stage ends its viewports, so this is checked for each mesh. Models take
        // over the layer 9.
        if (!Gfx::Inst().GetViewport("ships")) Stage.Action->CreateViewport({.Name = "ships", .CullingLayer = 9});
        auto mesh = New<GfxMesh>();
        mesh->Init("ships");
        return mesh;
    }

    // The bounds are set by hand and the mesh gets no corners, so whatever is measured comes from
    // the bounds. The extents are half sizes.
    static MeshRenderer& AddPart(SceneObject& object, const Vector3& center, const Vector3& extents) {
        auto shape = New<Mesh>();
        shape->SetBounds({center, extents});
        MeshRenderer& renderer = object.Add<MeshRenderer>();
        renderer.SetMesh(shape);
        renderer.SetMaterial(New<Material>("TexturedMesh"));
        return renderer;
    }

    // A hull of 8 x 4 units around (0, 0), and a tower 10 units ahead. The tower belongs to a node with the scale 2.
    static SceneObject& AddModel() {
        SceneObject& root = *New<SceneObject>("model");
        AddPart(root, {0, 0, 0}, {4, 2, 1});
        SceneObject& node = *New<SceneObject>("node", &root);
        node.SetLocalScale({2, 2, 2});
        SceneObject& tower = *New<SceneObject>("tower", &node);
        tower.SetLocalPosition({10, 0, 0});
        AddPart(tower, {0, 0, 0}, {0.5f, 0.5f, 0.5f});
        New<SceneObject>("dummy", &node);
        return root;
    }

    // Members are built from top to bottom and end in reverse order, so the log covers the whole
    // life of the world and the stage.
    CapturedLog Log;
    World Scene;
    GfxStage Stage{Files()};
    Ref<Listener> User = New<Listener>();
};

}  // namespace

// Ships are drawn far below the plane of the battle, and they lean to the side. A tap must only hit a ship where it is
// visible.
TEST_F(MeshTest, IsHitWhereItIsVisible) {
    const Ref<GfxMesh> mesh = NewMesh();
    mesh->AssignMesh(AddModel(), "ships/a");
    // The hull reaches about 4 * cos(0.8) + 2 * sin(0.8) = 4.2 units to each side, so from 10 on
    // nothing may be hit. Following the tilted axis down 500 units would land 500 * tan(0.8),
    // about 515 units, aside, which the loop covers.
    mesh->SetTransform({100, 0, -500}, {2, 2, 2}, glm::angleAxis(0.8f, AXIS_X));
    EXPECT_TRUE(mesh->IsSeenAt({100, 0}));
    for (int y = 10; y < 1000; y += 2) EXPECT_FALSE(mesh->IsSeenAt({100, y}) || mesh->IsSeenAt({100, -y})) << y;
}

TEST_F(MeshTest, MeasuresItsBounds) {
    const Ref<GfxMesh> mesh = NewMesh();
    SceneObject& model = AddModel();
    mesh->AssignMesh(model, "ships/a");
    // The tower has half a size of 0.5 * 2 = 1 around x = 10, so the model ends at 11. A scaled
    // place would give 21.
    EXPECT_EQ(mesh->GetLocalBound().Min(), Vector3(-4, -2, -1));
    EXPECT_EQ(mesh->GetLocalBound().Max(), Vector3(11, 2, 1)) << "places aren't scaled, sizes are";
    // Assigning the model removes the empty node and moves the rest to the layer of the viewport.
    EXPECT_EQ(model.FindChild("node/dummy"), nullptr);
    EXPECT_EQ(model.Layer(), 9);

    mesh->SetTransform({100, 0, 0}, {2, 2, 2}, {1, 0, 0, 0});
    // 100 + 2 * 11 = 122. The top is the smaller z: the hull begins at -1, which the scale turns
    // into -2.
    EXPECT_EQ(mesh->GetWorldBound().Max().x, 122);
    EXPECT_FLOAT_EQ(mesh->GetTopZ({100, 0}), -2);
    EXPECT_FLOAT_EQ(mesh->GetTopZ({100, 50}), 1) << "beside it: the plane of its far side";

    // In the world the hull covers x from 92 to 108 and the tower from 118 to 122. A test against
    // the common box would also hit the gap.
    EXPECT_TRUE(mesh->IsSeenAt({106, 3}));
    EXPECT_FALSE(mesh->IsSeenAt({110, 3})) << "between the hull and its tower";

    using LightZones = GfxDisplay3D::LightZones;
    std::array<float, 4> far{};

    // The common box covers x from 92 to 122 and y from -4 to 4, and z is ignored. SIDES cuts it
    // at x = 107: from 128 the halves are 21 and 6 away. ENDS cuts it at y = 0: from 7 they are 7
    // and 3 away. QUARTERS does both, with the smaller x first and, within it, the smaller y.
    const struct {
        LightZones Parts;
        Vector3 Point;
        std::vector<float> Distances;
    } POINTS[] = {{LightZones::WHOLE, {100, 0, 5}, {0}}, {LightZones::WHOLE, {128, 0, 0}, {6}},
        {LightZones::SIDES, {128, 0, 0}, {21, 6}}, {LightZones::ENDS, {100, 7, 0}, {7, 3}},
        {LightZones::QUARTERS, {88, 7, 0},
            {std::hypot(4.0f, 7.0f), 5, std::hypot(19.0f, 7.0f), std::hypot(19.0f, 3.0f)}}};

    for (const auto& row : POINTS) {
        ASSERT_EQ(mesh->GetPointDistanceZone(row.Point, row.Parts, far), static_cast<int>(row.Distances.size()));
        for (size_t i = 0; i < row.Distances.size(); ++i)
            EXPECT_NEAR(far[i], row.Distances[i], 0.001) << EnumName(row.Parts) << " " << i;
    }
    // The two points only give the direction, and the line goes on beyond them: it passes the box
    // at 10 - 4 = 6. The piece between them would be more than 90 units away.
    EXPECT_EQ(mesh->GetLineDistanceZone({0, 10, 0}, {1, 10, 0}, LightZones::WHOLE, far), 1);
    EXPECT_NEAR(far[0], 6, 0.001);
    mesh->GetLineDistanceZone({128, 0, 0}, {128, 0, 0}, LightZones::WHOLE, far);
    EXPECT_NEAR(far[0], 6, 0.001) << "no line, but a point";
    // A scale of 0 can't be inverted, but the result must still be a number.
    mesh->SetTransform({100, 0, 0}, {0, 0, 0}, {1, 0, 0, 0});
    EXPECT_TRUE(std::isfinite(mesh->TransformPointToLocal({5, 5, 5}).x));
}

TEST_F(MeshTest, ReportsOnceThatItIsLoaded) {
    struct Holder : ZelObject {
        VisualParams* Params = nullptr;
    };

    const Ref<VisualParams> params = New<VisualParams>();
    params->Viewport = "ships";
    // No part has an empty name, so the root gets these textures. The model doesn't exist and is replaced by a simple
    // one.
    params->CrunchedData.Meshes = {
        {"ships/none", {{"", {{"", "_MainTex", "ships/paint.png", ""}, {"", "_BumpMap", "ships/lost.png", ""}}}}}};
    // Called only for the viewport it creates, which the meshes below find by the name in their
    // params.
    NewMesh();
    const auto mesh = New<GfxMesh>();
    mesh->Init(params);
    mesh->Load("ships/none", GfxMesh::LoadedCall::Make<&Listener::OnLoaded>(User.Get()));
    Stage.Content.Load();
    ASSERT_EQ(User->Answers, 1) << Log.Lines();
    ASSERT_EQ(User->Model, Ref<GfxDisplay3D>(mesh)) << "a bright box";
    // No transform has been set yet, and until then the scale of 0 keeps the model out of sight.
    EXPECT_EQ(mesh->Root()->LocalScale(), Vector3(0));
    EXPECT_NE(Log.Lines().find("There is no model ships/none"), std::string::npos);

    const auto late = New<GfxMesh>();
    late->Init(params);
    late->Load("ships/none", GfxMesh::LoadedCall::Make<&Listener::OnLoaded>(User.Get()));
    // Disposed between the request and the answer, so the listener must not hear of it.
    late->Dispose();
    Stage.Content.Load();
    EXPECT_EQ(User->Answers, 1);

    const auto lost = New<GfxMesh>();  // doesn't belong to any viewport
    lost->Load("ships/none", GfxMesh::LoadedCall::Make<&Listener::OnLoaded>(User.Get()));
    Stage.Content.Load();
    // Even without a viewport the caller gets an answer; otherwise it would wait forever.
    EXPECT_EQ(User->Answers, 2);
    lost->Dispose();

    Stage.Action->Reset();  // also ends the models in its viewports
    Scene.RunFrame();
    // The reset has already ended this mesh, but its holder may not know that. Both calls must be
    // harmless.
    mesh->SetTransform({}, {1, 1, 1}, {1, 0, 0, 0});
    mesh->Dispose();
}

TEST_F(MeshTest, EndedViewsLeakNothingWhileLoading) {
    auto set = New<ShapesParams>();
    set->Shapes.resize(1);
    set->Shapes[0].Url = "red";
    set->Shapes[0].Type = ShapeParams::ShapeType::Line;
    std::string before;
    for (int round = 0; round < 50; ++round) {
        // The first rounds fill whatever is kept after its first use, so the list to compare with
        // is taken after four of them.
        if (round == 4) before = ListLiveObjects();
        (void)NewMesh();
        std::vector<Ref<Disposable>> shown;
        for (int i = 0; i < 6; ++i) {
            auto stroke = New<GfxShape>();
            stroke->Init(PartOf(*set, set->Shapes[0]), "ships");
            const Ref<GfxMesh> mesh = NewMesh();
            mesh->Load("ships/none", GfxMesh::LoadedCall::Make<&Listener::OnLoaded>(User.Get()));
            shown.insert(shown.end(), {Ref<Disposable>(stroke), Ref<Disposable>(mesh)});
            // Lets the requests made so far advance, at a different place in each round, so that
            // views end in different stages of loading.
            if (i == round % 6) DataManager::Inst().Update();
        }
        // Every third round skips loading, so its requests are still open when the views end. Odd
        // rounds dispose the views before the reset, even rounds after it. The pattern repeats
        // after 6 rounds.
        if (round % 3) Stage.Content.Load();
        Gfx::Inst().Render(0);
        if (round % 2) SafeDispose(shown);
        Stage.Action->Reset();
        SafeDispose(shown);
        // The listener would keep the last model alive, and it would be listed as a leak.
        User->Model = nullptr;
        // Open requests, the world and the frame have to finish first, since objects may be held
        // until then.
        Stage.Content.Load();
        Scene.RunFrame();
        EndFrame();
    }
    EXPECT_EQ(ListLiveObjects(), before);
}

TEST_F(MeshTest, SwitchesBetweenMaterialOverrides) {
    SceneObject& object = *New<SceneObject>("part");
    MeshRenderer& renderer = AddPart(object, {}, {1, 1, 1});
    // Both textures show the same picture but are two objects, so the comparisons below tell which
    // one is in use.
    const Ref<Texture> paint = New<PixelTexture>(StandInImage()), newPaint = New<PixelTexture>(StandInImage());
    renderer.OwnMaterial()->Set("_MainTex", paint);
    const Ref<Material> own = renderer.SharedMaterial();
    auto& looks = object.Add<MeshMaterialOverrideComponent>();
    looks.materialInfos = {
        {.name = "VertexColor", .textureNames = {"_MainTex"}, .visibleFxIds = {}, .visibleLinkedObjectIds = {}}};

    looks.SwapMaterial("VertexColor");
    const Ref<Material> other = renderer.SharedMaterial();
    ASSERT_TRUE(other && other != own);
    EXPECT_EQ(other->GetTexture("_MainTex"), paint);
    // An unknown name leaves the renderer without a material, while "default" brings back its own.
    looks.SwapMaterial("nothing");
    EXPECT_FALSE(renderer.SharedMaterial());
    looks.SwapMaterial("default");
    EXPECT_EQ(renderer.SharedMaterial(), own);
    // The texture changes while the override isn't in use. UpdateTexture has to pass it on,
    // because the override is kept and not built anew on the next swap.
    own->Set("_MainTex", newPaint);
    looks.UpdateTexture("_MainTex");
    looks.SwapMaterial("VertexColor");
    EXPECT_EQ(renderer.SharedMaterial(), other);
    EXPECT_EQ(other->GetTexture("_MainTex"), newPaint);
}

TEST_F(MeshTest, EffectsDependOnQualityAndAnimations) {
    using Level = GfxQuality::Level;
    using ActiveState = FxQualityLevelComponent::ActiveState;

    // The settings are shared by all tests, so the destructor puts the level back even if the test
    // returns early.
    struct Quality {
        ~Quality() { GfxQualitySettings::Inst().FxEvents = Level::High; }
    } quality;

    // LowOnly fits nothing but the low level. The other levels are minimums.
    const struct {
        Level Needed, Quality;
        bool IsShown;
    } ROWS[] = {{Level::LowOnly, Level::Low, true}, {Level::LowOnly, Level::High, false},
        {Level::Low, Level::Low, true}, {Level::High, Level::Medium, false}, {Level::High, Level::High, true}};

    for (const auto& row : ROWS) {
        GfxQualitySettings::Inst().FxEvents = row.Quality;
        EXPECT_EQ(FxQualityLevelComponent::IsShown(row.Needed), row.IsShown)
            << EnumName(row.Needed) << " " << EnumName(row.Quality);
    }

    GfxQualitySettings::Inst().FxEvents = Level::Medium;
    SceneObject& ship = *New<SceneObject>("ship");
    New<SceneObject>("engine", &ship);
    auto& effects = ship.Add<FxQualityLevelComponent>();
    const auto add = [&](std::string_view place, ActiveState state, Level level) {
        auto& entry = effects.Instances.emplace_back();
        entry.Template = TemplateRef("glow");
        entry.HierarchyName = place;
        entry.ActiveState = state;
        entry.Quality = level;
    };
    // An empty place means the ship itself. At medium quality the third effect is left out because
    // it needs High, and the fourth has no object to belong to and is only logged.
    add("", ActiveState::Always, Level::Low);
    add("engine", ActiveState::OnAnimActivate, Level::Low);
    add("engine", ActiveState::OnAnimDeactivate, Level::High);
    add("mast", ActiveState::Always, Level::Low);
    effects.CreateTemplates(false);
    const auto shown = [&] {
        std::string text;
        // The visitor returns false to go on, after the comma has dropped the text. Hidden objects
        // are skipped, so the names are those of visible ones, parents before their children.
        ship.VisitSubtree(Inactive::SKIP, [&](SceneObject& object) { return text += object.Name() + " ", false; });
        return text;
    };
    EXPECT_EQ(shown(), "ship engine Glow(Clone) ");
    EXPECT_NE(Log.Lines().find("references child name in its hierarchy mast"), std::string::npos);
    effects.TriggerAnimation("activate");
    EXPECT_EQ(shown(), "ship engine Glow(Clone) Glow(Clone) ");
    // Another animation ends the effect of "activate", but the one that is always on stays.
    effects.TriggerAnimation("salute");
    EXPECT_EQ(shown(), "ship engine Glow(Clone) ");
    effects.SetVisibleAll(false);
    // There are only four entries, so the index 7 must be ignored.
    effects.SetVisible(7, true);
    EXPECT_EQ(shown(), "ship engine ");
}

}  // namespace qd
