#include "Content/Tool/Sound/Voice.h"
#include <algorithm>
#include <array>
#include <stdexcept>

namespace qd::sound {

static const std::map<std::string, Layer::Wave> WAVES = {{"sine", Layer::SINE}, {"triangle", Layer::TRIANGLE},
    {"saw", Layer::SAW}, {"pulse", Layer::PULSE}, {"noise", Layer::NOISE}, {"pink", Layer::PINK}, {"dust", Layer::DUST},
    {"click", Layer::CLICK}, {"string", Layer::STRING}};

static std::vector<double> Numbers(const Json& json) {
    std::vector<double> values;
    if (json.is_number()) return {json.get<double>()};
    for (const auto& part : Split(json.get<std::string>())) values.push_back(Number(part));
    return values;
}

Layer::Layer(const Json& json) {
    const std::map<std::string, Curve*> shares = {
        {"ratio", &Ratio}, {"pitch", &Pitch}, {"low", &Low}, {"high", &High}, {"band", &Band}};
    const std::map<std::string, double*> numbers = {{"gain", &Gain}, {"at", &At}, {"q", &Sharpness}, {"drive", &Drive},
        {"pan", &Pan}, {"spread", &Spread}, {"detune", &Detune}, {"follow", &Follow}, {"touch", &Touch},
        {"dark", &Dark}, {"density", &Density}};
    for (const auto& [key, value] : json.items()) {
        if (const auto share = shares.find(key); share != shares.end()) *share->second = Curve(value, Curve::PITCH);
        else if (const auto number = numbers.find(key); number != numbers.end()) *number->second = value.get<double>();
        else if (key == "wave") Form = WAVES.at(value.get<std::string>());
        else if (key == "envelope") Envelope = Curve(value, Curve::LOUDNESS);
        else if (key == "width") Width = Curve(value, Curve::STRAIGHT);
        else if (key == "voices") Voices = value.get<int>();
        else if (key == "steep") Steep = value.get<bool>();
        else if (key == "seed") Seed = value.get<uint32_t>();
        else if (key == "vibrato") {
            const auto v = Numbers(value);
            VibratoRate = v.at(0);
            VibratoCents = v.at(1);
            VibratoAfter = v.size() > 2 ? v[2] : 0;
        } else if (key == "tremolo") {
            const auto v = Numbers(value);
            TremoloRate = v.at(0);
            TremoloDepth = v.at(1);
        } else if (key == "again") {
            const auto v = Numbers(value);
            Times = static_cast<int>(v.at(0));
            Every = v.at(1);
            Change = v.size() > 2 ? v[2] : 1;
            Scatter = v.size() > 3 ? v[3] : 0;
        } else if (key == "fm") {  // "ratio depth time:depth ...", one or several
            for (const Json& one : value.is_array() ? value : Json::array({value})) {
                const std::string text = one.get<std::string>();
                const size_t space = text.find(' ');
                Modulators.push_back(
                    {Number(text.substr(0, space)), Curve(std::string_view(text).substr(space), Curve::LOUDNESS)});
            }
        } else if (key == "modes") {  // "ratio:gain:seconds ..."
            for (const auto& part : Split(value.get<std::string>())) {
                const auto v = Split(part, ":");
                Modes.push_back({Number(v.at(0)), Strength(Number(v.at(1))), Number(v.at(2))});
            }
        }
        // "count from to seconds": a crowd of modes, as a plate has them; the high ones die sooner
        else if (key == "metal") {
            const auto v = Numbers(value);
            Random random(static_cast<uint32_t>(v.at(0)));
            for (int i = 0; i < v[0]; ++i) {
                const double share = (i + random.Unit() * 0.9) / v[0];
                Modes.push_back({v.at(1) * std::pow(v.at(2) / v[1], share), Strength(-6 * random.Unit()),
                    v.at(3) * (1.1 - 0.8 * share) * (0.7 + 0.6 * random.Unit())});
            }
        } else if (key != "use" && key != "notes" && key != "hold")
            throw std::runtime_error("a layer has no '" + key + "'");
    }
    if (Envelope.IsEmpty()) throw std::runtime_error("a layer needs an envelope");
}

double Layer::Seconds(double hold) const {
    double end = Envelope.Release >= 0 ? hold + Envelope.Release : Envelope.End();
    for (const Mode& mode : Modes) end = std::max(end, Envelope.Points.front().Time + mode.Seconds);
    return end + At + (Times - 1) * Every * (1 + Scatter);
}

static float Sine(double phase) {
    static const auto TABLE = [] {
        std::array<float, 2050> table{};
        for (size_t i = 0; i < table.size(); ++i)
            table[i] = static_cast<float>(std::sin(TURN * static_cast<double>(i) / 2048));
        return table;
    }();
    phase = (phase - std::floor(phase)) * 2048;
    const auto place = static_cast<size_t>(phase);
    return TABLE[place] + (TABLE[place + 1] - TABLE[place]) * static_cast<float>(phase - static_cast<double>(place));
}

// Takes the edge off a step of a saw or pulse, which would else ring at wrong pitches.
static float Smooth(double phase, double step) {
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

// Soft overload, with the mean between two samples in place of the value: hard drives stay clean.
struct Overload {
    float Before = 0, Sum = 0;

    static float Area(float x) {
        const float a = std::abs(x);
        return a + std::log1p(std::exp(-2 * a)) - 0.693147F;
    }

    float operator()(float x) {
        const float area = Area(x), step = x - Before;
        const float out = std::abs(step) < 1e-3F ? std::tanh((x + Before) / 2) : (area - Sum) / step;
        Before = x;
        Sum = area;
        return out;
    }
};

static Stereo PlayOnce(const Layer& layer, double pitch, double hold, double touch, uint32_t seed) {
    constexpr size_t STEP = 16;  // the slow values move this many samples at a time
    const bool releases = layer.Envelope.Release >= 0;
    const double sounding = releases ? hold + layer.Envelope.Release : layer.Envelope.End();
    double seconds = sounding;
    for (const auto& mode : layer.Modes) seconds = std::max(seconds, mode.Seconds);
    Stereo out(Frames(seconds) + STEP);
    const size_t frames = Frames(sounding);
    Random random(seed * 31 + layer.Seed);

    struct Tone {
        double Phase, Detune;
        float Left, Right;
    };

    std::vector<Tone> tones;
    const int count = layer.Form <= Layer::PULSE ? layer.Voices : 1;
    for (int i = 0; i < count; ++i) {
        const double place = count == 1 ? 0 : 2.0 * i / (count - 1) - 1;
        const double side = layer.Spread * (i & 1 ? place : -place), angle = (side + 1) * std::numbers::pi / 4;
        tones.push_back({count == 1 ? 0 : random.Unit(), std::pow(2, place * layer.Detune / 1200),
            static_cast<float>(std::cos(angle) * std::numbers::sqrt2),
            static_cast<float>(std::sin(angle) * std::numbers::sqrt2)});
    }
    std::vector<double> turns(layer.Modulators.size());
    std::vector<float> depths(layer.Modulators.size());
    std::array<Filter, 8> filters{};
    std::array<std::array<float, 3>, 2> pink{};
    Overload overload[2];
    std::vector<float> line;  // a plucked string: a delay that darkens what goes round
    float lineLast = 0, lineOut = 0;
    size_t lineAt = 0;
    double lineLength = 0;
    const auto damp = static_cast<float>(0.5 * std::min(1.0, 2500 / layer.Dark));
    const double vibratoStart = random.Unit(), drift = random.Around() * 0.0006,
                 vibratoRate = layer.VibratoRate * (1 + random.Around() * 0.08),
                 vibratoDepth = layer.VibratoCents * (1 + random.Around() * 0.3);

    float loudBefore = layer.Envelope.Release >= 0 || layer.Envelope.Points.front().Value == 0 ? 0
                                                                                               : layer.Envelope.At(0);
    for (size_t first = 0; first < frames; first += STEP) {
        const auto now = static_cast<float>(first) / RATE;
        const auto later = static_cast<float>(first + STEP) / RATE;
        float loud = releases && later > hold ? layer.Envelope.At(static_cast<float>(hold))
                * std::pow(std::max(0.0F, 1 - (later - static_cast<float>(hold)) / layer.Envelope.Release), 2.2F)
                                              : layer.Envelope.At(later);
        if (layer.TremoloRate > 0)
            loud *= static_cast<float>(
                1 - layer.TremoloDepth * (0.5 - 0.5 * std::cos(TURN * layer.TremoloRate * later)));
        double base = layer.Pitch.IsEmpty() ? pitch : layer.Pitch.At(now);
        base *= layer.Bend;
        if (!layer.Ratio.IsEmpty()) base *= layer.Ratio.At(now);
        if (layer.VibratoRate > 0) {
            const double grown = layer.VibratoAfter > 0
                ? std::clamp((now - layer.VibratoAfter * 0.5) / layer.VibratoAfter, 0.0, 1.0)
                : 1;
            base *= std::pow(2, vibratoDepth * grown / 1200 * Sine(vibratoStart + vibratoRate * now));
        }
        if (layer.Slur != 0 && now < 0.07F) base *= std::pow(2, layer.Slur / 12 * std::pow(1 - now / 0.07, 2));
        if (count > 1) base *= 1 + drift;
        for (size_t m = 0; m < depths.size(); ++m)
            depths[m] = layer.Modulators[m].Depth.At(now)
                * static_cast<float>((1 - layer.Touch + layer.Touch * touch * 1.3) / TURN);
        const double width = layer.Width.IsEmpty() ? 0.5 : layer.Width.At(now);
        // a hard touch is a bright one
        const double open = std::pow(pitch / 440, layer.Follow) * std::pow(2, (touch - 0.7) * layer.Touch * 2.5);
        const bool low = !layer.Low.IsEmpty(), high = !layer.High.IsEmpty(), band = !layer.Band.IsEmpty();
        for (int side = 0; side < 2; ++side) {
            if (low)
                for (int i = 0; i < (layer.Steep ? 2 : 1); ++i)
                    filters[side * 4 + i].Set(layer.Low.At(now) * open, i ? 0.7 : layer.Sharpness);
            if (high) filters[side * 4 + 2].Set(layer.High.At(now), 0.7);
            if (band)
                filters[side * 4 + 3].Set(layer.Band.At(now) * std::pow(pitch / 440, layer.Follow), layer.Sharpness);
        }
        if (layer.Form == Layer::STRING && line.empty()) {
            lineLength = RATE / base - damp;
            line.resize(static_cast<size_t>(lineLength) + 2);
            Filter soft;
            soft.Set(std::min(layer.Dark * open, 16000.0), 0.7);
            for (float& value : line) {
                soft.Step(random.Around());
                value = soft.Low;
            }
        }
        for (size_t i = first, end = std::min(first + STEP, frames); i < end; ++i) {
            const float strength = loudBefore + (loud - loudBefore) * static_cast<float>(i - first) / STEP;
            float left = 0, right = 0;
            if (layer.Form <= Layer::PULSE) {
                float bend = 0;
                for (size_t m = 0; m < turns.size(); ++m) {
                    turns[m] += base * layer.Modulators[m].Ratio / RATE;
                    bend += Sine(turns[m]) * depths[m];
                }
                for (Tone& tone : tones) {
                    const double step = std::min(base * tone.Detune / RATE, 0.45);
                    tone.Phase += step;
                    tone.Phase -= std::floor(tone.Phase);
                    float value = 0;
                    if (layer.Form == Layer::SINE) value = Sine(tone.Phase + bend);
                    else if (layer.Form == Layer::TRIANGLE) {
                        double p = tone.Phase + bend;
                        p -= std::floor(p);
                        value = static_cast<float>(1 - 4 * std::abs(p - 0.5));
                    } else if (layer.Form == Layer::SAW)
                        value = static_cast<float>(2 * tone.Phase - 1) - Smooth(tone.Phase, step);
                    else {
                        const double other = tone.Phase + 1 - width - std::floor(tone.Phase + 1 - width);
                        value = (tone.Phase < width ? 1.0F : -1.0F) + Smooth(tone.Phase, step) - Smooth(other, step)
                            - static_cast<float>(2 * width - 1);
                    }
                    left += value * tone.Left;
                    right += value * tone.Right;
                }
            } else if (layer.Form == Layer::CLICK) {
                left = right = static_cast<float>(
                    i < 24 ? std::sin(std::numbers::pi * (static_cast<double>(i) + 0.5) / 24) : 0);
            } else if (layer.Form == Layer::DUST) {
                left = random.Unit() * RATE < layer.Density ? random.Around() * random.Unit() * 4 : 0;
                right = left;
                if (left != 0 && layer.Spread > 0) {
                    const float pan = random.Around() * static_cast<float>(layer.Spread);
                    left *= 1 - pan;
                    right *= 1 + pan;
                }
            } else if (layer.Form == Layer::STRING) {
                const size_t size = line.size();
                const double back = static_cast<double>(lineAt + size) - lineLength;
                const auto place = static_cast<size_t>(back);
                const auto share = static_cast<float>(back - static_cast<double>(place));
                lineOut = line[place % size] * (1 - share) + line[(place + 1) % size] * share;
                const float value = (lineOut * (1 - damp) + lineLast * damp) * 0.9985F;
                lineLast = lineOut;
                line[lineAt] = value;
                lineAt = (lineAt + 1) % size;
                left = right = value;
            } else {
                const float a = random.Around(), b = random.Around(), spread = static_cast<float>(layer.Spread);
                left = a;
                right = a * (1 - spread) + b * spread;
                if (layer.Form == Layer::PINK)
                    for (int side = 0; side < 2; ++side) {
                        float& value = side ? right : left;
                        pink[side][0] = 0.99765F * pink[side][0] + value * 0.0990460F;
                        pink[side][1] = 0.96300F * pink[side][1] + value * 0.2965164F;
                        pink[side][2] = 0.57000F * pink[side][2] + value * 1.0526913F;
                        value = (pink[side][0] + pink[side][1] + pink[side][2] + value * 0.1848F) * 0.3F;
                    }
            }
            for (int side = 0; side < 2; ++side) {
                float& value = side ? right : left;
                if (low) {
                    filters[side * 4].Step(value);
                    value = filters[side * 4].Low;
                    if (layer.Steep) {
                        filters[side * 4 + 1].Step(value);
                        value = filters[side * 4 + 1].Low;
                    }
                }
                if (band) {
                    filters[side * 4 + 3].Step(value);
                    value = filters[side * 4 + 3].Band;
                }
                if (high) {
                    filters[side * 4 + 2].Step(value);
                    value = filters[side * 4 + 2].High;
                }
                value *= strength;
                if (layer.Drive > 0) value = overload[side](value * static_cast<float>(layer.Drive));
            }
            out.Left[i] = left;
            out.Right[i] = right;
        }
        loudBefore = loud;
    }

    if (!layer.Modes.empty()) {  // what is struck: each mode rings by itself
        const Stereo struck = out;
        out = Stereo(struck.Size());
        const double base = (layer.Pitch.IsEmpty() ? pitch : layer.Pitch.At(0)) * layer.Bend;
        for (size_t number = 0; number < layer.Modes.size(); ++number) {
            const auto& mode = layer.Modes[number];
            const double turn = TURN * base * mode.Ratio / RATE, fall = std::pow(10, -3 / (mode.Seconds * RATE));
            // The lowest notes stay in the middle.
            const float side = static_cast<float>(layer.Spread) * (number & 1 ? 0.8F : -0.8F)
                * (number > 1 ? 1.0F : 0.3F);
            if (turn > 2.8) continue;
            const auto first = static_cast<float>(2 * fall * std::cos(turn)), second = static_cast<float>(-fall * fall);
            const float strength = mode.Strength * static_cast<float>(std::sin(turn))
                * (mode.Ratio > 1 ? static_cast<float>(1 - layer.Touch + layer.Touch * touch * 1.3) : 1);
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
    }
    return out;
}

Stereo Layer::Play(double pitch, double hold, double touch, uint32_t seed) const {
    Stereo out;
    Random random(seed * 17 + Seed);
    float strength = 1;
    double at = At;
    for (int i = 0; i < Times; ++i) {
        const double bend = Scatter > 0 && i > 0 ? std::pow(2, random.Around() * Scatter * 0.5) : 1;
        out.Add(PlayOnce(*this, pitch * bend, hold, touch, seed + static_cast<uint32_t>(i) * 101), Frames(at),
            strength * (Scatter > 0 && i > 0 ? 1 - random.Unit() * 0.5F : 1.0F));
        at += Every * (1 + random.Around() * Scatter);
        strength *= static_cast<float>(Change);
    }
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
    for (const Layer& layer : mLayers)
        mLevels.push_back(Strength(layer.Gain) * 0.1F / Level(layer.Play(pitch, 1, 0.8, 1)));
    Extra = json;
}

Stereo Instrument::Play(double pitch, double hold, double touch, uint32_t seed, double slur) const {
    Stereo out;
    for (size_t i = 0; i < mLayers.size(); ++i) {
        Layer layer = mLayers[i];
        layer.Slur = slur;
        out.Add(layer.Play(pitch, hold, touch, seed + static_cast<uint32_t>(i) * 7), 0,
            mLevels[i] * static_cast<float>(touch * touch * 0.8 + touch * 0.3));
    }
    return out;
}

}  // namespace qd::sound
