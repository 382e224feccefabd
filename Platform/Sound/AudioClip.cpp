#include "Platform/Sound/AudioClip.h"
#include "Platform/Base/ByteReader.h"
#include "Platform/Sound/VorbisReader.h"

namespace qd {

constexpr int MIN_RATE = 4000, MAX_RATE = 192'000;

static std::string AudioFormatProblem(int64_t rate, int64_t channels) {
    if (channels >= 1 && channels <= 2 && rate >= MIN_RATE && rate <= MAX_RATE) return {};
    return FillPlaceholders("expected one or two channels and {0} to {1} frames a second, found {2} and {3}", MIN_RATE,
        MAX_RATE, channels, rate);
}

Ref<AudioClip> AudioClip::Read(std::string file, std::string* problem) {
    const auto clip = New<AudioClip>();
    const std::string found = file.starts_with("OggS") ? clip->ReadVorbis(file) : clip->ReadWav(file);
    if (found.empty()) return clip;
    if (problem) *problem = found;
    return nullptr;
}

Ref<AudioClip> AudioClip::Failed() { return New<AudioClip>(); }

// ---- WAV ----

template <class T, class F> static void Convert(std::string_view data, std::vector<int16_t>& samples, F convert) {
    ByteReader reader(data);
    samples.resize(data.size() / sizeof(T));
    for (int16_t& sample : samples) sample = static_cast<int16_t>(convert(reader.Read<T>()));
}

std::string AudioClip::ReadWav(std::string_view file) {
    enum { WHOLE_NUMBERS = 1, REAL_NUMBERS = 3, EXTENDED = 0xFFFE };

    ByteReader reader(file);
    const std::string_view mark = reader.Take(4);
    reader.Skip(4);
    if (mark != "RIFF" || reader.Take(4) != "WAVE") return "neither a WAV nor a Vorbis file";
    int form = 0, channels = 0, bits = 0;
    uint32_t rate = 0;
    while (reader.Left() >= 8) {
        const std::string_view name = reader.Take(4);
        const auto size = reader.Read<uint32_t>();
        const std::string_view chunk = reader.Take(size);
        if (reader.HasFailed())
            return FillPlaceholders("byte {0}: the part \"{1}\" of {2} bytes is cut", reader.Place(), name, size);
        if (size % 2 && reader.Left()) reader.Skip(1);
        ByteReader part(chunk);
        if (name == "fmt ") {
            form = part.Read<uint16_t>();
            channels = part.Read<uint16_t>();
            rate = part.Read<uint32_t>();
            part.Skip(6);
            bits = part.Read<uint16_t>();
            if (form == EXTENDED) {
                part.Skip(8);
                form = part.Read<uint16_t>();
            }
            if (part.HasFailed()) return "the part \"fmt \" is too short";
            if (std::string problem = AudioFormatProblem(rate, channels); !problem.empty()) return problem;
        } else if (name == "data") {
            if (form == WHOLE_NUMBERS && bits == 16) Convert<int16_t>(chunk, mSamples, [](int value) { return value; });
            else if (form == WHOLE_NUMBERS && bits == 8)
                Convert<uint8_t>(chunk, mSamples, [](int value) { return (value - 128) * 256; });
            else if (form == WHOLE_NUMBERS && bits == 32)
                Convert<int32_t>(chunk, mSamples, [](int value) { return value >> 16; });
            else if (form == REAL_NUMBERS && bits == 32)
                Convert<float>(
                    chunk, mSamples, [](float value) { return std::clamp(ToInt(value * 32767.0), -32767, 32767); });
            else return FillPlaceholders("samples of kind {0} with {1} bits are unknown", form, bits);
            mFrames = static_cast<int64_t>(mSamples.size()) / channels;
            mChannels = channels;
            mRate = static_cast<int>(rate);
            return mFrames ? "" : "it holds no sound";
        }
    }
    return "it has no part \"data\"";
}

// ---- Vorbis ----

std::string AudioClip::ReadVorbis(std::string& file) {
    VorbisReader reader(file);
    if (!reader.IsOpen()) return reader.Problem();
    const int rate = reader.Rate(), channels = reader.Channels();
    if (std::string problem = AudioFormatProblem(rate, channels); !problem.empty()) return problem;
    mFrames = std::max<int64_t>(reader.Frames(), 0);  // the library returns a negative number on an error
    if (mFrames > MAX_UNPACKED_SECONDS * rate) {
        mPacked = std::move(file);
    } else {
        mSamples.resize(static_cast<size_t>(mFrames * channels));
        mSamples.resize(reader.Read(mSamples));
        if (!reader.Problem().empty()) return reader.Problem();
        // The file may be shorter than its header says.
        mFrames = static_cast<int64_t>(mSamples.size()) / channels;
    }
    if (mFrames <= 0) return "it holds no sound";
    mChannels = channels;
    mRate = rate;
    return {};
}

const AssetKind SOUND_KIND{"sound", {".wav", ".ogg"},
    [](std::string bytes, std::string& problem) -> Ref<ZelObject> {
        return AudioClip::Read(std::move(bytes), &problem);
    },
    nullptr, []() -> Ref<ZelObject> { return AudioClip::Failed(); },
    [](const ZelObject& asset) {
        const auto& clip = static_cast<const AudioClip&>(asset);
        return clip.Samples().size() * sizeof(int16_t) + clip.Packed().size();
    }};

}  // namespace qd
