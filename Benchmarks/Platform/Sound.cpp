#include "Benchmarks/Support/Goals.h"
#include "Platform/Sound/Mixer.h"
#include <SDL2/SDL.h>

namespace qd {

constexpr int SOUNDS = 32, DEVICE_FRAMES = 1024, CLIP_RATE = 22'050;

// A sound of one second, as the header and samples of a WAV file.
static std::string WavOfNoise() {
    std::string file("RIFF\0\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x22\x56\0\0\x44\xAC\0\0\2\0\x10\0data", 40);
    const uint32_t size = CLIP_RATE * 2;
    file.append(reinterpret_cast<const char*>(&size), 4);
    for (uint32_t i = 0; i < size; ++i) file += static_cast<char>(i * 2654435761u >> 27);
    return file;
}

// Mixes 32 sounds into one buffer. The sound device asks for such a buffer every 21 ms.
static void MixSounds(benchmark::State& state) {
    const auto mixer = New<Mixer>();
    const Ref<AudioClip> clip = AudioClip::Read(WavOfNoise());
    for (int i = 0; i < SOUNDS; ++i) mixer->Play(clip, true, {.Left = 0.1f, .Right = 0.2f});
    std::vector<float> sound(2 * DEVICE_FRAMES);
    for (auto _ : state) mixer->Mix(sound);
}

static void MixSoundsWithSdl(benchmark::State& state) {
    const Ref<AudioClip> clip = AudioClip::Read(WavOfNoise());
    const int bytes = static_cast<int>(clip->Samples().size() * sizeof(int16_t));
    std::vector<SDL_AudioStream*> streams;
    for (int i = 0; i < SOUNDS; ++i)
        streams.push_back(SDL_NewAudioStream(AUDIO_S16SYS, 1, CLIP_RATE, AUDIO_F32SYS, 2, Mixer::RATE));
    std::vector<float> sound(2 * DEVICE_FRAMES), one(2 * DEVICE_FRAMES);
    const int size = static_cast<int>(sound.size() * sizeof(float));
    for (auto _ : state) {
        std::ranges::fill(sound, 0.0f);
        for (SDL_AudioStream* stream : streams) {
            if (SDL_AudioStreamAvailable(stream) < size) SDL_AudioStreamPut(stream, clip->Samples().data(), bytes);
            SDL_AudioStreamGet(stream, one.data(), size);
            SDL_MixAudioFormat(reinterpret_cast<Uint8*>(sound.data()), reinterpret_cast<Uint8*>(one.data()),
                AUDIO_F32SYS, static_cast<Uint32>(size), 16);
        }
    }
    for (SDL_AudioStream* stream : streams) SDL_FreeAudioStream(stream);
}

BENCHMARK(MixSounds);
BENCHMARK(MixSoundsWithSdl);
GOAL_RATIO("mix 32 sounds for one device buffer", "MixSounds", "MixSoundsWithSdl", 8);
GOAL_TIME("the same, of 21 ms that it lasts", "MixSounds", 120us);

}  // namespace qd
