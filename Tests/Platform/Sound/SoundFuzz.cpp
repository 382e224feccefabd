#include "Platform/Sound/AudioClip.h"
#include "Platform/Sound/VorbisReader.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

FUZZ(ReadSound) {
    const Ref<AudioClip> clip = AudioClip::Read(std::string(bytes.begin(), bytes.end()));
    if (!clip) return;
    EXPECT_EQ(clip->Samples().empty(), !clip->Packed().empty());
    if (clip->Packed().empty()) return;
    VorbisReader music(clip->Packed());  // as the mixer does
    std::vector<int16_t> samples(1 << 14);
    while (music.Read(samples) == samples.size()) {}
    EXPECT_TRUE(music.Restart() || !music.Problem().empty());
}

}  // namespace qd
