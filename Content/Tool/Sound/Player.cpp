/*
 * Turns one layer of a sound, played at one pitch and strength, into stereo samples. `PlayOnce`
 * builds a `Player`, whose `Play` works in blocks of `STEP` samples: it first updates pitch,
 * modulation and filters, then sends each raw sample from `Next` through the filters of its
 * channel, together with the volume. If the layer has modes, the result is only the blow that
 * makes `Ring` sound. Oscillators, string and filters keep their state from sample to sample, so
 * samples must be made in order. One random generator serves the whole note, so the order of its
 * calls shapes the sound.
 */
#include "Content/Tool/Sound/Voice.h"
#include <algorithm>
#include <array>

namespace qd::sound {

constexpr size_t STEP = 16;  // the volume and the filters are updated after this number of samples

struct Sample {
    float Left = 0, Right = 0;
};

// `phase` counts cycles, not radians, and may be negative or above 1: 0.25 and 1.25 both give 1.
// Values between two table entries lie on a straight line.
static float Sine(double phase) {
    static const auto TABLE = [] {
        // A cycle takes 2048 entries. Two more are needed because a tiny negative phase can round
        // to exactly 1 when wrapped, and then entries 2048 and 2049 are read.
        std::array<float, 2050> table{};
        for (size_t i = 0; i < table.size(); ++i)
            table[i] = static_cast<float>(std::sin(TURN * static_cast<double>(i) / 2048));
        return table;
    }();
    phase = (phase - std::floor(phase)) * 2048;
    const auto place = static_cast<size_t>(phase);
    return TABLE[place] + (TABLE[place + 1] - TABLE[place]) * static_cast<float>(phase - static_cast<double>(place));
}

// Returns the volume of a key that is pressed with the strength `touch`. `Layer::Touch` says how much the strength
// matters.
static double StrengthOf(double touch, const Layer& layer) { return 1 - layer.Touch + layer.Touch * touch * 1.3; }

// ---- Waves and strings ----

// Plays several waves at once, each a sine, triangle, saw or pulse. Frequency modulation changes the pitch of all waves
// in the same way.
class Tones {
public:
    Tones(const Layer& layer, Random& random);
    void Move(float now, double touch);
    Sample Next(double pitch);
    bool AreSeveral() const { return mTones.size() > 1; }

private:
    struct Tone {
        double Phase, Detune;
        float Left, Right;
    };
    float ValueOf(double phase, double step, float bend) const;

    const Layer& mLayer;
    std::vector<Tone> mTones;
    std::vector<double> mTurns;  // the current position in the wave of each modulator
    std::vector<float> mDepths;
    double mWidth = 0.5;  // the width of a pulse, as a share of the wave's length
};

Tones::Tones(const Layer& layer, Random& random)
    : mLayer(layer), mTurns(layer.Modulators.size()), mDepths(layer.Modulators.size()) {
    // Only the waves, which come up to `PULSE` in the enumeration, can have several voices. This
    // depends on the order of its values.
    const int count = layer.Form <= Layer::PULSE ? layer.Voices : 1;
    for (int i = 0; i < count; ++i) {
        // Runs evenly from -1 to 1. With 3 voices and a `Detune` of 12, the voices are 12 cents
        // too low, exact and 12 cents too high.
        const double place = count == 1 ? 0 : 2.0 * i / (count - 1) - 1;
        const double side = layer.Spread * (i & 1 ? place : -place), angle = (side + 1) * std::numbers::pi / 4;
        // A single wave starts at phase 0, several at random phases. The squares of the two
        // volumes always add up to 2, so a wave in the centre has 1 on both sides.
        mTones.push_back({count == 1 ? 0 : random.Unit(), std::pow(2, place * layer.Detune / 1200),
            static_cast<float>(std::cos(angle) * std::numbers::sqrt2),
            static_cast<float>(std::sin(angle) * std::numbers::sqrt2)});
    }
}

// Must run before `Next`, which uses the depths set here. Dividing by `TURN` converts them from
// radians to the cycles that `Sine` expects.
void Tones::Move(float now, double touch) {
    for (size_t i = 0; i < mDepths.size(); ++i)
        mDepths[i] = mLayer.Modulators[i].Depth.At(now) * static_cast<float>(StrengthOf(touch, mLayer) / TURN);
    if (!mLayer.Width.IsEmpty()) mWidth = mLayer.Width.At(now);
}

Sample Tones::Next(double pitch) {
    float bend = 0;
    for (size_t i = 0; i < mTurns.size(); ++i) {
        mTurns[i] += pitch * mLayer.Modulators[i].Ratio / RATE;
        bend += Sine(mTurns[i]) * mDepths[i];
    }
    Sample sum;
    for (Tone& tone : mTones) {
        // The limit keeps a wave below half a cycle per sample. It also keeps the two ranges that
        // `Smooth` corrects, one on each side of the step, from overlapping.
        const double step = std::min(pitch * tone.Detune / RATE, 0.45);
        tone.Phase += step;
        tone.Phase -= std::floor(tone.Phase);
        const float value = ValueOf(tone.Phase, step, bend);
        sum.Left += value * tone.Left;
        sum.Right += value * tone.Right;
    }
    return sum;
}

// Smooths the steps in saws and pulses. Sharp steps would add wrong pitches to the sound.
static float Smooth(double phase, double step) {
    // Bends the last sample before a step and the first one after it towards the middle. With a
    // step of 0.01, phase 0.005 gives -0.25, so a saw has -0.74 there instead of -0.99. At phase
    // 0.995 it has 0.74 instead of 0.99.
    if (phase < step) {
        const double x = phase / step;
        return static_cast<float>(x + x - x * x - 1);
    }
    if (phase > 1 - step) {
        const double x = (phase - 1) / step;
        return static_cast<float>(x * x + x + x + 1);
    }
    return 0;
}

float Tones::ValueOf(double phase, double step, float bend) const {
    // Only sine and triangle use `bend`. Saw and pulse depend on the plain phase, by which
    // `Smooth` finds their steps.
    switch (mLayer.Form) {
        case Layer::SINE: return Sine(phase + bend);
        case Layer::TRIANGLE: {
            const double bent = phase + bend;
            return static_cast<float>(1 - 4 * std::abs(bent - std::floor(bent) - 0.5));
        }
        case Layer::SAW: return static_cast<float>(2 * phase - 1) - Smooth(phase, step);
        default: {
            // The phase counted from the falling edge, so that `Smooth` can treat this edge like
            // the one at phase 0.
            const double other = phase + 1 - mWidth - std::floor(phase + 1 - mWidth);
            // The last term removes the mean, which changes with the width. At a width of 0.25 the
            // mean is -0.5, so the pulse moves between 1.5 and -0.5.
            return (phase < mWidth ? 1.0F : -1.0F) + Smooth(phase, step) - Smooth(other, step)
                - static_cast<float>(2 * mWidth - 1);
        }
    }
}

// A plucked string: a delay line whose sound repeats and gets darker each time.
class PluckedString {
public:
    bool IsPlucked() const { return !mLine.empty(); }
    void Pluck(double pitch, double dark, double brightness, Random& random);
    float Next();

private:
    std::vector<float> mLine;
    double mLength = 0;
    float mDamp = 0, mLast = 0;
    size_t mAt = 0;
};

void PluckedString::Pluck(double pitch, double dark, double brightness, Random& random) {
    mDamp = static_cast<float>(0.5 * std::min(1.0, 2500 / dark));
    // Mixing in the previous sample delays low frequencies by about `mDamp` samples. The line is
    // shorter by that much, or the string would sound too low.
    mLength = RATE / pitch - mDamp;
    mLine.resize(static_cast<size_t>(mLength) + 2);
    Filter soft;
    soft.Set(std::min(dark * brightness, 16000.0), 0.7);
    for (float& value : mLine) {
        soft.Step(random.Around());
        value = soft.Low;
    }
}

float PluckedString::Next() {
    const size_t size = mLine.size();
    // Reads `mLength` samples back, between two entries. If `mLength` is 99.5, the line has 101
    // entries, and at `mAt` 0 this is 1.5: halfway between the values written 100 and 99 samples
    // ago.
    const double back = static_cast<double>(mAt + size) - mLength;
    const auto place = static_cast<size_t>(back);
    const auto share = static_cast<float>(back - static_cast<double>(place));
    // Each pass loses a little volume, and more of the high frequencies. High notes make more
    // passes per second, so they fade sooner.
    const float out = mLine[place % size] * (1 - share) + mLine[(place + 1) % size] * share,
                value = (out * (1 - mDamp) + mLast * mDamp) * 0.9985F;
    mLast = out;
    mLine[mAt] = value;
    mAt = (mAt + 1) % size;
    return value;
}

static float Click(size_t frame) {
    constexpr size_t LENGTH = 24;
    if (frame >= LENGTH) return 0;
    return static_cast<float>(std::sin(std::numbers::pi * (static_cast<double>(frame) + 0.5) / LENGTH));
}

static Sample Dust(const Layer& layer, Random& random) {
    // Most calls return silence. On average, `Density` grains per second get through.
    if (random.Unit() * RATE >= layer.Density) return {};
    const float value = random.Around() * random.Unit() * 4;
    if (value == 0 || layer.Spread <= 0) return {value, value};
    const float pan = random.Around() * static_cast<float>(layer.Spread);
    return {value * (1 - pan), value * (1 + pan)};
}

static Sample Noise(const Layer& layer, Random& random) {
    // Both values are drawn even if `Spread` is 0, so the spread does not change which random
    // numbers follow.
    const float a = random.Around(), b = random.Around(), spread = static_cast<float>(layer.Spread);
    return {a, a * (1 - spread) + b * spread};
}

// Turns white noise into pink noise, in which all octaves are equally loud.
struct PinkFilter {
    float Slow = 0, Middle = 0, Fast = 0;

    float Step(float value) {
        Slow = 0.99765F * Slow + value * 0.0990460F;
        Middle = 0.96300F * Middle + value * 0.2965164F;
        Fast = 0.57000F * Fast + value * 1.0526913F;
        return (Slow + Middle + Fast + value * 0.1848F) * 0.3F;
    }
};

// ---- Filters and distortion, for each channel ----

// Distorts a sound softly, as an overloaded amplifier does. Simple distortion would add wrong pitches, which this
// calculation avoids.
struct Overload {
    float Before = 0, Sum = 0;

    // The integral of tanh, which is ln(cosh(x)). Written like this, it does not overflow for
    // large values. It is 0 at 0, which matches the initial `Before` and `Sum`.
    static float Area(float x) {
        const float a = std::abs(x);
        return a + std::log1p(std::exp(-2 * a)) - 0.693147F;
    }

    float operator()(float x) {
        const float area = Area(x), step = x - Before;
        // The mean of tanh between the previous value and this one. From 0 to 2 it is 1.325 / 2 =
        // 0.66, while tanh(2) is 0.96. For tiny steps the division would magnify rounding errors,
        // so tanh of the midpoint replaces it.
        const float out = std::abs(step) < 1e-3F ? std::tanh((x + Before) / 2) : (area - Sum) / step;
        Before = x;
        Sum = area;
        return out;
    }
};

class LayerFilters {
public:
    explicit LayerFilters(const Layer& layer) : mLayer(layer) {}

    // `follow` says how much the filters' frequencies rise with the pitch, `brightness` how many high frequencies
    // remain.
    void Move(float now, double follow, double brightness) {
        if (!mLayer.Low.IsEmpty()) mLow.Set(mLayer.Low.At(now) * brightness, mLayer.Sharpness);
        if (!mLayer.Low.IsEmpty() && mLayer.Steep) mLower.Set(mLayer.Low.At(now) * brightness, 0.7);
        if (!mLayer.High.IsEmpty()) mHigh.Set(mLayer.High.At(now), 0.7);
        if (!mLayer.Band.IsEmpty()) mBand.Set(mLayer.Band.At(now) * follow, mLayer.Sharpness);
    }

    float Step(float value, float strength) {
        const auto pass = [&](Filter& filter, float Filter::* part) {
            filter.Step(value);
            value = filter.*part;
        };
        if (!mLayer.Low.IsEmpty()) pass(mLow, &Filter::Low);
        if (!mLayer.Low.IsEmpty() && mLayer.Steep) pass(mLower, &Filter::Low);
        if (!mLayer.Band.IsEmpty()) pass(mBand, &Filter::Band);
        if (!mLayer.High.IsEmpty()) pass(mHigh, &Filter::High);
        // The volume comes before the distortion, so a note is distorted less as it fades.
        value *= strength;
        return mLayer.Drive > 0 ? mOverload(value * static_cast<float>(mLayer.Drive)) : value;
    }

private:
    const Layer& mLayer;
    Filter mLow, mLower, mHigh, mBand;
    Overload mOverload;
};

// ---- One note ----

class Player {
public:
    // `mTones` already draws random numbers while it is constructed, so `mRandom` must stay
    // declared before it. `layer` is kept by reference and must outlive the player.
    Player(const Layer& layer, double pitch, double hold, double touch, uint32_t seed)
        : mLayer(layer), mPitch(pitch), mHold(hold), mTouch(touch), mRandom(seed * 31 + layer.Seed),
          mTones(layer, mRandom) {
        mVibratoStart = mRandom.Unit();
        mDrift = mRandom.Around() * 0.0006;
        mVibratoRate = layer.VibratoRate * (1 + mRandom.Around() * 0.08);
        mVibratoDepth = layer.VibratoCents * (1 + mRandom.Around() * 0.3);
    }

    Stereo Play();

private:
    float LoudnessAt(float now) const;
    double PitchAt(float now) const;
    Sample Next(size_t frame, double pitch);
    Stereo Ring(const Stereo& struck) const;

    const Layer& mLayer;
    const double mPitch, mHold, mTouch;
    Random mRandom;
    Tones mTones;
    PluckedString mString;
    PinkFilter mPink[2];
    LayerFilters mLeft{mLayer}, mRight{mLayer};
    double mVibratoStart, mVibratoRate, mVibratoDepth, mDrift;
};

Stereo Player::Play() {
    const TimeCurve& envelope = mLayer.Envelope;
    const bool releases = envelope.Release >= 0;
    // Without a release, the envelope alone sets the length and `mHold` has no influence on it.
    const double sounding = releases ? mHold + envelope.Release : envelope.End();
    double seconds = sounding;
    for (const auto& mode : mLayer.Modes) seconds = std::max(seconds, mode.Seconds);
    Stereo out(Frames(seconds) + STEP);

    // With a `Follow` of 1, a pitch of 880 gives 2. A touch of 0.7 is neutral; with a `Touch` of
    // 1, 0.9 raises the brightness by a factor of 1.41.
    const double follow = std::pow(mPitch / 440, mLayer.Follow),
                 // A key that is pressed harder sounds brighter.
        brightness = follow * std::pow(2, (mTouch - 0.7) * mLayer.Touch * 2.5);
    // Notes with a release rise from 0 within the first block, which avoids a click. Others may
    // start at full volume. Their envelope needs at least one point, as `front` is read here.
    float before = releases || envelope.Points.front().Value == 0 ? 0 : envelope.At(0);
    for (size_t first = 0, frames = Frames(sounding); first < frames; first += STEP) {
        const float now = static_cast<float>(first) / RATE;
        // This is the volume at the end of the block. The samples move towards it in a straight
        // line from `before`, so the volume never jumps between blocks.
        const float loudness = LoudnessAt(static_cast<float>(first + STEP) / RATE);
        const double pitch = PitchAt(now);
        mTones.Move(now, mTouch);
        mLeft.Move(now, follow, brightness);
        mRight.Move(now, follow, brightness);
        // The string keeps the pitch of this moment. Later changes by vibrato or slur don't reach
        // it.
        if (mLayer.Form == Layer::STRING && !mString.IsPlucked())
            mString.Pluck(pitch, mLayer.Dark, brightness, mRandom);
        for (size_t i = first; i < std::min(first + STEP, frames); ++i) {
            const float strength = before + (loudness - before) * static_cast<float>(i - first) / STEP;
            const Sample sample = Next(i, pitch);
            out.Left[i] = mLeft.Step(sample.Left, strength);
            out.Right[i] = mRight.Step(sample.Right, strength);
        }
        before = loudness;
    }
    return mLayer.Modes.empty() ? out : Ring(out);
}

float Player::LoudnessAt(float now) const {
    const TimeCurve& envelope = mLayer.Envelope;
    const auto hold = static_cast<float>(mHold);
    float loudness = envelope.At(now);
    // Fades from the volume at the moment of release, even if the attack was not over. Halfway
    // through, 0.5 to the power of 2.2 leaves 22 percent. If `Release` is 0, the maximum turns the
    // result of the division into 0, so the note ends at once.
    if (envelope.Release >= 0 && now > mHold)
        loudness = envelope.At(hold) * std::pow(std::max(0.0F, 1 - (now - hold) / envelope.Release), 2.2F);
    if (mLayer.TremoloRate > 0)
        loudness *= static_cast<float>(
            1 - mLayer.TremoloDepth * (0.5 - 0.5 * std::cos(TURN * mLayer.TremoloRate * now)));
    return loudness;
}

double Player::PitchAt(float now) const {
    double pitch = mLayer.Pitch.IsEmpty() ? mPitch : mLayer.Pitch.At(now);
    pitch *= mLayer.Bend;
    if (!mLayer.Ratio.IsEmpty()) pitch *= mLayer.Ratio.At(now);
    if (mLayer.VibratoRate > 0) {
        // The vibrato begins after half of `VibratoAfter` and then grows for that whole time: with
        // 0.4, it starts at 0.2 seconds and is complete at 0.6.
        const double after = mLayer.VibratoAfter,
                     grown = after > 0 ? std::clamp((now - after * 0.5) / after, 0.0, 1.0) : 1;
        pitch *= std::pow(2, mVibratoDepth * grown / 1200 * Sine(mVibratoStart + mVibratoRate * now));
    }
    // `Slur` is in semitones. With -2 the note starts two semitones too low, is half a semitone
    // too low after 0.035 seconds and arrives after 0.07.
    if (mLayer.Slur != 0 && now < 0.07F) pitch *= std::pow(2, mLayer.Slur / 12 * std::pow(1 - now / 0.07, 2));
    if (mTones.AreSeveral()) pitch *= 1 + mDrift;
    return pitch;
}

Sample Player::Next(size_t frame, double pitch) {
    const auto both = [](float value) { return Sample{value, value}; };
    switch (mLayer.Form) {
        case Layer::CLICK: return both(Click(frame));
        case Layer::DUST: return Dust(mLayer, mRandom);
        case Layer::STRING: return both(mString.Next());
        case Layer::NOISE: return Noise(mLayer, mRandom);
        case Layer::PINK: {
            const Sample noise = Noise(mLayer, mRandom);
            return {mPink[0].Step(noise.Left), mPink[1].Step(noise.Right)};
        }
        default: return mTones.Next(pitch);
    }
}

// Returns the sound of an object that is struck, such as a bell. `struck` is the sound of the blow. The object sounds
// at several pitches at once, which are in `Layer::Modes`.
Stereo Player::Ring(const Stereo& struck) const {
    Stereo out(struck.Size());
    const double pitch = (mLayer.Pitch.IsEmpty() ? mPitch : mLayer.Pitch.At(0)) * mLayer.Bend;
    for (size_t number = 0; number < mLayer.Modes.size(); ++number) {
        const auto& mode = mLayer.Modes[number];
        // `fall` is the decay per sample that leaves a thousandth, or -60 decibels, after
        // `mode.Seconds`.
        const double turn = TURN * pitch * mode.Ratio / RATE, fall = std::pow(10, -3 / (mode.Seconds * RATE));
        if (turn > 2.8) continue;
        // Modes alternate between left and right. With a `Spread` of 1, the first two stay near
        // the centre at -0.24 and 0.24, the others go to -0.8 or 0.8.
        const float side = static_cast<float>(mLayer.Spread) * (number & 1 ? 0.8F : -0.8F) * (number > 1 ? 1.0F : 0.3F);
        const auto first = static_cast<float>(2 * fall * std::cos(turn)), second = static_cast<float>(-fall * fall);
        // A resonator answers a single pulse with a sine divided by sin(turn). This factor cancels
        // that, so low modes don't get louder than high ones. The touch changes only modes above
        // the basic pitch.
        const float strength = mode.Strength * static_cast<float>(std::sin(turn))
            * (mode.Ratio > 1 ? static_cast<float>(StrengthOf(mTouch, mLayer)) : 1);
        float a = 0, b = 0;
        for (size_t i = 0; i < struck.Size(); ++i) {
            const float value = (struck.Left[i] + struck.Right[i]) * 0.5F * strength + first * a + second * b;
            b = a;
            a = value;
            out.Left[i] += value * (1 - side);
            out.Right[i] += value * (1 + side);
        }
    }
    for (size_t i = 0, fade = std::min<size_t>(960, out.Size()); i < fade; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(fade);
        out.Left[out.Size() - 1 - i] *= share;
        out.Right[out.Size() - 1 - i] *= share;
    }
    return out;
}

Stereo PlayOnce(const Layer& layer, double pitch, double hold, double touch, uint32_t seed) {
    return Player(layer, pitch, hold, touch, seed).Play();
}

}  // namespace qd::sound
