// Draws 20,000 sprites of 8 atlases, some of which move, compared with SDL's own renderer on the same driver.
#include "Benchmarks/Support/Goals.h"
#include "Benchmarks/Support/SdlSprites.h"
#include "Lib/Engine/Graphics/GfxSprite.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Window.h"
#include "Tests/Support/GfxStage.h"

namespace qd {
namespace {

constexpr int ATLASES = 8;

std::vector<std::pair<std::string, std::string>> AtlasFiles() {
    std::vector<std::pair<std::string, std::string>> files;
    std::string manifest;
    for (int atlas = 0; atlas < ATLASES; ++atlas) {
        const std::string name = "atlases/a" + ToText(atlas);
        std::string frames;
        for (int i = 0; i < 256; ++i)
            frames += FillPlaceholders(
                R"({0}{"Key": "{1}", "FrameInfo": [{"Umin": {2}, "Umax": {3}, "Vmin": {4}, "Vmax": {5}}]})",
                i ? "," : "", ToText(atlas) + "." + ToText(i) + "x", i % 16 / 16.0, (i % 16 + 1) / 16.0, i / 16 / 16.0,
                (i / 16 + 1) / 16.0);
        files.emplace_back(name + ".png", WritePng(AtlasImage(atlas)));
        files.emplace_back(name + ".asset",
            R"({"is": "AtlasFrameParams", "Size": [256, 256], "Url": ")" + name + R"(.png", "Frames": [)" + frames
                + "]}");
        manifest += name + ".asset:" + ToText(atlas) + "\n";
    }
    files.emplace_back("data/atlasmanifest.txt", manifest);
    return files;
}

// Sprites from several atlases. `Move` changes the positions of the first `moving` sprites.
struct SpriteField {
    explicit SpriteField(int count) {
        Stage.Seen->SetSize(HEIGHT / 2);
        Stage.Seen->Object().SetPosition({WIDTH / 2, HEIGHT / 2, 0});
        Stage.Action->CreateViewport({.Name = "layer"});
        std::vector<Ref<GfxTextureAtlas>> atlases;
        for (int i = 0; i < ATLASES; ++i) atlases.push_back(Stage.Load(ToText(i)));
        for (int i = 0; i < count; ++i) {
            DisplayParams params;
            params.Url = ToText(i % ATLASES) + "." + ToText(i % 256) + "x";
            Sprites.push_back(New<GfxSprite>("layer", atlases[static_cast<size_t>(i % ATLASES)], params));
        }
    }

    void Move(int moving, int frame) {
        for (int i = 0; i < std::ssize(Sprites); ++i) {
            const SpritePlace place = PlaceOf(i, i < moving ? frame : 0);
            Sprites[static_cast<size_t>(i)]->SetPosition({place.X, place.Y});
        }
    }

    World Scene;
    GfxStage Stage{AtlasFiles()};
    std::vector<Ref<GfxSprite>> Sprites;
};

void GfxFrames(benchmark::State& state) {
    std::string problem;
    Ref<Window> window = Window::Open({.Width = WIDTH, .Height = HEIGHT, .IsHeadless = true}, problem);
    if (!window) return state.SkipWithError(problem.c_str());
    SpriteField field(static_cast<int>(state.range(0)));
    const auto drawing = New<SceneRenderer>(field.Scene);
    int frame = 0;
    for (auto _ : state) {
        field.Move(static_cast<int>(state.range(1)), ++frame);
        Gfx::Inst().Render(0.01f);
        field.Scene.RunFrame();
        window->Present();
        glFinish();
    }
    state.counters["calls"] = Graphics::LastFrame().Calls;
}

void BatchUpdate(benchmark::State& state) {
    SpriteField field(static_cast<int>(state.range(0)));
    const int moving = static_cast<int>(state.range(1));
    field.Move(0, 0);
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (int i = 0; i < moving; ++i) {
            const SpritePlace place = PlaceOf(i, frame);
            field.Sprites[static_cast<size_t>(i)]->SetPosition({place.X, place.Y});
        }
        Gfx::Inst().Render(0.01f);
    }
}

BENCHMARK(GfxFrames)
    ->ArgNames({"sprites", "moving"})
    ->Args({20000, 0})
    ->Args({20000, 1000})
    ->Args({20000, 20000})
    ->Unit(benchmark::kMicrosecond)
    ->UseRealTime();
BENCHMARK(SdlFrame)->ArgNames({"sprites", "textures"})->Args({20000, 8})->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(BatchUpdate)
    ->ArgNames({"sprites", "moving"})
    ->Args({1000, 1000})
    ->Args({20000, 1000})
    ->Args({20000, 20000})
    ->Unit(benchmark::kMicrosecond);

GOAL_RATIO("a frame of 20,000 sprites of 8 atlases, all moving", "GfxFrames/sprites:20000/moving:20000/real_time",
    "SdlFrame/sprites:20000/textures:8/real_time", 0.7);
GOAL_TIME("1,000 of 20,000 sprites move: 50 ns each", "BatchUpdate/sprites:20000/moving:1000", 50us);

}  // namespace
}  // namespace qd
