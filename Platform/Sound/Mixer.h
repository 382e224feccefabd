#pragma once
#include "Platform/Sound/AudioClip.h"
#include <atomic>
#include <memory>
#include <span>

namespace qd {

struct PlaybackParameters {
    float Left = 1;
    float Right = 1;
    float Speed = 1;  // 2 is an octave higher
    bool operator==(const PlaybackParameters&) const = default;
};

// Mixes all sounds that are playing. `Mix` runs on the sound device's thread, so it never waits for a lock, allocates
// memory or logs. All other functions are for the main thread. Without a device, sounds advance silently.
class Mixer : public ZelObject {
public:
    static constexpr int RATE = 48000;
    // The game itself plays fewer sounds at once, but a voice stays in use for a moment after its sound.
    static constexpr int VOICES = 96;
    struct Voice {  // identifies one sound that was started, even after its end
        int Place = -1;
        uint32_t Order = 0;
    };

    static const Ref<Mixer>& Shared();
    Mixer();
    ~Mixer() override;

    bool OpenDevice();  // returns false and logs the reason if there is no device
    void CloseDevice();
    bool HasDevice() const { return mDevice != 0; }

    // Does nothing if the clip couldn't be read, or if all voices are in use.
    Voice Play(const Ref<AudioClip>& clip, bool loops, const PlaybackParameters& parameters);
    void SetParameters(Voice voice, const PlaybackParameters& parameters);
    // lets the sound fade out within a few milliseconds, since stopping at once would be heard as a click
    void Stop(Voice voice);
    bool IsPlaying(Voice voice) const;

    void Update();  // must be called once a frame; decodes music in advance, and releases clips that have ended
    // For tests: mixes sounds even if there is no device. `MixedSamples` returns what the last `Update` has mixed.
    void MixWithoutDevice(bool value) { mMixesWithoutDevice = value; }
    const std::vector<float>& MixedSamples() const { return mMixedSamples; }

    void Mix(std::span<float> stereo);

private:
    struct Music;
    struct Track;
    Track* Find(Voice voice) const;
    void AdvanceWithoutDevice();

    std::unique_ptr<Track[]> mTracks;
    uint32_t mDevice = 0;
    double mMixedUntil = 0;  // without a device: the time up to which sounds have advanced
    bool mMixesWithoutDevice = false;
    std::vector<float> mMixedSamples;
};

}  // namespace qd
