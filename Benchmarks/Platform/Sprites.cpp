// 5,000 sprites a frame, each set up anew, beside SDL's own renderer on the same driver.
#include "Benchmarks/Support/Goals.h"
#include "Platform/Graphics/Gl.h"
#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Graphics/Texture.h"
#include "Tests/Support/Pictures.h"
#include <SDL2/SDL.h>

namespace qd {

constexpr int SPRITES = 5000, WIDTH = 1280, HEIGHT = 800, SIDE = 16, ATLAS = 256;

struct SpritePlace {
    float X, Y;
    int Frame;                              // of 256 in the atlas
};
SpritePlace PlaceOf(int sprite, int frame) {
    return {static_cast<float>((sprite * 37 + frame) % (WIDTH - SIDE)), static_cast<float>(sprite * 53 % (HEIGHT - SIDE)), sprite % 256};
}

Image AtlasImage(int number) {
    Image image(ATLAS, ATLAS);
    for (int y = 0; y < ATLAS; ++y)
        for (int x = 0; x < ATLAS; ++x) {
            const uint8_t pixel[] = {uint8_t(x), uint8_t(y), uint8_t(number * 30), uint8_t(x % SIDE && y % SIDE ? 255 : 100)};
            std::copy_n(pixel, 4, image.At(x, y));
        }
    return image;
}

void WriteSprite(SpriteWriter& writer, int sprite, int frame) {
    const SpritePlace place = PlaceOf(sprite, frame);
    constexpr float STEP = float(SIDE) / ATLAS;
    writer.Add({place.X, place.Y, SIDE, SIDE}, {place.Frame % 16 * STEP, place.Frame / 16 * STEP, STEP, STEP}, {255, 255, 255});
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
    const Matrix4 view = Orthographic(HEIGHT / 2, float(WIDTH) / HEIGHT, -1, 1) * PlacementMatrix({-WIDTH / 2, -HEIGHT / 2, 0}, Quaternion(1, 0, 0, 0), Vector3(1));
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        Painter::Begin({Screen::Memory(), view});
        Painter::Clear(Clearing::COLOR_AND_DEPTH, Color::BLACK);
        for (size_t i = 0; i < textures; ++i) {
            {
                SpriteWriter writer(*meshes[i]);
                for (int sprite = static_cast<int>(i); sprite < SPRITES; sprite += static_cast<int>(textures)) WriteSprite(writer, sprite, frame);
            }
            Painter::Draw({.Shape = meshes[i].Get(), .Look = looks[i].Get()});
        }
        window->Present();
        glFinish();
    }
    state.counters["calls"] = Graphics::LastFrame().Calls;
}

void SdlFrame(benchmark::State& state) {
    CloseTestWindow();                                  // there is one at a time
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, WIDTH, HEIGHT, SDL_WINDOW_OPENGL);
    SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED);
    if (!renderer) return state.SkipWithError(SDL_GetError());
    const auto count = static_cast<size_t>(state.range(0));
    std::vector<SDL_Texture*> textures;
    for (size_t i = 0; i < count; ++i) {
        const Image image = AtlasImage(static_cast<int>(i));
        textures.push_back(SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC, ATLAS, ATLAS));
        SDL_UpdateTexture(textures.back(), nullptr, image.Pixels.data(), ATLAS * 4);
        SDL_SetTextureBlendMode(textures.back(), SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(textures.back(), SDL_ScaleModeLinear);
    }
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        for (int sprite = 0; sprite < SPRITES; ++sprite) {
            const SpritePlace place = PlaceOf(sprite, frame);
            const SDL_Rect from{place.Frame % 16 * SIDE, place.Frame / 16 * SIDE, SIDE, SIDE};
            const SDL_FRect to{place.X, place.Y, SIDE, SIDE};
            SDL_RenderCopyF(renderer, textures[static_cast<size_t>(sprite) % count], &from, &to);
        }
        SDL_RenderPresent(renderer);
        glFinish();
    }
    for (SDL_Texture* texture : textures) SDL_DestroyTexture(texture);
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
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
BENCHMARK(SdlFrame)->ArgName("textures")->Arg(1)->Arg(8)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(SpriteSetUp)->Unit(benchmark::kMicrosecond);

GOAL_RATIO("draw 5,000 sprites of one atlas", "SpriteFrame/textures:1/real_time", "SdlFrame/textures:1/real_time", 1);
GOAL_RATIO("draw 5,000 sprites, 8 textures mixed", "SpriteFrame/textures:8/real_time", "SdlFrame/textures:8/real_time", 3);
GOAL_TIME("set up 5,000 sprites, 15 ns each", "SpriteSetUp", 75us);

}  // namespace qd
