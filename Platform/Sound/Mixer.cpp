#include "Platform/Sound/Mixer.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Workers.h"
#include "Platform/Sound/VorbisReader.h"
#include <bit>
#include <cstring>
#include <mutex>
#include <SDL2/SDL.h>
#include <thread>

namespace qd {

constexpr size_t PIECE = 256;  // how many frames of sound are mixed before the volume is updated
// The most frames by which a clip can advance during one mixed frame. Clips have at most 192,000 frames a second, and
// play at most three times as fast as normal.
constexpr double MAX_STEP = 3.0 * 192'000 / Mixer::RATE;
// Without a sound device, sounds advance silently. If the program has paused for a longer time, they advance by only
// this many seconds.
constexpr double LONGEST_UNHEARD = 10;

// ---- Frames ----

struct Frames {
    float At(int64_t frame, int channel) const {
        if (frame < 0 || frame >= Count) {
            if (!Loops) return 0;
            frame = (frame + Count) % Count;
        }
        return Samples[frame * Channels + channel];
    }

    const int16_t* Samples = nullptr;
    int64_t Count = 0;
    int Channels = 1;
    bool Loops = false;
};

struct Sides {
    float Left = 0, Right = 0;
};

// Returns a value on a smooth curve through four samples, between the second and the third one. `T` can be one number,
// or a vector of four.
template <class T> static T Between(T before, T from, T to, T after, T part) {
    const T a = (after - before + 3.0f * (from - to)) / 2.0f, b = before - (5.0f * from + after) / 2.0f + 2.0f * to,
            c = (to - before) / 2.0f;
    return ((a * part + b) * part + c) * part + from;
}

using Four = float __attribute__((vector_size(16)));

// A fast version of `Add` for clips with one channel. It can't be used near the beginning and the end of the clip.
// Returns how many frames it has added.
[[gnu::always_inline]] static inline size_t MixMono(const Frames& frames, double position, double step,
    const Sides& strength, const Sides& change, std::span<float> stereo) {
    // `AT_ONCE`: how many samples are copied at a time. `REACH`: the four samples that a curve needs, and one more
    // because of rounding.
    constexpr int64_t AT_ONCE = 8, REACH = 5;
    const int64_t first = static_cast<int64_t>(position) - 1,
                  count = static_cast<int64_t>(step * static_cast<double>(stereo.size() / 2)) + REACH;
    if (frames.Channels != 1 || first < 0 || first + count + AT_ONCE > frames.Count) return 0;
    float near[static_cast<size_t>(PIECE * MAX_STEP) + REACH + AT_ONCE];
    for (int64_t i = 0; i < count; i += AT_ONCE)
        for (int64_t k = i; k < i + AT_ONCE; ++k) near[k] = frames.Samples[first + k];

    // Positions are whole numbers here, which is fast. The upper half of the number says which sample it is, the lower
    // half is the place between this sample and the next one.
    constexpr double ONE = 1ll << 32;
    using Parts = uint32_t __attribute__((vector_size(16)));
    using Whole = int32_t __attribute__((vector_size(16)));
    const auto by = static_cast<int64_t>(step * ONE);
    auto at = static_cast<int64_t>((position - static_cast<double>(first + 1)) * ONE);
    Parts parts = Parts{0, 1, 2, 3} * static_cast<uint32_t>(by) + static_cast<uint32_t>(at);
    const auto next = [&] {
        Four samples;
        std::memcpy(&samples, near + (at >> 32), sizeof samples);
        at += by;
        return samples;
    };
    Four sides{strength.Left + change.Left, strength.Right + change.Right, strength.Left + 2 * change.Left,
        strength.Right + 2 * change.Right};
    const Four more = Four{change.Left, change.Right, change.Left, change.Right} * 2.0f;
    size_t done = 0;
    for (; done + 4 <= stereo.size() / 2; done += 4) {
        const Four a = next(), b = next(), c = next(), d = next();
        const Four ab = __builtin_shufflevector(a, b, 0, 4, 1, 5), cd = __builtin_shufflevector(c, d, 0, 4, 1, 5),
                   abLate = __builtin_shufflevector(a, b, 2, 6, 3, 7),
                   cdLate = __builtin_shufflevector(c, d, 2, 6, 3, 7);
        const Four part = __builtin_convertvector(std::bit_cast<Whole>(parts >> 1), Four)
            / static_cast<float>(1u << 31);
        const Four values = Between(__builtin_shufflevector(ab, cd, 0, 1, 4, 5),
            __builtin_shufflevector(ab, cd, 2, 3, 6, 7), __builtin_shufflevector(abLate, cdLate, 0, 1, 4, 5),
            __builtin_shufflevector(abLate, cdLate, 2, 3, 6, 7), part);
        parts += 4 * static_cast<uint32_t>(by);
        Four heard[2];
        std::memcpy(heard, &stereo[2 * done], sizeof heard);
        heard[0] += __builtin_shufflevector(values, values, 0, 0, 1, 1) * sides;
        heard[1] += __builtin_shufflevector(values, values, 2, 2, 3, 3) * (sides + more);
        sides += 2.0f * more;
        std::memcpy(&stereo[2 * done], heard, sizeof heard);
    }
    return done;
}

#ifdef __x86_64__
// `MixMono` for processors that can multiply and add in one instruction.
[[gnu::target("fma")]] static size_t MixMonoFused(const Frames& frames, double position, double step,
    const Sides& strength, const Sides& change, std::span<float> stereo) {
    return MixMono(frames, position, step, strength, change, stereo);
}

static const auto MIX_MONO = __builtin_cpu_supports("fma") ? MixMonoFused : MixMono;
#else
constexpr auto MIX_MONO = MixMono;
#endif

// Adds frames of a clip to `stereo`, beginning with the frame at `position`. Meanwhile the volume changes evenly from
// `strength` to `goal`. Returns false at the end of the clip.
static bool Add(
    const Frames& frames, double& position, double step, Sides& strength, Sides goal, std::span<float> stereo) {
    const float count = static_cast<float>(stereo.size() / 2);
    const Sides change{(goal.Left - strength.Left) / count, (goal.Right - strength.Right) / count};
    const size_t done = MIX_MONO(frames, position, step, strength, change, stereo);
    position += static_cast<double>(done) * step;
    strength.Left += static_cast<float>(done) * change.Left;
    strength.Right += static_cast<float>(done) * change.Right;
    for (size_t i = 2 * done; i < stereo.size(); i += 2) {
        if (position >= static_cast<double>(frames.Count)) {
            if (!frames.Loops) return false;
            position = std::fmod(position, static_cast<double>(frames.Count));
        }
        const auto frame = static_cast<int64_t>(position);
        const float part = static_cast<float>(position - static_cast<double>(frame));
        const bool isInside = frame >= 1 && frame + 2 < frames.Count;
        float values[2];
        for (int channel = 0; channel < frames.Channels; ++channel) {
            const int next = frames.Channels;
            const int16_t* at = frames.Samples + frame * next + channel;
            values[channel] = isInside ? Between<float>(at[-next], at[0], at[next], at[2 * next], part)
                                       : Between<float>(frames.At(frame - 1, channel), frames.At(frame, channel),
                                             frames.At(frame + 1, channel), frames.At(frame + 2, channel), part);
        }
        strength.Left += change.Left;
        strength.Right += change.Right;
        stereo[i] += values[0] * strength.Left;
        stereo[i + 1] += values[frames.Channels - 1] * strength.Right;
        position += step;
    }
    return true;
}

// ---- Music ----

// Plays a compressed clip. A worker thread decodes it into a ring buffer before it is needed.
struct Mixer::Music {
    // Numbers of sound frames. `ROOM`: the size of the buffer. `ENOUGH`: if the buffer has fewer, a worker thread
    // decodes more. `AT_ONCE`: the most that is played during one frame of the game.
    static constexpr int64_t ROOM = 1 << 17, ENOUGH = ROOM - (1 << 14), AT_ONCE = 1 << 13;

    Music(const AudioClip& clip, bool loops)
        : Reader(clip.Packed()), Loops(loops), Channels(clip.Channels()), Ring(static_cast<size_t>(ROOM * Channels)) {
        Unpack(AT_ONCE);
    }

    ~Music() {
        while (HasWorker()) std::this_thread::yield();
    }

    int64_t Ahead() const { return Written.load(std::memory_order_acquire) - Played.load(std::memory_order_acquire); }
    bool HasWorker() const { return IsWorkedOn.load(std::memory_order_acquire); }

    // Lets a worker thread decode more of the music. If too little is left for the next frame, this thread decodes some
    // itself, since the workers may be busy.
    void GoOn() {
        if (Ahead() < AT_ONCE) Unpack(AT_ONCE);
        if (HasWorker() || HasEnded.load(std::memory_order_relaxed) || Ahead() > ENOUGH) return;
        IsWorkedOn.store(true, std::memory_order_relaxed);
        // This pointer resets `IsWorkedOn` when it is released. That happens at the end of the work, or when the work
        // is dropped before it has begun.
        const std::shared_ptr<Music> work(
            this, [](Music* music) { music->IsWorkedOn.store(false, std::memory_order_release); });
        Workers::Run([work] {
            while (!work->HasEnded.load(std::memory_order_relaxed) && work->Ahead() <= ROOM - AT_ONCE)
                work->Unpack(AT_ONCE);
        });
    }

    void Unpack(int64_t frames) {
        const std::lock_guard lock(Reading);
        int64_t written = Written.load(std::memory_order_relaxed);
        int64_t left = std::min(frames, ROOM - Ahead());
        while (left > 0 && !HasEnded.load(std::memory_order_relaxed)) {
            const int64_t place = written % ROOM, most = std::min(left, ROOM - place);
            const std::span<int16_t> room(Ring.data() + place * Channels, static_cast<size_t>(most * Channels));
            const int64_t read = static_cast<int64_t>(Reader.Read(room)) / Channels;
            written += read;
            left -= read;
            Written.store(written, std::memory_order_release);
            if (read == most) continue;
            const bool canRepeat = Loops && written > 0 && Reader.Problem().empty() && Reader.Restart();
            if (!canRepeat) HasEnded.store(true, std::memory_order_release);
        }
    }

    // Like `Add`, but for compressed music. Called on the mixing thread. There is silence while too little is decoded.
    bool AddTo(std::span<float> stereo, double& position, double step, Sides& strength, Sides goal) {
        int16_t near[(static_cast<size_t>(PIECE * MAX_STEP) + 4) * 2];
        const bool isWhole = HasEnded.load(std::memory_order_acquire);
        const int64_t first = std::max<int64_t>(static_cast<int64_t>(position) - 1, 0);
        const int64_t needed = static_cast<int64_t>(static_cast<double>(stereo.size() / 2) * step) + 4;
        const int64_t count = std::min(Written.load(std::memory_order_acquire) - first, needed);
        if (count < needed && !isWhole) return true;
        for (int64_t i = 0; i < count; ++i)
            std::copy_n(Ring.data() + (first + i) % ROOM * Channels, Channels, near + i * Channels);
        double place = position - static_cast<double>(first);
        const bool goesOn = Add({near, count, Channels}, place, step, strength, goal, stereo);
        position = static_cast<double>(first) + place;
        Played.store(std::max<int64_t>(static_cast<int64_t>(position) - 1, 0), std::memory_order_release);
        return goesOn;
    }

    std::mutex Reading;
    VorbisReader Reader;
    const bool Loops;
    const int Channels;
    std::vector<int16_t> Ring;
    std::atomic<int64_t> Written = 0, Played = 0;  // numbers of frames since the beginning of the music
    std::atomic<bool> HasEnded = false, IsWorkedOn = false;
};

// ---- Tracks ----

// Plays one clip at a time. The main thread writes its orders to `Order` as numbers: an odd number starts a clip, and
// the next even number stops it. The mixing thread writes the number of the last finished order to `Done`. If `Order`
// and `Done` are equal, the track is free. Only then may the main thread set it up for another clip.
struct Mixer::Track {
    bool IsIdle() const { return Done.load(std::memory_order_acquire) == Order.load(std::memory_order_relaxed); }
    bool IsFree() const { return IsIdle() && !(Song && Song->HasWorker()); }

    void Mix(std::span<float> stereo);
    void AdvanceSilently(size_t frames);

    Ref<AudioClip> Clip;
    std::unique_ptr<Music> Song;
    Frames Samples;
    double Step = 1;
    std::atomic<uint32_t> Order = 0, Done = 0;
    std::atomic<float> Left = 0, Right = 0, Speed = 1;

    // The following members are only for the mixing thread.
    bool TakeOrder();  // reads the last order; returns true if the track must stop
    double StepNow() const { return std::min(Step * Speed.load(std::memory_order_relaxed), MAX_STEP); }
    uint32_t Current = 0;
    bool Sounds = false;
    // Places in the clip, as numbers of frames. `SilentPosition` is only used for music, while there is no sound
    // device.
    double Position = 0, SilentPosition = 0;
    Sides Strength, Goal;
};

bool Mixer::Track::TakeOrder() {
    const uint32_t order = Order.load(std::memory_order_acquire);
    const bool stops = order % 2 == 0;
    Goal = {};
    if (!stops) Goal = {Left.load(std::memory_order_relaxed) / 32768, Right.load(std::memory_order_relaxed) / 32768};
    if (std::exchange(Current, order) != order && !stops) {
        Sounds = true;
        Position = SilentPosition = 0;
        Strength = Goal;
    }
    return stops;
}

void Mixer::Track::AdvanceSilently(size_t frames) {
    const bool stops = TakeOrder();
    // without a device, music isn't decoded, so its real position mustn't change
    double& place = Song ? SilentPosition : Position;
    if (Sounds) place += static_cast<double>(frames) * StepNow();
    Sounds = Sounds && !stops && (Samples.Loops || place < static_cast<double>(Samples.Count));
    if (!Sounds) Done.store(Current, std::memory_order_release);
}

void Mixer::Track::Mix(std::span<float> stereo) {
    const bool stops = TakeOrder();
    if (Sounds) {
        const double step = StepNow();
        const bool goesOn = Song ? Song->AddTo(stereo, Position, step, Strength, Goal)
                                 : Add(Samples, Position, step, Strength, Goal, stereo);
        Sounds = goesOn && !stops;
    }
    if (!Sounds) Done.store(Current, std::memory_order_release);
}

// ---- The mixer ----

const Ref<Mixer>& Mixer::Shared() {
    static const Ref<Mixer> mixer = New<Mixer>();
    return mixer;
}

Mixer::Mixer() : mTracks(new Track[VOICES]), mMixedUntil(Clock::Seconds()) {}

Mixer::~Mixer() { CloseDevice(); }

bool Mixer::OpenDevice() {
    if (mDevice) return true;
    SDL_AudioSpec wanted = {};
    wanted.freq = RATE;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = this;
    wanted.callback = [](void* mixer, Uint8* bytes, int size) {
        static_cast<Mixer*>(mixer)->Mix({reinterpret_cast<float*>(bytes), static_cast<size_t>(size) / sizeof(float)});
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        mDevice = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (mDevice) return SDL_PauseAudioDevice(mDevice, 0), true;
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    Console::Warning(std::string("The game stays silent, since no sound device can be opened: ") + SDL_GetError());
    return false;
}

void Mixer::CloseDevice() {
    if (!mDevice) return;
    SDL_CloseAudioDevice(std::exchange(mDevice, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    mMixedUntil = Clock::Seconds();
}

Mixer::Track* Mixer::Find(Voice voice) const {
    if (voice.Place < 0) return nullptr;
    Track& track = mTracks[static_cast<size_t>(voice.Place)];
    return track.Order.load(std::memory_order_relaxed) == voice.Order && !track.IsIdle() ? &track : nullptr;
}

Mixer::Voice Mixer::Play(const Ref<AudioClip>& clip, bool loops, const PlaybackParameters& parameters) {
    if (!clip || clip->HasFailed()) return {};
    Track* const end = mTracks.get() + VOICES;
    Track* track = std::find_if(mTracks.get(), end, [](const Track& t) { return t.IsFree(); });
    if (track == end) return {};
    track->Clip = clip;
    track->Song = clip->Packed().empty() ? nullptr : std::make_unique<Music>(*clip, loops);
    track->Samples = {clip->Samples().data(), clip->Frames(), clip->Channels(), loops};
    track->Step = static_cast<double>(clip->Rate()) / RATE;
    const uint32_t last = track->Order.load(std::memory_order_relaxed);
    const Voice voice{static_cast<int>(track - mTracks.get()), last + 1 + last % 2};
    track->Left.store(parameters.Left, std::memory_order_relaxed);
    track->Right.store(parameters.Right, std::memory_order_relaxed);
    track->Speed.store(std::max(parameters.Speed, 0.0f), std::memory_order_relaxed);
    track->Order.store(voice.Order, std::memory_order_release);
    return voice;
}

void Mixer::SetParameters(Voice voice, const PlaybackParameters& parameters) {
    if (Track* track = Find(voice)) {
        track->Left.store(parameters.Left, std::memory_order_relaxed);
        track->Right.store(parameters.Right, std::memory_order_relaxed);
        track->Speed.store(std::max(parameters.Speed, 0.0f), std::memory_order_relaxed);
    }
}

void Mixer::Stop(Voice voice) {
    if (Track* track = Find(voice)) track->Order.store(voice.Order + 1, std::memory_order_release);
}

bool Mixer::IsPlaying(Voice voice) const { return Find(voice) != nullptr; }

void Mixer::Update() {
    for (size_t i = 0; i < VOICES; ++i) {
        Track& track = mTracks[i];
        if (track.Clip && track.IsFree()) {
            track.Clip = nullptr;
            track.Song = nullptr;
        }
        if (track.Song && !track.IsIdle() && (mDevice || mMixesWithoutDevice)) track.Song->GoOn();
    }
    if (!mDevice) AdvanceWithoutDevice();
}

void Mixer::AdvanceWithoutDevice() {
    // the most samples that are mixed before `GoOn` decodes more music
    constexpr size_t PART = 2 * PIECE;
    const double now = Clock::Seconds();
    if (now < mMixedUntil || now - mMixedUntil > LONGEST_UNHEARD) mMixedUntil = std::max(0.0, now - LONGEST_UNHEARD);
    const auto frames = static_cast<size_t>((now - mMixedUntil) * RATE);
    mMixedUntil += static_cast<double>(frames) / RATE;
    if (!mMixesWithoutDevice) {
        for (size_t i = 0; i < VOICES; ++i) mTracks[i].AdvanceSilently(frames);
        return;
    }
    mMixedSamples.resize(2 * frames);
    for (std::span<float> rest = mMixedSamples; !rest.empty(); rest = rest.subspan(std::min(rest.size(), PART))) {
        Mix(rest.first(std::min(rest.size(), PART)));
        for (size_t i = 0; i < VOICES; ++i)
            if (mTracks[i].Song && !mTracks[i].IsIdle()) mTracks[i].Song->GoOn();
    }
}

// Reduces values near or above 1, so that they stay below 1. Cutting them off would distort the sound.
static float SoftClip(float value) {
    constexpr float STRAIGHT = 0.8f, ROOM = 1 - STRAIGHT;
    const float over = std::abs(value) - STRAIGHT;
    return over <= 0 ? value : std::copysign(STRAIGHT + ROOM * over / (over + ROOM), value);
}

void Mixer::Mix(std::span<float> stereo) {
    std::ranges::fill(stereo, 0.0f);
    for (std::span<float> rest = stereo; !rest.empty(); rest = rest.subspan(std::min(rest.size(), 2 * PIECE)))
        for (size_t i = 0; i < VOICES; ++i) mTracks[i].Mix(rest.first(std::min(rest.size(), 2 * PIECE)));
    for (float& value : stereo) value = SoftClip(value);
}

}  // namespace qd
