/*
 * Feeds libvorbisfile from bytes in memory: the constructor opens the decoder with callbacks that
 * read and seek in `mFile`, and `mPlace` serves as their file position. `Read` then lets the
 * library pull bytes through them and collects interleaved 16-bit samples. Errors leave a text in
 * `mProblem`. Reading and asking for the format need an open file, so `IsOpen` must be checked
 * first.
 */
#include "Platform/Sound/VorbisReader.h"
#include <cstring>

namespace qd {

static std::string VorbisProblem(int64_t code) {
    switch (code) {
        case OV_HOLE: return "some of its data is missing";
        case OV_EBADLINK: return "a part of it is damaged";
        case OV_ENOTVORBIS: return "it holds no Vorbis sound";
        case OV_EVERSION: return "its Vorbis version is unknown";
        case OV_EBADHEADER: return "its header is damaged";
        default: return "it can't be unpacked (" + std::to_string(code) + ")";
    }
}

VorbisReader::VorbisReader(std::string_view file) : mFile(file) {
    const ov_callbacks callbacks{[](void* target, size_t size, size_t count, void* source) {
                                     auto& self = *static_cast<VorbisReader*>(source);
                                     // Takes whole items only: with 10 bytes left and items of 4,
                                     // at most 2. At the end this gives 0, which the library takes
                                     // as the end of the file.
                                     const size_t taken = std::min(count, (self.mFile.size() - self.mPlace) / size);
                                     std::memcpy(target, self.mFile.data() + self.mPlace, taken * size);
                                     self.mPlace += taken * size;
                                     return taken;
                                 },
        [](void* source, ogg_int64_t offset, int from) {
            auto& self = *static_cast<VorbisReader*>(source);
            const auto size = static_cast<ogg_int64_t>(self.mFile.size());
            ogg_int64_t place = offset;
            if (from == SEEK_CUR) place += static_cast<ogg_int64_t>(self.mPlace);
            else if (from == SEEK_END) place += size;
            // The place just past the last byte is valid, since the library seeks there to learn
            // the file's length.
            if (place < 0 || place > size) return -1;
            self.mPlace = static_cast<size_t>(place);
            return 0;
        },
        nullptr, [](void* source) { return static_cast<long>(static_cast<VorbisReader*>(source)->mPlace); }};
    const int result = ov_open_callbacks(this, &mVorbis, nullptr, 0, callbacks);
    mIsOpen = result == 0;
    if (!mIsOpen) mProblem = VorbisProblem(result);
}

size_t VorbisReader::Read(std::span<int16_t> samples) {
    size_t done = 0;
    while (done < samples.size()) {
        // One call decodes only a part, hence the loop. The limit keeps the byte count within an
        // `int`.
        const auto room = static_cast<int>(std::min<size_t>((samples.size() - done) * sizeof(int16_t), 1 << 20));
        const int channels = Channels();
        int part = 0;
        const long count = ov_read(
            &mVorbis, reinterpret_cast<char*>(samples.data() + done), room, 0, sizeof(int16_t), 1, &part);
        if (count < 0) mProblem = VorbisProblem(count);
        if (count <= 0) break;
        // The samples just decoded are in the buffer but aren't counted, so the result keeps one
        // layout.
        if (Channels() != channels) {  // a file can contain a second recording, whose number of channels differs
            mProblem = "its number of channels changes";
            break;
        }
        done += static_cast<size_t>(count) / sizeof(int16_t);
    }
    return done;
}

}  // namespace qd
