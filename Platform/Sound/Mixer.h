#pragma once
#include "Platform/Sound/AudioClip.h"
#include <atomic>
#include <memory>
#include <span>

namespace qd {

// How a sound is played: how loud on each side, and how fast.
struct SoundLevels {
    float Left = 1;
    float Right = 1;
    float Speed = 1;  // 2 is an octave higher
    bool operator==(const SoundLevels&) const = default;
};

// Mixes all sounds that are playing. `Mix` runs on the sound device's thread and never locks, allocates or logs. The
// other functions are for the main thread. Without a device, sounds continue silently by the clock.
class Mixer : public ZelObject {
public:
    static constexpr int RATE = 48000;
    // More than the game has channels, since a voice stays in use for a moment after its end.
    static constexpr int VOICES = 96;
    struct Voice {  // identifies one playing of a clip, even after its end
        int Place = -1;
        uint32_t Order = 0;
    };

    static const Ref<Mixer>& Shared();
    Mixer();
    ~Mixer() override;

    bool OpenDevice();  // returns false and logs one line if there is no device
    void CloseDevice();
    bool HasDevice() const { return mDevice != 0; }

    // Plays nothing if the clip couldn't be read, or if all voices are in use.
    Voice Play(const Ref<AudioClip>& clip, bool loops, const SoundLevels& levels);
    void SetLevels(Voice voice, const SoundLevels& levels);
    void Stop(Voice voice);  // fades the sound out within a few milliseconds to avoid a click
    bool IsPlaying(Voice voice) const;

    void Update();  // call this once a frame: it lets music be unpacked in advance, and releases clips that have ended
    // For tests: mixes even without a device. `Unheard` returns what the last `Update` has mixed.
    void MixUnheard(bool value) { mMixesUnheard = value; }
    const std::vector<float>& Unheard() const { return mUnheard; }

    void Mix(std::span<float> stereo);

private:
    struct Music;
    struct Track;
    Track* Find(Voice voice) const;
    void GoOnUnheard();

    std::unique_ptr<Track[]> mTracks;
    uint32_t mDevice = 0;
    double mMixedUntil = 0;  // without a device: the time up to which sounds have been moved on
    bool mMixesUnheard = false;
    std::vector<float> mUnheard;
};

}  // namespace qd
