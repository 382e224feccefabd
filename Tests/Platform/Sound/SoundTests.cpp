#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Random.h"
#include "Platform/Scene/World.h"
#include "Platform/Sound/AudioSource.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedConsole.h"
#include <cstdlib>
#include <gtest/gtest.h>
#include <numbers>
#include <numeric>
#include <thread>

namespace qd {

template <class T> static std::string Wav(std::vector<T> samples, int channels, int rate, int form = 1) {
    const auto bytes = [](auto value) { return std::string(reinterpret_cast<const char*>(&value), sizeof value); };
    std::string data(reinterpret_cast<const char*>(samples.data()), samples.size() * sizeof(T));
    const auto size = static_cast<uint32_t>(data.size());
    return "RIFF" + bytes(size + 36) + "WAVEfmt " + bytes(uint32_t(16)) + bytes(int16_t(form))
        + bytes(int16_t(channels)) + bytes(uint32_t(rate)) + bytes(uint32_t(rate * channels * int(sizeof(T))))
        + bytes(int16_t(channels * int(sizeof(T)))) + bytes(int16_t(sizeof(T) * 8)) + "data" + bytes(size) + data;
}

static std::string SavedSound(const std::string& name) {
    std::string file, problem;
    EXPECT_TRUE(ReadFile("Tests/Fuzz/ReadSound/" + name, file, &problem)) << problem;
    return file;
}

static Ref<AudioClip> ReadClip(std::string file) {
    std::string problem;
    const Ref<AudioClip> clip = AudioClip::Read(std::move(file), &problem);
    EXPECT_TRUE(clip) << problem;
    return clip;
}

TEST(Sounds, ReadsAllFormatsOfSamples) {
    const std::vector<int16_t> expected{0, 16384, -16384, 32512};

    const struct {
        const char* Name;
        std::string File;
    } CASES[] = {{"16 bits", Wav<int16_t>(expected, 2, 8000)}, {"8 bits", Wav<uint8_t>({128, 192, 64, 255}, 2, 8000)},
        {"32 bits", Wav<int32_t>({0, 16384 << 16, -16384 * 65536, 32512 << 16}, 2, 8000)},
        {"real numbers", Wav<float>({0, 0.50002f, -0.50002f, 0.99223f}, 2, 8000, 3)}};

    for (const auto& row : CASES) {
        const Ref<AudioClip> clip = ReadClip(row.File);
        EXPECT_EQ(clip->Samples(), expected) << row.Name;
        EXPECT_DOUBLE_EQ(clip->Length(), 2 / 8000.0) << row.Name;
    }
    const Ref<AudioClip> tone = ReadClip(SavedSound("tone.ogg"));
    EXPECT_EQ(tone->Frames(), 22050 / 4);
    EXPECT_NEAR(*std::ranges::max_element(tone->Samples()), 16384, 1500);
    const Ref<AudioClip> music = ReadClip(SavedSound("long.ogg"));
    EXPECT_DOUBLE_EQ(music->Length(), 16);
    EXPECT_TRUE(music->Samples().empty());
}

TEST(Sounds, BrokenFilesAreReportedWithTheReason) {
    const std::string wav = Wav<int16_t>({1, 2, 3, 4}, 1, 8000);

    const struct {
        const char* Name;
        std::string File;
        const char* Problem;
    } CASES[] = {{"a text", "not found", "neither a WAV nor a Vorbis file"},
        {"cut", wav.substr(0, wav.size() - 1), "the part \"data\" of 8 bytes is cut"},
        {"only the header", wav.substr(0, 36), "it has no part \"data\""},
        {"silent", Wav<int16_t>({}, 1, 8000), "it holds no sound"},
        {"five channels", Wav<int16_t>({1, 2, 3, 4, 5}, 5, 8000), "found 5 and 8000"},
        {"unknown samples", Wav<int16_t>({1}, 1, 8000, 85), "samples of kind 85 with 16 bits are unknown"},
        {"cut Vorbis header", SavedSound("tone.ogg").substr(0, 100), "no Vorbis sound"}};

    for (const auto& row : CASES) {
        std::string problem;
        EXPECT_FALSE(AudioClip::Read(row.File, &problem)) << row.Name;
        EXPECT_NE(problem.find(row.Problem), std::string::npos) << row.Name << ": " << problem;
    }
}

// Tests the mixer without a sound device, with a clock that the test moves.
class MixerTest : public testing::Test {
protected:
    MixerTest() { mMixer->MixWithoutDevice(true); }

    const std::vector<float>& After(double seconds) {
        mClock.Advance(seconds);
        mMixer->Update();
        return mMixer->MixedSamples();
    }

    static Ref<AudioClip> Steady(double seconds, int rate = Mixer::RATE) {
        return ReadClip(Wav(std::vector<int16_t>(static_cast<size_t>(seconds * rate), 8192), 1, rate));
    }

    static float Loudest(const std::vector<float>& sound) {
        return std::abs(*std::ranges::max_element(sound, {}, [](float v) { return std::abs(v); }));
    }

    Clock::Manual mClock;
    const Ref<Mixer> mMixer = New<Mixer>();
};

TEST_F(MixerTest, PlaysForTheLengthOfTheClip) {
    WeakRef<AudioClip> clip;
    Mixer::Voice voice;
    {
        const Ref<AudioClip> held = Steady(0.5, 22050);
        clip = held;
        voice = mMixer->Play(held, false, {.Left = 1, .Right = 0.5f});
    }
    const std::vector<float>& sound = After(0.1);
    ASSERT_NEAR(static_cast<double>(sound.size()), 9600, 2);
    EXPECT_NEAR(sound[5000], 0.25f, 0.001f);
    EXPECT_NEAR(sound[5001], 0.125f, 0.001f);
    mMixer->SetParameters(voice, {.Left = 0, .Right = 1, .Speed = 2});
    After(0.1);
    EXPECT_EQ(sound[9000], 0);
    EXPECT_NEAR(sound[9001], 0.25f, 0.001f);
    EXPECT_TRUE(mMixer->IsPlaying(voice));
    After(0.09);  // so far 0.1 seconds were played; the rest takes half of the time
    EXPECT_TRUE(mMixer->IsPlaying(voice));
    After(0.02);
    EXPECT_FALSE(mMixer->IsPlaying(voice));
    After(0.1);
    EXPECT_EQ(Loudest(sound), 0);
    EXPECT_FALSE(clip);
    mMixer->Stop(voice);  // has no effect, since that sound has already ended

    const auto next = mMixer->Play(Steady(0.5), true, {});
    mMixer->Stop(voice);
    EXPECT_NEAR(After(5)[400'000], 0.25f, 0.001f);
    mMixer->Stop(next);
    EXPECT_GT(After(0.1)[0], 0.2f);  // the volume falls gradually, so that no click is heard
    EXPECT_EQ(sound[600], 0);
}

TEST_F(MixerTest, TonesStayPureAtAnySpeed) {
    constexpr int RATE = 22050, PITCH = 441;
    constexpr double TURN = 2 * std::numbers::pi * PITCH, LOUDNESS = 0.25;
    std::vector<int16_t> samples(RATE);
    for (int i = 0; i < RATE; ++i)
        samples[static_cast<size_t>(i)] = static_cast<int16_t>(
            std::lround(32768 * LOUDNESS * std::sin(TURN * i / RATE)));
    const Ref<AudioClip> clip = ReadClip(Wav(samples, 1, RATE));
    for (const float speed : {1.0f, 0.37f, 2.9f}) {
        const auto voice = mMixer->Play(clip, true, {.Left = 1, .Right = 0.5f, .Speed = speed});
        const std::vector<float>& sound = After(1.5);
        for (size_t i = 0; i < sound.size(); i += 2) {
            const double wanted = LOUDNESS * std::sin(TURN * speed * static_cast<double>(i / 2) / Mixer::RATE);
            ASSERT_NEAR(sound[i], wanted, 0.001) << i << " at speed " << speed;
            ASSERT_NEAR(sound[i + 1], wanted / 2, 0.001) << i << " at speed " << speed;
        }
        mMixer->Stop(voice);
        After(0.1);
    }
}

// Clips with one channel are mixed several frames at a time, clips with two channels frame by frame. The result must be
// the same.
TEST_F(MixerTest, MonoAndStereoClipsSoundTheSame) {
    Random random(3);
    for (int round = 0; round < 500; ++round) {
        const int length = random.Range(1, 9000), rate = 1000 * random.Range(8, 193);
        const bool loops = random.Next() % 2;
        const float speed = random.Range(0.0f, 3.0f);
        std::vector<int16_t> one, two;
        for (int i = 0; i < length; ++i) {
            one.push_back(static_cast<int16_t>(random.Range(-8000, 8000)));
            two.insert(two.end(), 2, one.back());
        }
        const auto hear = [&](const std::vector<int16_t>& samples, int channels) {
            const auto mixer = New<Mixer>();
            mixer->Play(ReadClip(Wav(samples, channels, rate)), loops, {.Left = 1, .Right = 0.5f, .Speed = speed});
            std::vector<float> sound(4000);
            mixer->Mix(sound);
            return sound;
        };
        const std::vector<float> first = hear(one, 1), second = hear(two, 2);
        for (size_t i = 0; i < first.size(); ++i)
            ASSERT_NEAR(first[i], second[i], 0.0002)
                << "place " << i << " of " << length << " samples at speed " << speed << " and rate " << rate
                << (loops ? ", again and again" : "");
    }
}

// As in a minimised window: the game only has ten frames a second, but the sound device goes on as usual.
TEST_F(MixerTest, MusicHasNoGapsAtALowFrameRate) {
    const auto voice = mMixer->Play(ReadClip(SavedSound("long.ogg")), true, {.Speed = Mixer::RATE / 8000});
    std::vector<float> piece(512);
    for (int frame = 0; frame < 600; ++frame) {
        mMixer->Update();
        for (size_t heard = 0; heard < 2 * Mixer::RATE / 10; heard += piece.size()) {
            mMixer->Mix(piece);
            ASSERT_GT(Loudest(piece), 0.3f) << frame;
        }
    }
    EXPECT_TRUE(mMixer->IsPlaying(voice));
}

TEST_F(MixerTest, MusicIsDecodedWhilePlaying) {
    const Ref<AudioClip> music = ReadClip(SavedSound("long.ogg"));
    const auto once = mMixer->Play(music, false, {});
    for (int second = 0; second < 16; ++second) ASSERT_NEAR(Loudest(After(0.99)), 0.5f, 0.06f) << second;
    EXPECT_TRUE(mMixer->IsPlaying(once));
    After(0.5);
    EXPECT_FALSE(mMixer->IsPlaying(once));

    const auto endless = mMixer->Play(music, true, {.Speed = 3});
    // There mustn't be a gap where the music begins again.
    for (int part = 0; part < 400; ++part) ASSERT_GT(Loudest(After(0.03)), 0.3f) << part;
    EXPECT_TRUE(mMixer->IsPlaying(endless));
}

TEST_F(MixerTest, ManySoundsDoNotExceedTheLargestVolume) {
    const Ref<AudioClip> clip = Steady(1);
    for (int i = 0; i < Mixer::VOICES; ++i) EXPECT_GE(mMixer->Play(clip, true, {}).Place, 0);
    EXPECT_LT(mMixer->Play(clip, true, {}).Place, 0);  // all voices are in use
    EXPECT_LT(mMixer->Play(AudioClip::Failed(), true, {}).Place, 0);
    EXPECT_GT(Loudest(After(0.1)), 0.9f);
    EXPECT_LE(Loudest(mMixer->MixedSamples()), 1.0f);
    std::vector<float> sound(2048);
    const size_t before = CountAllocations();
    mMixer->Mix(sound);
    EXPECT_EQ(CountAllocations(), before);
}

TEST(Sounds, VolumeAndPanFollowThePosition) {
    World world;
    AudioListener& listener = New<SceneObject>("Ears")->Add<AudioListener>();
    listener.Object().SetPosition({10, 0, 0});
    AudioSource& source = New<SceneObject>("Horn")->Add<AudioSource>();
    source.SetVolume(0.5f);
    source.SetMinDistance(10);
    source.SetMaxDistance(40);

    const struct {
        const char* Name;
        float Blend;
        AudioRolloff Rolloff;
        Vector3 Place;
        float Pan, Left, Right;
    } CASES[] = {{"the same everywhere", 0, AudioRolloff::LOGARITHMIC, {99, 0, 0}, 0.5f, 0.25f, 0.5f},
        {"near, in front", 1, AudioRolloff::LOGARITHMIC, {10, 0, 5}, 0.5f, 0.5f, 0.5f},
        {"twice as far, on the right", 1, AudioRolloff::LOGARITHMIC, {30, 0, 0}, 0, 0, 0.25f},
        {"beyond the end", 1, AudioRolloff::LOGARITHMIC, {10, 0, 999}, 0, 0.125f, 0.125f},
        {"evenly, half-way", 1, AudioRolloff::LINEAR, {10, 0, 25}, 0, 0.25f, 0.25f},
        {"evenly, at the end", 1, AudioRolloff::LINEAR, {10, 0, 40}, 0, 0, 0},
        {"half and half", 0.5f, AudioRolloff::LOGARITHMIC, {-10, 0, 0}, 0, 0.375f, 0.1875f}};

    for (const auto& row : CASES) {
        source.SetSpatialBlend(row.Blend);
        source.SetRolloff(row.Rolloff);
        source.SetPan(row.Pan);
        source.Object().SetPosition(row.Place);
        EXPECT_NEAR(source.Parameters().Left, row.Left, 0.001f) << row.Name;
        EXPECT_NEAR(source.Parameters().Right, row.Right, 0.001f) << row.Name;
    }
    EXPECT_FALSE(source.Play());
    source.SetClip(ReadClip(SavedSound("tone.ogg")));
    EXPECT_TRUE(source.Play());
    source.Object().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
}

TEST(Sounds, CanBeControlledWhileAnotherThreadMixes) {
    const auto mixer = New<Mixer>();
    const Ref<AudioClip> clips[] = {
        ReadClip(SavedSound("tone.ogg")), ReadClip(SavedSound("long.ogg")), ReadClip(SavedSound("short.wav"))};
    std::atomic<bool> ends = false;
    std::thread device([&] {
        std::vector<float> sound(512);
        while (!ends) mixer->Mix(sound);
    });
    std::vector<Mixer::Voice> voices(16);
    for (size_t i = 0; i < 600; ++i) {
        Mixer::Voice& voice = voices[i % voices.size()];
        mixer->Stop(voice);
        voice = mixer->Play(clips[i % 3], i % 2 == 0, {.Speed = static_cast<float>(i % 4)});
        mixer->SetParameters(voices[i * 7 % voices.size()], {.Left = 0.5f});
        if (i % 8 == 0) std::this_thread::yield();
    }
    for (Mixer::Voice voice : voices) mixer->Stop(voice);
    ends = true;
    device.join();
    std::vector<float> sound(512);
    mixer->Mix(sound);
    for (int i = 0; i < Mixer::VOICES; ++i) EXPECT_GE(mixer->Play(clips[2], true, {}).Place, 0) << "a voice was lost";
}

TEST(Sounds, MissingDeviceIsLoggedOnce) {
    CapturedConsole console;
    const auto mixer = New<Mixer>();
    setenv("SDL_AUDIODRIVER", "nothing", 1);
    EXPECT_FALSE(mixer->OpenDevice());
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    EXPECT_TRUE(mixer->OpenDevice());
    mixer->CloseDevice();
    EXPECT_FALSE(mixer->HasDevice());
    unsetenv("SDL_AUDIODRIVER");
    const std::string lines = console.Lines();
    EXPECT_TRUE(lines.starts_with("The game stays silent") && lines.find('\n') == lines.size() - 1) << lines;
}

}  // namespace qd
