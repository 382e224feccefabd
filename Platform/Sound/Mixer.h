#pragma once
#include "Platform/Sound/AudioClip.h"
#include <atomic>
#include <memory>
#include <span>

namespace qd {

// How a sound is heard: the strength on each side, and how fast it plays.
struct SoundLevels {
    float Left = 1;
    float Right = 1;
    float Speed = 1;  // 2 is an octave higher
    bool operator==(const SoundLevels&) const = default;
};

// Adds up all that sounds at the moment. `Mix` runs on the sound device's thread and never locks, allocates or logs;
// the rest is for the main thread. Without a device the sounds go on by the clock, unheard.
class Mixer : public ZelObject {
public:
    static constexpr int RATE = 48000;
    // more than the game has channels, since a voice stays busy for a moment after its end
    static constexpr int VOICES = 96;
    struct Voice {  // names one playing of a clip, also after its end
        int Place = -1;
        uint32_t Order = 0;
    };

    static const Ref<Mixer>& Shared();
    Mixer();
    ~Mixer() override;

    bool OpenDevice();  // false and one line in the log when there is none
    void CloseDevice();
    bool HasDevice() const { return mDevice != 0; }

    // Plays nothing for a failed clip, or when every voice is busy.
    Voice Play(const Ref<AudioClip>& clip, bool loops, const SoundLevels& levels);
    void SetLevels(Voice voice, const SoundLevels& levels);
    void Stop(Voice voice);  // fades within a few milliseconds, so that it doesn't click
    bool IsPlaying(Voice voice) const;

    void Update();  // once a frame: has music unpacked ahead, lets go of what has ended
    // For tests: mixes without a device, too. `Unheard` is what the last `Update` has mixed.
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
    double mMixedUntil = 0;  // the time up to which all is mixed, while there is no device
    bool mMixesUnheard = false;
    std::vector<float> mUnheard;
};

}  // namespace qd
