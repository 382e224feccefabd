// Compares the client's code with the fastest libraries that do the same work. `./bench` installs these libraries. A
// build without them skips this file.
#ifdef QD_PEERS
    #include "Benchmarks/Support/Goals.h"
    #include "Platform/Base/Disposable.h"
    #include "Platform/Sound/Mixer.h"
    #include <AL/al.h>
    #include <AL/alc.h>
    #include <AL/alext.h>
    #include <hb-ft.h>
    #include <sigc++/sigc++.h>

namespace qd {
namespace {

// ---- Events ----

struct Listener : sigc::trackable {  // a signal drops a listener that has been destroyed, as our events do
    [[gnu::noinline]] void Add(int points) { Total += points; }

    int Total = 0;
};

void SigcRaise(benchmark::State& state) {
    constexpr int HANDLERS = 8;
    std::vector<std::unique_ptr<Listener>> listeners;
    sigc::signal<void(int)> signal;
    for (int i = 0; i < HANDLERS; ++i)
        signal.connect(sigc::mem_fun(*listeners.emplace_back(std::make_unique<Listener>()), &Listener::Add));
    for (auto _ : state) signal.emit(1);
}

BENCHMARK(SigcRaise);
GOAL_RATIO("raise an event with 8 handlers, beside libsigc++", "EventRaise", "SigcRaise", 1);

// ---- Glyphs ----

void ShapeGlyphs(benchmark::State& state) {
    std::string text;
    while (text.size() < 300) text += "Repair yard: 3:45 left, AVATAR is on her way Toward Waypoint 12. ";
    text.resize(300);
    hb_blob_t* file = hb_blob_create_from_file("/usr/share/fonts/truetype/play/Play-Regular.ttf");
    hb_face_t* face = hb_face_create(file, 0);
    hb_font_t* font = hb_font_create(face);
    hb_font_set_scale(font, 20 * 64, 20 * 64);
    hb_buffer_t* buffer = hb_buffer_create();
    for (auto _ : state) {
        hb_buffer_reset(buffer);
        hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), 0, -1);
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(font, buffer, nullptr, 0);
        unsigned count = 0;
        benchmark::DoNotOptimize(hb_buffer_get_glyph_positions(buffer, &count));
    }
    hb_buffer_destroy(buffer);
    hb_font_destroy(font);
    hb_face_destroy(face);
    hb_blob_destroy(file);
}

BENCHMARK(ShapeGlyphs);
GOAL_RATIO("find 300 glyphs with their kerning, beside HarfBuzz", "FindGlyphs", "ShapeGlyphs", 8);

// ---- Sounds ----

void MixSoundsWithOpenAl(benchmark::State& state) {
    constexpr int SOUNDS = 32, DEVICE_FRAMES = 1024, CLIP_RATE = 22'050;
    const auto load = [](const char* name) { return alcGetProcAddress(nullptr, name); };
    const auto open = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(load("alcLoopbackOpenDeviceSOFT"));
    const auto render = reinterpret_cast<LPALCRENDERSAMPLESSOFT>(load("alcRenderSamplesSOFT"));
    ALCdevice* device = open ? open(nullptr) : nullptr;
    const ALCint settings[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
        ALC_FREQUENCY, Mixer::RATE, ALC_MONO_SOURCES, SOUNDS, 0};
    ALCcontext* context = device ? alcCreateContext(device, settings) : nullptr;
    if (!context) return state.SkipWithError("there is no such device");
    alcMakeContextCurrent(context);
    std::vector<int16_t> samples(CLIP_RATE);
    for (uint32_t i = 0; i < CLIP_RATE; ++i) samples[i] = static_cast<int16_t>(i * 2654435761u >> 18);
    ALuint buffer = 0, sources[SOUNDS];
    alGenBuffers(1, &buffer);
    alBufferData(buffer, AL_FORMAT_MONO16, samples.data(), static_cast<ALsizei>(samples.size() * 2), CLIP_RATE);
    alGenSources(SOUNDS, sources);
    for (const ALuint source : sources) {
        alSourcei(source, AL_BUFFER, static_cast<ALint>(buffer));
        alSourcei(source, AL_LOOPING, AL_TRUE);
        alSourcef(source, AL_GAIN, 0.1f);
        // 1 stands for linear interpolation between the samples, which our mixer uses, too
        alSourcei(source, AL_SOURCE_RESAMPLER_SOFT, 1);
        alSourcePlay(source);
    }
    std::vector<float> sound(2 * DEVICE_FRAMES);
    for (auto _ : state) render(device, sound.data(), DEVICE_FRAMES);
    alDeleteSources(SOUNDS, sources);
    alDeleteBuffers(1, &buffer);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
}

BENCHMARK(MixSoundsWithOpenAl);
GOAL_RATIO("mix 32 sounds, beside OpenAL Soft", "MixSounds", "MixSoundsWithOpenAl", 0.8);

}  // namespace
}  // namespace qd
#endif
