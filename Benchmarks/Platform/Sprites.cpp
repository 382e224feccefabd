// Sets up and draws 5,000 sprites a frame, compared with SDL's own renderer on the same driver.
#include "Benchmarks/Support/Goals.h"
#include "Benchmarks/Support/SdlSprites.h"
#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Graphics/Texture.h"
#include "Tests/Support/Pictures.h"

namespace qd {

constexpr int SPRITES = 5000;

void WriteSprite(SpriteWriter& writer, int sprite, int frame) {
    const SpritePlace place = PlaceOf(sprite, frame);
    constexpr float STEP = float(SIDE) / ATLAS;
    writer.Add({place.X, place.Y, SIDE, SIDE}, {place.Frame % 16 * STEP, place.Frame / 16 * STEP, STEP, STEP},
        {255, 255, 255});
}

void SpriteFrame(benchmark::State& state) {
    const Ref<Window> window = OpenTestWindow(WIDTH, HEIGHT);
    const auto textures = static_cast<size_t>(state.range(0));
    std::vector<Ref<Mesh>> meshes;
    std::vector<Ref<Material>> looks;
    for (size_t i = 0; i < textures; ++i) {
        meshes.push_back(New<Mesh>());
        looks.push_back(New<Material>("TexturedColorSprite"));
        looks.back()->Set("_MainTex", New<PixelTexture>(AtlasImage(static_cast<int>(i))));
    }
    const Matrix4 view = Orthographic(HEIGHT / 2, float(WIDTH) / HEIGHT, -1, 1)
        * PlacementMatrix({-WIDTH / 2, -HEIGHT / 2, 0}, Quaternion(1, 0, 0, 0), Vector3(1));
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        Painter::Begin({Screen::Target(), view});
        Painter::Clear(Clearing::COLOR_AND_DEPTH, Color::BLACK);
        for (size_t i = 0; i < textures; ++i) {
            {
                SpriteWriter writer(*meshes[i]);
                for (int sprite = static_cast<int>(i); sprite < SPRITES; sprite += static_cast<int>(textures))
                    WriteSprite(writer, sprite, frame);
            }
            Painter::Draw({.DrawnMesh = meshes[i].Get(), .DrawnMaterial = looks[i].Get()});
        }
        window->Present();
        glFinish();
    }
    state.counters["calls"] = Graphics::LastFrame().Calls;
}

void SpriteSetUp(benchmark::State& state) {
    auto mesh = New<Mesh>();
    for (auto _ : state) {
        SpriteWriter writer(*mesh);
        for (int sprite = 0; sprite < SPRITES; ++sprite) WriteSprite(writer, sprite, 0);
    }
    state.SetItemsProcessed(state.iterations() * SPRITES);
}

BENCHMARK(SpriteFrame)->ArgName("textures")->Arg(1)->Arg(8)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(SdlFrame)
    ->ArgNames({"sprites", "textures"})
    ->Args({SPRITES, 1})
    ->Args({SPRITES, 8})
    ->Unit(benchmark::kMicrosecond)
    ->UseRealTime();
BENCHMARK(SpriteSetUp)->Unit(benchmark::kMicrosecond);

GOAL_RATIO("draw 5,000 sprites of one atlas", "SpriteFrame/textures:1/real_time",
    "SdlFrame/sprites:5000/textures:1/real_time", 0.9);
GOAL_RATIO("draw 5,000 sprites, 8 textures mixed", "SpriteFrame/textures:8/real_time",
    "SdlFrame/sprites:5000/textures:8/real_time", 0.9);
GOAL_TIME("set up 5,000 sprites, 15 ns each", "SpriteSetUp", 75us);

}  // namespace qd
