#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vorbis/vorbisfile.h>

namespace qd {

// Decodes a Vorbis file in memory, piece by piece. The file's bytes must exist as long as this object.
class VorbisReader {
public:
    explicit VorbisReader(std::string_view file);
    ~VorbisReader() {
        if (mIsOpen) ov_clear(&mVorbis);
    }
    VorbisReader(const VorbisReader&) = delete;

    bool IsOpen() const { return mIsOpen; }
    const std::string& Problem() const { return mProblem; }
    int Channels() { return ov_info(&mVorbis, -1)->channels; }
    int Rate() { return static_cast<int>(ov_info(&mVorbis, -1)->rate); }
    int64_t Frames() { return ov_pcm_total(&mVorbis, -1); }
    // Returns how many samples it has written: 0 at the end, and where the file is broken.
    size_t Read(std::span<int16_t> samples);
    bool Restart() { return ov_pcm_seek(&mVorbis, 0) == 0; }

private:
    std::string_view mFile;
    size_t mPlace = 0;
    OggVorbis_File mVorbis = {};
    bool mIsOpen = false;
    std::string mProblem;
};

}  // namespace qd
