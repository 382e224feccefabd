#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Base/Workers.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Graphics/ParticleSystem.h"
#include "Platform/Graphics/Screen.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedConsole.h"
#include "Tests/Support/PictureScene.h"
#include <gtest/gtest.h>

using namespace qd;

namespace {

constexpr Color32 PLAIN(255, 255, 255), RED(255, 0, 0), GREEN(0, 255, 0), BLUE(0, 0, 255);

Color32 PixelAt(const Image& image, float x, float yFromBottom) {
    const uint8_t* pixel = image.At(static_cast<int>(x), image.Height - 1 - static_cast<int>(yFromBottom));
    return {pixel[0], pixel[1], pixel[2]};
}

Ref<PixelTexture> Dot(Color32 color) {
    auto texture = New<PixelTexture>(1, 1);
    texture->SetPixels(std::span<const Color32>(&color, 1));
    return texture;
}

}  // namespace

// A point must be drawn where the camera says, and the position on the screen must lead back to the same point.
TEST(Camera, ConvertsBetweenScreenAndWorldAsDrawn) {
    struct Row {
        const char* Name;
        bool IsOrthographic, IsMirrored, HasTarget;
        float Aspect;
    };

    for (const Row& row : {Row{"plain", true, false, false, 0}, Row{"mirrored", true, true, false, 0},
             Row{"perspective", false, false, false, 0}, Row{"mirrored perspective", false, true, false, 0},
             Row{"into a texture", true, true, true, 0}, Row{"own aspect", false, false, true, 3}}) {
        SCOPED_TRACE(row.Name);
        PictureScene scene(300, 200);
        Camera& camera = scene.AddCamera(100);
        camera.SetOrthographic(row.IsOrthographic);
        camera.SetMirrored(row.IsMirrored);
        camera.SetNearAndFar(1, 1000);
        camera.SetAspect(row.Aspect);
        camera.Object().SetPosition({10, 20, -100});
        camera.Object().SetRotation(FromEuler({5, -10, 30}));
        if (row.HasTarget) camera.SetTarget(New<RenderTexture>(160, 120));

        const Vector3 point(25, 10, 20);
        scene.AddSprite({-4, -4, 8, 8}, GREEN, 0, point);
        scene.Draw();
        const Vector3 seen = camera.WorldToScreen(point);
        const Image image = row.HasTarget ? camera.Target()->ReadPixels() : Screen::ReadPixels();
        EXPECT_EQ(PixelAt(image, seen.x, seen.y), GREEN);
        EXPECT_LT(length(camera.ScreenToWorld(seen) - point), 0.01f);
        const Ray ray = camera.ScreenRay(Vector2(seen));
        EXPECT_LT(length(cross(point - ray.Origin, ray.Direction)), 0.01f);
        EXPECT_LT(camera.WorldToScreen(camera.Object().ToWorld({0, 0, -5})).z, 0);
    }
}

TEST(Rendering, DrawsInOrderOfQueueThenDistanceThenCreation) {
    PictureScene scene(60, 20);
    scene.AddCamera(10);
    constexpr Rect LEFT{-30, -10, 20, 20}, MIDDLE{-10, -10, 20, 20}, RIGHT{10, -10, 20, 20};
    scene.AddSprite(LEFT, RED, 34999, {0, 0, 900});
    scene.AddSprite(LEFT, GREEN, 2999, {0, 0, -900});
    scene.AddSprite(MIDDLE, RED, 5, {0, 0, 10});
    scene.AddSprite(MIDDLE, GREEN, 5, {0, 0, 11});
    scene.AddSprite(RIGHT, GREEN, 5, {0, 0, 10});
    scene.AddSprite(RIGHT, RED, 5, {0, 0, 10});
    scene.Draw();
    const Image image = Screen::ReadPixels();
    for (float x : {10.0f, 30.0f, 50.0f}) EXPECT_EQ(PixelAt(image, x, 10), RED) << x;
}

TEST(Rendering, OneMeshCanBeDrawnWithSeveralMaterials) {
    const Ref<Window> window = OpenTestWindow(40, 10);
    const Ref<Mesh> mesh = New<Mesh>();
    {
        SpriteWriter writer(*mesh);
        for (int i = 0; i < 4; ++i) writer.Add({float(i * 10), 0, 10, 10}, {0, 0, 1, 1}, PLAIN);
    }
    const Ref<Material> red = New<Material>("TexturedColorSprite"), green = red->Clone();
    red->Set("_MainTex", Dot(RED));
    green->Set("_MainTex", Dot(GREEN));
    Painter::Begin({Screen::Target(),
        Orthographic(5, 4, -1, 1) * PlacementMatrix({-20, -5, 0}, Quaternion(1, 0, 0, 0), Vector3(1))});
    Painter::Clear(Clearing::COLOR_AND_DEPTH, Color::BLACK);
    Painter::Draw({.DrawnMesh = mesh.Get(), .Part = {1, 1}, .DrawnMaterial = red.Get()});
    Painter::Draw({.DrawnMesh = mesh.Get(), .Part = {3}, .DrawnMaterial = green.Get()});
    // there are no such quads, so nothing is drawn
    Painter::Draw({.DrawnMesh = mesh.Get(), .Part = {4, 2}, .DrawnMaterial = green.Get()});
    Painter::End();
    const Image image = Screen::ReadPixels();
    const Color32 expected[] = {{0, 0, 0}, RED, {0, 0, 0}, GREEN};
    for (int i = 0; i < 4; ++i) EXPECT_EQ(PixelAt(image, float(i * 10 + 5), 5), expected[i]) << i;
    window->Present();
    EXPECT_EQ(Graphics::LastFrame().Calls, 2);
}

TEST(Rendering, TrianglesCanBeDrawnWithoutIndices) {
    PictureScene scene(20, 20);
    scene.AddCamera(10);
    constexpr Color32 RED(255, 0, 0);
    const SpriteVertex corners[] = {{{-10, -10, 0}, {}, RED}, {{10, -10, 0}, {}, RED}, {{-10, 10, 0}, {}, RED}};
    Mesh& mesh = *scene.Add("VertexColor", nullptr, 0).GetMesh();
    mesh.SetVertices(std::span<const SpriteVertex>(corners));
    mesh.SetShape(MeshShape::TRIANGLES);
    scene.Draw();
    const Image image = Screen::ReadPixels();
    EXPECT_EQ(*image.At(3, 16), 255);
    EXPECT_EQ(*image.At(16, 3), 0);
}

// Rows of a scrolled list fade out at its upper edge. What lies below must stay as it is, even if it belongs to the
// same quad.
TEST(Rendering, FadingAreasLeaveNoBorderLine) {
    const Ref<Window> window = OpenTestWindow(10, 40);
    const Ref<Mesh> mesh = New<Mesh>();
    {
        SpriteWriter writer(*mesh);
        writer.SetFade(36, 16);
        writer.Add({0, 0, 10, 40}, {0, 0, 1, 1}, PLAIN);
    }
    const Ref<Material> look = New<Material>("TexturedColorSprite");
    look->Set("_MainTex", Dot(RED));
    Painter::Begin({Screen::Target(),
        Orthographic(20, 0.25f, -1, 1) * PlacementMatrix({-5, -20, 0}, Quaternion(1, 0, 0, 0), Vector3(1))});
    Painter::Clear(Clearing::COLOR_AND_DEPTH, Color::BLACK);
    Painter::Draw({.DrawnMesh = mesh.Get(), .DrawnMaterial = look.Get()});
    Painter::End();
    const Image image = Screen::ReadPixels();
    window->Present();
    EXPECT_EQ(PixelAt(image, 5, 18.5f), RED);
    EXPECT_NEAR(PixelAt(image, 5, 28.5f).r, RED.r / 2, 8);
    EXPECT_EQ(PixelAt(image, 5, 37.5f), Color32(0, 0, 0));
}

TEST(Rendering, SkipsModelsOutsideTheView) {
    const struct {
        const char* Name;
        Vector3 Place;
        float Turn, Scale;
        bool IsDrawn;
    } ROWS[] = {
        {"in the middle", {0, 0, 5}, 0, 1, true},
        {"at the side", {34, 0, 0}, 0, 1, true},
        {"beside it", {40, 0, 0}, 0, 1, false},
        {"above it", {0, 20, 0}, 0, 1, false},
        {"large", {40, 0, 0}, 0, 3, true},
        {"hidden by its size", {0, 0, 0}, 0, 0, false},
        {"seen by a turned camera", {0, 20, 0}, 90, 1, true},
    };

    for (const auto& row : ROWS) {
        PictureScene scene(60, 20);
        scene.AddCamera(10).Object().SetRotation(AngleAxis(row.Turn, AXIS_Z));
        MeshRenderer& model = scene.AddSprite({-5, -5, 10, 10}, RED, 0, row.Place);
        model.GetMesh()->CalculateBounds();
        model.Object().SetLocalScale(Vector3(row.Scale));
        scene.Draw();
        EXPECT_EQ(Graphics::LastFrame().Calls, row.IsDrawn) << row.Name;
    }
}

TEST(Rendering, CountsDrawCallsExactlyAndAllocatesNothing) {
    PictureScene scene(300, 200);
    Camera& camera = scene.AddCamera(100);
    const Ref<Texture> textures[] = {Dot(RED), Dot(GREEN), Dot(BLUE)};
    std::vector<MeshRenderer*> renderers;
    for (int i = 0; i < 9; ++i) renderers.push_back(&scene.Add("TexturedColorSprite", textures[i / 3], i));
    const Ref<Mesh> single = New<Mesh>();
    SpriteWriter(*single).Add({0, 0, 10, 10}, {0, 0, 1, 1}, PLAIN);
    const Ref<Material> singleLook = renderers[0]->SharedMaterial()->Clone();
    singleLook->SetQueue(100);
    ShaderValues values;

    auto frame = [&](int number) {
        for (MeshRenderer* renderer : renderers) {
            SpriteWriter writer(*renderer->GetMesh());
            for (int i = 0; i < 500 - number; ++i)
                writer.Add({float(i % 100), float(i / 100), 1, 1}, {0, 0, 1, 1}, PLAIN);
        }
        values.Set("_Alpha", float(number));
        camera.DrawOnce(single, Matrix4(1), singleLook, values);
        scene.Draw();
    };
    for (int i = 0; i < 3; ++i) frame(i);
    EXPECT_EQ(Graphics::LastFrame().Calls, 10);
    EXPECT_EQ(Graphics::LastFrame().TextureChanges, 3);  // green, blue, and then red again for the next frame
    EXPECT_EQ(Graphics::LastFrame().ShaderChanges, 0);

    const size_t before = CountAllocations();
    frame(3);
    EXPECT_EQ(CountAllocations() - before, 0u);
}

// The driver uses the numbers of deleted textures and buffers again for new ones.
TEST(Rendering, ReusedTextureAndBufferNumbersShowTheNewContent) {
    PictureScene scene(40, 20);
    scene.AddCamera(10).SetDepth(1);
    for (Color32 color : {RED, GREEN, BLUE}) {
        Camera& inner = scene.AddCamera(10);
        inner.SetTarget(New<RenderTexture>(20, 20));
        inner.SetBackground(color);
        MeshRenderer& shown = scene.AddSprite({0, -10, 20, 20}, PLAIN, 0, {}, inner.Target());
        MeshRenderer& left = scene.AddSprite({-20, -10, 20, 20}, color);
        scene.Draw();
        const Image image = Screen::ReadPixels();
        EXPECT_EQ(PixelAt(image, 10, 10), color);
        EXPECT_EQ(PixelAt(image, 30, 10), color);
        for (Component* component :
            {static_cast<Component*>(&inner), static_cast<Component*>(&shown), static_cast<Component*>(&left)})
            component->Object().DestroyNow();
        EndFrame();
    }
    // The memory of a target to which nothing was drawn is created while its picture is drawn.
    scene.AddSprite({-20, -10, 20, 20}, PLAIN, 0, {}, New<RenderTexture>(8, 8));
    scene.AddSprite({0, -10, 20, 20}, RED, 1);
    scene.Draw();
    EXPECT_EQ(PixelAt(Screen::ReadPixels(), 30, 10), RED);
}

TEST(Rendering, OwnMaterialIsACopyOfTheSharedOne) {
    PictureScene scene(60, 20);
    MeshRenderer& first = scene.AddSprite({0, 0, 1, 1}, PLAIN);
    const Ref<Material> shared = first.SharedMaterial();
    shared->Set("_Alpha", 1);
    const Ref<Material> own = first.OwnMaterial();
    EXPECT_EQ(first.OwnMaterial(), own);
    EXPECT_EQ(own->Name(), "(Clone)");
    shared->Set("_Alpha", 2);
    EXPECT_EQ(own->GetFloat("_Alpha"), 1);

    MeshRenderer& copy = *first.Object().Instantiate().Get<MeshRenderer>();
    EXPECT_EQ(copy.GetMesh(), first.GetMesh());
    copy.OwnMaterial()->Set("_Alpha", 3);
    EXPECT_EQ(first.OwnMaterial()->GetFloat("_Alpha"), 1);
}

// Draws something transparent to a target, and then shows that target. This must look the same as drawing directly.
TEST(Rendering, DrawingThroughATargetLooksLikeDrawingDirectly) {
    struct Row {
        const char* Name;
        float Source, Target;
        int Samples;
    };

    for (const Row& row : {Row{"mixed", 5, 10, 0}, Row{"mixed, smoothed", 5, 10, 4}, Row{"added", 5, 1, 0}}) {
        SCOPED_TRACE(row.Name);
        PictureScene scene(40, 20);
        Camera& camera = scene.AddCamera(10);
        camera.SetBackground({0.4f, 0.4f, 0.4f});
        camera.SetLayers({~(1u << 5)});
        Camera& inner = scene.AddCamera(10, -1);
        inner.SetLayers({1u << 5});
        inner.SetBackground(Color::CLEAR);
        inner.SetTarget(New<RenderTexture>(20, 20));
        inner.Target()->SetSmoothing(row.Samples);
        const auto add = [&](float x, int layer) {
            MeshRenderer& sprite = scene.AddSprite({x, -10, 20, 20}, {255, 200, 100, 100});
            sprite.Object().SetLayer(layer);
            sprite.SharedMaterial()->Set("_AlphaSrcBlend", row.Source);
            sprite.SharedMaterial()->Set("_AlphaDstBlend", row.Target);
        };
        add(-20, 0);  // draws directly
        add(-10, 5);  // draws to the target, which is shown beside the first one
        scene.AddSprite({0, -10, 20, 20}, PLAIN, 1, {}, inner.Target());
        scene.Draw();
        const Image image = Screen::ReadPixels();
        const Color32 expected = PixelAt(image, 10, 10), seen = PixelAt(image, 30, 10);
        EXPECT_GT(expected.r, 140);
        for (auto channel : {&Color32::r, &Color32::g, &Color32::b}) EXPECT_NEAR(seen.*channel, expected.*channel, 1);
    }
}

TEST(Texture, ReturnsThePixelsThatWereSet) {
    PictureScene scene(20, 20);
    const std::vector<Color32> pixels = {
        {1, 2, 3, 4}, {5, 6, 7, 8}, {9, 10, 11, 12}, {13, 14, 15, 16}, {17, 18, 19, 20}, {21, 22, 23, 24}};
    for (PixelFormat format : {PixelFormat::RGBA, PixelFormat::RGB, PixelFormat::COVERAGE}) {
        SCOPED_TRACE(static_cast<int>(format));
        auto texture = New<PixelTexture>(3, 2, format);
        texture->SetPixels(pixels);
        const std::vector<Color32> waiting = texture->GetPixels();
        ASSERT_TRUE(texture->Bind(0));
        EXPECT_EQ(texture->GetPixels(), waiting);
        Image row(3, 2, format);
        std::ranges::fill(row.Pixels, uint8_t(99));
        texture->SetRows(row, 1, 2);  // the lower row; the driver already has this texture
        std::vector<Color32> changed = texture->GetPixels();
        EXPECT_EQ(changed[0].a, format == PixelFormat::RGB ? 255 : 99);
        EXPECT_EQ(changed[3], waiting[3]);
    }
    CapturedConsole console;
    New<PixelTexture>(3, 3)->SetPixels(pixels);
    EXPECT_NE(console.Lines().find("6 were given"), std::string::npos);
}

// Worker threads create textures, too. `StaticDrawCache` relies on this number to notice changes.
TEST(Texture, CountsChangesFromAllThreads) {
    constexpr uint32_t WORKS = 8, CHANGES = 1'000'000;
    const uint32_t before = Texture::Changes();
    for (uint32_t i = 0; i < WORKS; ++i)
        Workers::Run([] {
            const auto texture = New<PixelTexture>(1, 1);
            for (uint32_t k = 0; k < CHANGES; ++k) texture->SetWrap(k % 2 ? TextureWrap::CLAMP : TextureWrap::REPEAT);
        });
    Workers::Finish();
    EXPECT_EQ(Texture::Changes() - before, WORKS * CHANGES);
}

TEST(Material, IsReadFromAFile) {
    const std::string folder = testing::TempDir() + "materials";
    std::string problem;
    ASSERT_TRUE(WriteFile(folder + "/GameAssets/Dot.png", WritePng(Image(1, 1)), &problem)) << problem;
    ASSERT_TRUE(WriteFile(folder + "/GameAssets/Good.mat",
        R"({"Name": "Stars", "Shader": "TexturedColorSprite", "Queue": 12, "Keywords": ["USE_ALPHA_TEXTURES"],
        "Tags": {"_BumpMap": "small"}, "Values": {"_MainTex": "GameAssets/Dot.png", "_Color": "#FF000080", "_Alpha": 0.5, "_LightDir": [1, 2]}})"));
    ASSERT_TRUE(WriteFile(
        folder + "/GameAssets/Bad.mat", R"({"Shader": "TexturedColorSprite", "Values": {"_Color": [1, 2, 3, 4, 5]}})"));
    Assets::SetFolder(folder);
    const Ref<ZelObject> good = Assets::LoadNow("GameAssets/Good.mat", MATERIAL_KIND);
    const auto& material = dynamic_cast<Material&>(*good);
    EXPECT_EQ(material.Queue(), 12);
    EXPECT_EQ(material.Tag("_BumpMap"), "small");
    EXPECT_TRUE(material.IsKeywordEnabled("USE_ALPHA_TEXTURES"));
    EXPECT_EQ(material.GetTexture("_MainTex")->Width(), 1);
    EXPECT_EQ(Color32(material.GetColor("_Color")), Color32(255, 0, 0, 128));
    EXPECT_EQ(material.GetVector("_LightDir"), Vector4(1, 2, 0, 0));

    CapturedConsole console;
    // replaced by a material that is easy to notice
    EXPECT_TRUE(Assets::LoadNow("GameAssets/Bad.mat", MATERIAL_KIND));
    EXPECT_NE(console.Lines().find("Bad.mat can't be read: .Values._Color: expected"), std::string::npos);
    Assets::SetFolder("");
}

TEST(ParticleSystem, ParticlesAppearMoveAndEnd) {
    Clock::Manual clock;
    PictureScene scene(200, 100);
    scene.AddCamera(50);
    auto object = New<SceneObject>("Sparks");
    ParticleSystem& sparks = object->Add<ParticleSystem>();
    sparks.SetMaterial(New<Material>("TexturedColorSprite"));
    Reading reading;
    ASSERT_TRUE(ReadFields(sparks,
        Json::parse(
            R"({"m_Rate": 10, "m_Lifetime": 2, "m_Velocity": [20, 0, 0], "m_Limit": 15, "m_EndColor": "#FFFFFF"})"),
        reading));
    auto pass = [&](double seconds) {
        clock.Advance(seconds);
        scene.Draw();
    };
    pass(0);
    pass(1);
    EXPECT_EQ(sparks.Count(), 10u);
    pass(0.25);
    pass(0.25);
    EXPECT_EQ(sparks.Count(), 15u);  // the largest number of particles
    // where a particle is after half a second with 20 units per second
    EXPECT_EQ(PixelAt(Screen::ReadPixels(), 110, 50), PLAIN);
    sparks.Stop();
    pass(1.6);
    EXPECT_EQ(sparks.Count(), 5u);
    sparks.Emit(3);
    EXPECT_EQ(sparks.Count(), 8u);
    pass(2.1);
    EXPECT_EQ(sparks.Count(), 0u);
}

TEST(ParticleSystem, EmitsAlongTheWholePathOfAMovingObject) {
    Clock::Manual clock;
    PictureScene scene(200, 100);
    scene.AddCamera(50);
    auto object = New<SceneObject>("Engine");
    object->SetLocalScale(Vector3(0.5f));
    ParticleSystem& smoke = object->Add<ParticleSystem>();
    smoke.SetMaterial(New<Material>("TexturedColorSprite"));
    Reading reading;
    ASSERT_TRUE(ReadFields(smoke,
        Json::parse(
            R"({"m_Rate": 100, "m_Lifetime": 2, "m_Size": 8, "m_StaysInWorld": true, "m_EndColor": "#FFFFFF"})"),
        reading));
    auto pass = [&](double seconds) {
        clock.Advance(seconds);
        scene.Draw();
    };
    object->SetPosition({-80, 0, 0});
    pass(0);
    object->SetPosition({80, 0, 0});  // moves within a single frame
    pass(0.5);
    const Image image = Screen::ReadPixels();
    for (int x = 30; x <= 180; x += 10) EXPECT_EQ(PixelAt(image, float(x), 50), PLAIN) << x;
    EXPECT_EQ(PixelAt(image, 100, 53), Color32(0, 0, 0));  // the particles have half of their size

    object->SetActive(false);
    pass(0.1);
    object->SetActive(true);
    pass(0);
    EXPECT_EQ(smoke.Count(), 0u);
}
