/*
 * Builds instruments out of layers that are described in JSON, and plays single notes with them.
 * The Layer constructor translates keys into fields, and Layer::Play adds up the repetitions of a
 * note and pans them. When an Instrument is made, it plays each layer once and measures it with
 * Level, so that later the gains alone decide the balance, whatever wave or filter a layer uses.
 * Instrument::Play then mixes the layers with these stored factors, where mLevels[i] belongs to
 * mLayers[i].
 */
#include "Content/Tool/Sound/Voice.h"
#include <algorithm>
#include <stdexcept>

namespace qd::sound {

static const std::map<std::string, Layer::Wave> WAVES = {{"sine", Layer::SINE}, {"triangle", Layer::TRIANGLE},
    {"saw", Layer::SAW}, {"pulse", Layer::PULSE}, {"noise", Layer::NOISE}, {"pink", Layer::PINK}, {"dust", Layer::DUST},
    {"click", Layer::CLICK}, {"string", Layer::STRING}};

// Lets a setting be a plain number or a text with several numbers separated by spaces.
static std::vector<double> Numbers(const Json& json) {
    std::vector<double> values;
    if (json.is_number()) return {json.get<double>()};
    for (const auto& part : Split(json.get<std::string>())) values.push_back(Number(part));
    return values;
}

Layer::Layer(const Json& json) {
    // These tables point to fields of this very object, so they have to be built for each layer
    // and can't be static like WAVES.
    const std::map<std::string, TimeCurve*> shares = {
        {"ratio", &Ratio}, {"pitch", &Pitch}, {"low", &Low}, {"high", &High}, {"band", &Band}};
    const std::map<std::string, double*> numbers = {{"gain", &Gain}, {"at", &At}, {"q", &Sharpness}, {"drive", &Drive},
        {"pan", &Pan}, {"spread", &Spread}, {"detune", &Detune}, {"follow", &Follow}, {"touch", &Touch},
        {"dark", &Dark}, {"density", &Density}};
    // An unknown key throws, so a misspelt one is noticed. "use", "notes" and "hold" are accepted
    // but have no effect here.
    for (const auto& [key, value] : json.items()) {
        if (const auto share = shares.find(key); share != shares.end())
            *share->second = TimeCurve(value, TimeCurve::PITCH);
        else if (const auto number = numbers.find(key); number != numbers.end()) *number->second = value.get<double>();
        else if (key == "wave") Form = WAVES.at(value.get<std::string>());
        else if (key == "envelope") Envelope = TimeCurve(value, TimeCurve::LOUDNESS);
        else if (key == "width") Width = TimeCurve(value, TimeCurve::STRAIGHT);
        else if (key == "voices") Voices = value.get<int>();
        else if (key == "steep") Steep = value.get<bool>();
        else if (key == "seed") Seed = value.get<uint32_t>();
        else if (key == "vibrato") {
            // The first two values are required, as at() throws without them. The third is
            // optional.
            const auto v = Numbers(value);
            VibratoRate = v.at(0);
            VibratoCents = v.at(1);
            VibratoAfter = v.size() > 2 ? v[2] : 0;
        } else if (key == "tremolo") {
            const auto v = Numbers(value);
            TremoloRate = v.at(0);
            TremoloDepth = v.at(1);
        } else if (key == "again") {
            // "3 0.1" plays the layer three times, 0.1 seconds apart, with equal strength and no
            // scatter.
            const auto v = Numbers(value);
            Times = static_cast<int>(v.at(0));
            Every = v.at(1);
            Change = v.size() > 2 ? v[2] : 1;
            Scatter = v.size() > 3 ? v[3] : 0;
        } else if (key == "fm") {  // frequency modulation, by one modulator or by a list of them
            for (const Json& one : value.is_array() ? value : Json::array({value})) {
                const std::string text = one.get<std::string>();
                // The number before the first space belongs to the modulator, and the rest is its
                // curve. Without a space, substr throws.
                const size_t space = text.find(' ');
                Modulators.push_back({Number(text.substr(0, space)),
                    TimeCurve(std::string_view(text).substr(space), TimeCurve::LOUDNESS)});
            }
        } else if (key == "modes") {  // resonances, each as "relative pitch:volume:seconds"
            for (const auto& part : Split(value.get<std::string>())) {
                const auto v = Split(part, ":");
                Modes.push_back({Number(v.at(0)), Strength(Number(v.at(1))), Number(v.at(2))});
            }
        }
        // Resonances like those of a metal plate. The four values are their number, the lowest and the highest relative
        // pitch, and the seconds for which they sound. High ones fade sooner.
        else if (key == "metal") {
            const auto v = Numbers(value);
            // The seed is the number of resonances, so the same text gives the same metal each
            // time.
            Random random(static_cast<uint32_t>(v.at(0)));
            for (int i = 0; i < v[0]; ++i) {
                // Spreads the resonances evenly with a little disorder. The pitches grow by ratio:
                // between 1 and 4, a share of 0.5 gives 2. That share also shortens the time, by a
                // factor of 1.1 - 0.4 = 0.7 before the random part.
                const double share = (i + random.Unit() * 0.9) / v[0];
                Modes.push_back({v.at(1) * std::pow(v.at(2) / v[1], share), Strength(-6 * random.Unit()),
                    v.at(3) * (1.1 - 0.8 * share) * (0.7 + 0.6 * random.Unit())});
            }
        } else if (key != "use" && key != "notes" && key != "hold")
            throw std::runtime_error("a layer has no '" + key + "'");
    }
    // Seconds reads the first point of the envelope, so an empty one can't be allowed.
    if (Envelope.IsEmpty()) throw std::runtime_error("a layer needs an envelope");
}

// A negative Release means that the envelope ends by itself, however long the note is held.
// Otherwise, with hold 1, Release 0.5 and three repetitions every 0.2 seconds, the result is 1.5 +
// 0.4 = 1.9.
double Layer::Seconds(double hold) const {
    double end = Envelope.Release >= 0 ? hold + Envelope.Release : Envelope.End();
    for (const Mode& mode : Modes) end = std::max(end, Envelope.Points.front().Time + mode.Seconds);
    return end + At + (Times - 1) * Every * (1 + Scatter);
}

Stereo Layer::Play(double pitch, double hold, double touch, uint32_t seed) const {
    Stereo out;
    Random random(seed * 17 + Seed);
    float strength = 1;
    double at = At;
    for (int i = 0; i < Times; ++i) {
        // The first repetition keeps its exact pitch and full strength; scatter changes just the
        // later ones.
        const double bend = Scatter > 0 && i > 0 ? std::pow(2, random.Around() * Scatter * 0.5) : 1;
        out.Add(PlayOnce(*this, pitch * bend, hold, touch, seed + static_cast<uint32_t>(i) * 101), Frames(at),
            strength * (Scatter > 0 && i > 0 ? 1 - random.Unit() * 0.5F : 1.0F));
        at += Every * (1 + random.Around() * Scatter);
        // Change acts again at each repetition: 0.5 gives the strengths 1, 0.5 and 0.25.
        strength *= static_cast<float>(Change);
    }
    // Keeps the power constant: the angle goes from 0 at the left to a quarter turn at the right,
    // and sqrt2 makes both factors 1 in the middle. The sides are first blended towards mono, so
    // that at Pan 1 the left side's content is still heard on the right.
    const double angle = (Pan + 1) * std::numbers::pi / 4;
    if (Pan != 0)
        for (size_t i = 0; i < out.Size(); ++i) {
            const float both = (out.Left[i] + out.Right[i]) * 0.5F, keep = 1 - static_cast<float>(std::abs(Pan));
            out.Left[i] = (out.Left[i] * keep + both * (1 - keep))
                * static_cast<float>(std::cos(angle) * std::numbers::sqrt2);
            out.Right[i] = (out.Right[i] * keep + both * (1 - keep))
                * static_cast<float>(std::sin(angle) * std::numbers::sqrt2);
        }
    return out;
}

// Finds the loudest 20 milliseconds as a root mean square, from pairs of neighbouring blocks of
// 10. A short click is thus measured by its peak and not by the silence after it. The lower bound
// of 1e-12 keeps the result above zero, because the Instrument constructor divides by it.
float Level(const Stereo& sound) {
    const size_t part = Frames(0.01);
    double most = 1e-12;
    std::vector<double> sums;
    for (size_t at = 0; at < sound.Size(); at += part) {
        double sum = 0;
        for (size_t i = at; i < std::min(at + part, sound.Size()); ++i)
            sum += static_cast<double>(sound.Left[i]) * sound.Left[i]
                + static_cast<double>(sound.Right[i]) * sound.Right[i];
        sums.push_back(sum / static_cast<double>(2 * part));
    }
    for (size_t i = 0; i < sums.size(); ++i)
        most = std::max(most, (sums[i] + (i + 1 < sums.size() ? sums[i + 1] : 0)) / 2);
    return static_cast<float>(std::sqrt(most));
}

Instrument::Instrument(const Json& json) {
    for (const Json& layer : json.at("layers")) mLayers.emplace_back(layer);
    const double pitch = json.contains("middle") ? NotePitch(NoteNumber(json["middle"].get<std::string>())) : 440;
    // Brings the layer to a level of 0.1 times its gain. A layer that measures 0.25 with a gain of
    // 0 decibels gets the factor 0.4.
    for (const Layer& layer : mLayers)
        mLevels.push_back(Strength(layer.Gain) * 0.1F / Level(layer.Play(pitch, 1, 0.8, 1)));
    // The whole description is kept, because PlayTrack and PlayScore look up "slur", "room" and
    // other settings in it.
    Extra = json;
}

Stereo Instrument::Play(double pitch, double hold, double touch, uint32_t seed, double slur) const {
    Stereo out;
    for (size_t i = 0; i < mLayers.size(); ++i) {
        // Slur belongs to one note, so it is set on a copy. Threads that play the same instrument
        // at once don't disturb each other.
        Layer layer = mLayers[i];
        layer.Slur = slur;
        // Loudness grows faster than touch: 1 gives 1.1, and 0.5 gives 0.35.
        out.Add(layer.Play(pitch, hold, touch, seed + static_cast<uint32_t>(i) * 7), 0,
            mLevels[i] * static_cast<float>(touch * touch * 0.8 + touch * 0.3));
    }
    return out;
}

}  // namespace qd::sound
