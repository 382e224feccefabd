// Draws sprites of 16 x 16 pixels from textures with 256 pictures each. SDL's own renderer draws them on the same
// driver, to compare with.
#pragma once
#include "Platform/Graphics/Gl.h"
#include "Platform/Images/Image.h"
#include "Tests/Support/Pictures.h"
#include <benchmark/benchmark.h>
#include <SDL2/SDL.h>

namespace qd {

constexpr int WIDTH = 1280, HEIGHT = 800, SIDE = 16, ATLAS = 256;

struct SpritePlace {
    float X, Y;
    int Frame;  // which of the texture's 256 pictures the sprite shows
};
inline SpritePlace PlaceOf(int sprite, int frame) {
    return {static_cast<float>((sprite * 37 + frame) % (WIDTH - SIDE)),
        static_cast<float>(sprite * 53 % (HEIGHT - SIDE)), sprite % 256};
}

inline Image AtlasImage(int number) {
    Image image(ATLAS, ATLAS);
    for (int y = 0; y < ATLAS; ++y)
        for (int x = 0; x < ATLAS; ++x) {
            const uint8_t pixel[] = {
                uint8_t(x), uint8_t(y), uint8_t(number * 30), uint8_t(x % SIDE && y % SIDE ? 255 : 100)};
            std::copy_n(pixel, 4, image.At(x, y));
        }
    return image;
}

// The benchmark's arguments are the number of sprites and the number of textures.
inline void SdlFrame(benchmark::State& state) {
    CloseTestWindow();  // SDL opens its own window below, and there can be only one
    const int sprites = static_cast<int>(state.range(0));
    const auto count = static_cast<size_t>(state.range(1));
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, WIDTH, HEIGHT, SDL_WINDOW_OPENGL);
    SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED);
    if (!renderer) return state.SkipWithError(SDL_GetError());
    std::vector<SDL_Texture*> textures;
    for (size_t i = 0; i < count; ++i) {
        const Image image = AtlasImage(static_cast<int>(i));
        textures.push_back(
            SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC, ATLAS, ATLAS));
        SDL_UpdateTexture(textures.back(), nullptr, image.Pixels.data(), ATLAS * 4);
        SDL_SetTextureBlendMode(textures.back(), SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(textures.back(), SDL_ScaleModeLinear);
    }
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        // Sorted by texture, as SDL batches only sprites that share one.
        for (size_t texture = 0; texture < count; ++texture) {
            for (int sprite = static_cast<int>(texture); sprite < sprites; sprite += static_cast<int>(count)) {
                const SpritePlace place = PlaceOf(sprite, frame);
                const SDL_Rect from{place.Frame % 16 * SIDE, place.Frame / 16 * SIDE, SIDE, SIDE};
                const SDL_FRect to{place.X, place.Y, SIDE, SIDE};
                SDL_RenderCopyF(renderer, textures[texture], &from, &to);
            }
        }
        SDL_RenderPresent(renderer);
        glFinish();
    }
    for (SDL_Texture* texture : textures) SDL_DestroyTexture(texture);
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

}  // namespace qd
