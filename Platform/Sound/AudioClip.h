#pragma once
#include "Platform/Assets/Assets.h"
#include <cstdint>

namespace qd {

// A sound that is ready to play. Short sounds are kept as samples. Long ones stay compressed and are decoded while they
// play.
class AudioClip : public ZelObject {
public:
    static constexpr double MAX_UNPACKED_SECONDS = 15;
    // Reads a WAV or Vorbis file with one or two channels. Returns null for a broken file, and the reason in `problem`.
    // Any thread can call this.
    static Ref<AudioClip> Read(std::string file, std::string* problem = nullptr);
    static Ref<AudioClip> Failed();  // returns silence, which is used in place of a broken file

    bool HasFailed() const { return mRate == 0; }
    double Length() const { return mRate ? static_cast<double>(mFrames) / mRate : 0; }  // seconds
    int Rate() const { return mRate; }  // frames per second; a frame has one sample for each channel
    int Channels() const { return mChannels; }
    int64_t Frames() const { return mFrames; }
    const std::vector<int16_t>& Samples() const { return mSamples; }
    const std::string& Packed() const { return mPacked; }  // the bytes of a Vorbis file; empty if there are samples

private:
    std::string ReadWav(std::string_view file);
    std::string ReadVorbis(std::string& file);
    int mRate = 0;
    int mChannels = 1;
    int64_t mFrames = 0;
    std::vector<int16_t> mSamples;
    std::string mPacked;
};

extern const AssetKind SOUND_KIND;

}  // namespace qd
