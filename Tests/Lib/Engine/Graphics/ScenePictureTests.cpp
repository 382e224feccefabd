// Compares what the renderer draws with saved pictures, once with a normal camera and once with one that swaps top and
// bottom.
#include "Lib/Core/Math/Hermite2d.h"
#include "Lib/Engine/Graphics/GfxRenderActionDebug.h"
#include "Lib/Engine/Graphics/GfxSprite.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Tests/Support/GfxStage.h"
#include "Tests/Support/Pictures.h"

namespace qd {
namespace {

Ref<GfxSprite> Show(GfxStage& stage, std::string_view viewport, std::string_view picture, const Vector2& place,
    const Vector2& size, float depth) {
    DisplayParams params;
    params.Url = picture;
    params.BitmapParams.Area = {0, 0, size.x, size.y};
    // The hot spot is half the size, so place is the centre of the sprite and not a corner.
    params.BitmapParams.HotSpot = size * 0.5f;
    const auto sprite = New<GfxSprite>(viewport, stage.Load(picture), params);
    sprite->SetPosition(place);
    sprite->SetDepth(depth);
    return sprite;
}

Color32 PixelAt(const Image& image, int x, int y) {
    const uint8_t* pixel = image.At(x, y);
    return {pixel[0], pixel[1], pixel[2]};
}

}  // namespace

TEST(ScenePictures, MatchWithPlainAndMirroredCamera) {
    const Ref<Window> window = OpenTestWindow(640, 400);
    for (const bool isMirrored : {false, true}) {
        SCOPED_TRACE(isMirrored ? "mirrored" : "plain");
        World scene;
        GfxStage stage;
        const auto drawing = New<SceneRenderer>(scene);
        stage.Seen->SetMirrored(isMirrored);
        stage.Seen->SetBackground({0.05f, 0.07f, 0.12f});
        GfxViewport& ground = stage.Action->CreateViewport({.Name = "ground"});
        // The arrows overlap, and the one created first has the larger depth. Sorting by depth has
        // to put it in front, whatever the order of creation.
        ground.AutoSort = true;
        stage.Action->CreateViewport({.Name = "glow_add"});
        stage.Action->CreateViewport({.Name = "labels"});

        std::vector<Ref<GfxDisplay>> displays = {// the first one is in front
            Show(stage, "ground", "arrow", {-200, 0}, {160, 160}, 2),
            Show(stage, "ground", "arrow", {-160, 40}, {160, 160}, 1),
            Show(stage, "ground", "red", {60, -60}, {100, 60}, 0),
            Show(stage, "glow_add", "green", {100, -60}, {100, 60}, 0),
            Show(stage, "ground", "green", {5000, 0}, {100, 60}, 0)};
        const Ref<GfxText> text = Gfx::Inst().CreateText(40, "labels");
        text->SetText("Fleet 7");
        text->SetPosition({20, 60});
        GfxRenderActionDebug& debug = stage.Action->Debug();
        debug.AddCircle({230, 100}, 60, 24, {255, 220, 80});
        debug.AddQuad({210, 80, 0}, {250, 120, 0}, {80, 160, 255, 120});
        debug.AddText("debug", {8, 8}, GfxRenderActionDebug::In::PIXELS);
        Gfx::Inst().Render(0);
        scene.RunFrame();

        // The pixels are read before Present, because the back buffer need not keep them
        // afterwards.
        const Image picture = Screen::ReadPixels();
        // Turns a place measured from the centre into a pixel. at(30, -60) reads column 350 and
        // row 259 with the plain camera, row 140 with the mirrored one. The two add up to 399, the
        // last row, so both passes check the same point of the scene.
        const auto at = [&](int x, int y) { return PixelAt(picture, 320 + x, isMirrored ? 200 + y : 199 - y); };
        EXPECT_EQ(at(-270, -70), Color32(255, 255, 255)) << "the corner of the arrow, where y is small";
        EXPECT_EQ(at(-130, 70), Color32(70, 80, 100)) << "the one of the larger depth is in front";
        // The red sprite covers x from 10 to 110 and the glowing one from 50 to 150, so 30 shows
        // red alone and 80 shows both.
        EXPECT_EQ(at(30, -60), Color32(220, 40, 30));
        EXPECT_EQ(at(80, -60), Color32(255, 230, 90)) << "what glows adds to what is behind it";
        ExpectPicture(isMirrored ? "renderer-mirrored" : "renderer");
        window->Present();
        const DrawCounts counts = Graphics::LastFrame();
        EXPECT_EQ(counts.Calls, 7) << "3 atlases and viewports, the text, the debug lines, triangles and text";
        for (const auto& display : displays) display->Dispose();
    }
}

TEST(ScenePictures, EndedViewsLeakNothingWhileLoading) {
    World scene;
    GfxStage stage;
    std::string before;
    for (int round = 0; round < 50; ++round) {
        // The first two rounds may create objects that stay for good, so the list to compare with
        // is taken only after them.
        if (round == 2) before = ListLiveObjects();

        struct Entity : Disposable {
            void OnLoaded(Ref<GfxTextureAtlas> atlas) {
                DisplayParams params;
                params.Url = "red";
                Shown = New<GfxSprite>("layer", atlas, params);
            }

            void Dispose() override {
                SafeDispose(Shown);
                Disposable::Dispose();
            }

            Ref<GfxSprite> Shown;
        };

        stage.Action->CreateViewport({.Name = "layer"});
        std::vector<Ref<Entity>> entities;
        for (int i = 0; i < 20; ++i) {
            entities.push_back(New<Entity>());
            AtlasLoader::Load("red", GfxTextureAtlas::LoadedCall::Make<&Entity::OnLoaded>(entities.back().Get()));
            // Loading moves on in the middle of the requests, at a place that shifts with the
            // round. In round 23 it is after the fourth request.
            if (i == round % 20) DataManager::Inst().Update();
        }
        // In rounds divisible by 3 the loading is left unfinished, so no sprite is shown. The
        // entities are then disposed while their calls are pending, and the later Load must not
        // leave sprites behind.
        if (round % 3) stage.Content.Load();
        Gfx::Inst().Render(0);
        EXPECT_EQ(stage.Shown("layer # atlases/colors.asset").size() / 4, round % 3 ? 20u : 0u);
        // Odd rounds dispose the entities while the viewport is in place, even ones after Reset.
        // Together with the loading by threes, six rounds go through all combinations. In odd
        // rounds the second SafeDispose has to cope with what the first one left.
        if (round % 2) SafeDispose(entities);
        stage.Action->Reset();
        SafeDispose(entities);
        stage.Content.Load();
        scene.RunFrame();
        EndFrame();
    }
    EXPECT_EQ(ListLiveObjects(), before);
}

}  // namespace qd
