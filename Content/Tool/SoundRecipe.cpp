/*
 * Turns a JSON recipe of simple tones into the bytes of a WAV file with one channel. `PlaySound`
 * reads the recipe, checks its limits and makes a buffer with room for the voices and the echo.
 * `AddVoice` adds each voice to this buffer, so voices may overlap. The echo comes after all
 * voices, since it repeats their sum, and `WriteWav` then brings the result to 16 bits.
 */
#include "Content/Tool/ContentBuilder.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include <cmath>
#include <numbers>

namespace qd {

enum class SoundWave { SINE, TRIANGLE, SAW, NOISE };

// One tone. It swells for `Attack` seconds and then fades, slowly or fast, until its end.
struct SoundVoice {
    DESCRIBED_RECORD(SoundVoice)
    FIELD(SoundWave, Wave) = SoundWave::SINE;
    FIELD(float, Start) = 0;                            // seconds
    FIELD(float, Length) = 0.1f;
    FIELD(float, Pitch) = 440;                          // Hertz, at the beginning
    FIELD(float, PitchEnd) = 0;                         // and at the end; 0: the same
    FIELD(float, Volume) = 0.5f;
    FIELD(float, Attack) = 0.005f;
    FIELD(float, Fade) = 3;                             // 1 fades evenly, more falls sooner
    FIELD(float, Cutoff) = 0;                           // Hertz above which it is damped; 0: not at all
    DESCRIBED_END
};
struct SoundRecipe {
    DESCRIBED_RECORD(SoundRecipe)
    FIELD(int, Rate) = 22050;
    FIELD(std::vector<SoundVoice>, Voices);
    FIELD(float, Echo) = 0;                             // how loud it comes back after 90 ms
    DESCRIBED_END
};
DESCRIBE_RECORD(SoundVoice)
DESCRIBE_RECORD(SoundRecipe)

constexpr float MAX_SECONDS = 120, ECHO_SECONDS = 0.09f;
constexpr int ECHOES = 4;

// The caller has checked `Start`, `Length` and `Pitch`, and `sound` must already reach to the
// voice's end.
static void AddVoice(std::vector<float>& sound, const SoundVoice& voice, int rate) {
    Random noise(1);
    const auto first = static_cast<size_t>(voice.Start * static_cast<float>(rate));
    const auto count = static_cast<size_t>(voice.Length * static_cast<float>(rate));
    const float end = voice.PitchEnd > 0 ? voice.PitchEnd : voice.Pitch;
    // This is the share of the way that `damped` moves towards each new sample. A `Cutoff` of 1000
    // at a rate of 22050 gives about 0.25; without a `Cutoff`, it is 1 and the wave stays as it
    // is.
    const float damping = voice.Cutoff > 0 ? 1 - std::exp(-2 * std::numbers::pi_v<float> * voice.Cutoff / static_cast<float>(rate)) : 1;
    double phase = 0;
    float damped = 0;
    for (size_t i = 0; i < count; ++i) {
        const float done = static_cast<float>(i) / static_cast<float>(count), seconds = static_cast<float>(i) / static_cast<float>(rate);
        // The pitch changes by equal ratios in equal times: from 440 to 880 Hertz, it is 622
        // halfway.
        phase += voice.Pitch * std::pow(end / voice.Pitch, done) / static_cast<float>(rate);
        phase -= std::floor(phase);
        const auto turn = static_cast<float>(phase);
        const float value = voice.Wave == SoundWave::SINE ? std::sin(2 * std::numbers::pi_v<float> * turn) : voice.Wave == SoundWave::TRIANGLE ? 1 - 4 * std::abs(turn - 0.5f)
            : voice.Wave == SoundWave::SAW ? 2 * turn - 1 : noise.Range(-1.0f, 1.0f);
        damped += (value - damped) * damping;
        // The least attack avoids a division by zero if `Attack` is 0. With a `Fade` of 3, an
        // eighth of the volume is left halfway.
        sound[first + i] += damped * voice.Volume * std::min(seconds / std::max(voice.Attack, 0.0005f), 1.0f) * std::pow(1 - done, voice.Fade);
    }
}

static std::string WriteWav(const std::vector<float>& sound, int rate) {
    std::string bytes;
    const auto append = [&](auto number) { bytes.append(reinterpret_cast<const char*>(&number), sizeof number); };
    const auto size = static_cast<uint32_t>(sound.size() * 2), samples = static_cast<uint32_t>(rate);
    bytes += "RIFF"; append(size + 36); bytes += "WAVEfmt ";
    append(uint32_t{16}); append(uint16_t{1}); append(uint16_t{1});        // plain samples, one channel
    append(samples); append(samples * 2); append(uint16_t{2}); append(uint16_t{16});
    bytes += "data"; append(size);
    // `tanh` bends loud sums instead of cutting them off. Its result stays within 1, so it fits 16
    // bits: a sum of 1 becomes 24371.
    for (float value : sound) append(static_cast<int16_t>(std::lround(std::tanh(value) * 32000)));
    return bytes;
}

std::string PlaySound(const ContentJob::Sources& sources, std::string& problem) {
    Json json;
    if (!ParseJson(sources.begin()->second, json, &problem)) return {};
    SoundRecipe recipe;
    Reading reading;
    (void)ReadValue(recipe, json, reading);
    if (!reading.Problems.empty()) return problem = reading.Problems[0], std::string();
    float seconds = 0;
    for (const SoundVoice& voice : recipe.Voices) seconds = std::max(seconds, voice.Start + voice.Length);
    if (recipe.Rate < 8000 || recipe.Rate > 48000 || seconds <= 0 || seconds > MAX_SECONDS)
        return problem = "it needs voices, up to " + ToText(MAX_SECONDS) + " seconds, and a rate from 8000 to 48000", std::string();

    const auto echo = static_cast<size_t>(ECHO_SECONDS * static_cast<float>(recipe.Rate));
    // The two spare samples take up rounding. At a rate of 22050, the echo needs four times 1984
    // samples more.
    std::vector<float> sound(static_cast<size_t>(seconds * static_cast<float>(recipe.Rate)) + 2 + (recipe.Echo > 0 ? echo * ECHOES : 0));
    for (const SoundVoice& voice : recipe.Voices) {
        // This must come before `AddVoice`, which makes an index from the start and divides by the
        // pitch.
        if (voice.Start < 0 || voice.Length <= 0 || voice.Pitch <= 0) return problem = "a voice needs a length and a pitch", std::string();
        AddVoice(sound, voice, recipe.Rate);
    }
    // Going forwards in place repeats the echoes, too: an `Echo` of 0.5 gives 0.5, 0.25, 0.125 and
    // so on.
    for (size_t i = echo; recipe.Echo > 0 && i < sound.size(); ++i) sound[i] += sound[i - echo] * recipe.Echo;
    return WriteWav(sound, recipe.Rate);
}

}  // namespace qd
