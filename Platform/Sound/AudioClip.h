#pragma once
#include "Platform/Assets/Assets.h"
#include <cstdint>

namespace qd {

// A sound that is ready to play. Short sounds are unpacked samples. Long music stays packed and is unpacked while it
// plays.
class AudioClip : public ZelObject {
public:
    static constexpr double MAX_UNPACKED_SECONDS = 15;
    // Reads a WAV or Vorbis file with one or two channels. Returns null if it is broken; `problem` then says why. Any
    // thread.
    static Ref<AudioClip> Read(std::string file, std::string* problem = nullptr);
    static Ref<AudioClip> Failed();  // silence that replaces a broken file

    bool HasFailed() const { return mRate == 0; }
    double Length() const { return mRate ? static_cast<double>(mFrames) / mRate : 0; }  // seconds
    int Rate() const { return mRate; }  // frames a second; a frame has one sample for each channel
    int Channels() const { return mChannels; }
    int64_t Frames() const { return mFrames; }
    const std::vector<int16_t>& Samples() const { return mSamples; }
    const std::string& Packed() const { return mPacked; }  // a Vorbis file; empty for a clip with samples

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
