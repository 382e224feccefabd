#pragma once
#include "Content/Tool/Sound/Dsp.h"
#include <map>
#include <memory>

namespace qd::sound {

// One of the sounds that an instrument consists of, with its envelope and filters. `Modes` has the pitches of a struck
// object, such as a bell.
struct Layer {
    enum Wave { SINE, TRIANGLE, SAW, PULSE, NOISE, PINK, DUST, CLICK, STRING };
    struct Mode {
        double Ratio;
        float Strength;
        double Seconds;
    };
    struct Modulator {
        double Ratio;
        TimeCurve Depth;
    };

    Wave Form = SINE;
    // `Pitch` is a fixed frequency in Hertz, `Ratio` a multiple of the note's frequency
    TimeCurve Pitch, Ratio, Envelope, Low, High, Band, Width;
    double Gain = 0, At = 0, Sharpness = 0.7, Drive = 0, Pan = 0, Spread = 0, Detune = 0, Follow = 0, Touch = 0.5,
           Dark = 6000;
    double VibratoRate = 0, VibratoCents = 0, VibratoAfter = 0, TremoloRate = 0, TremoloDepth = 0, Density = 200;
    int Voices = 1;
    bool Steep = false;
    std::vector<Modulator> Modulators;
    std::vector<Mode> Modes;
    double Bend = 1;  // multiplies all pitches, so that variants of a sound differ
    // The tone begins this many half steps above its note, then slides to the note. Less than 0: it begins below the
    // note.
    double Slur = 0;
    // The layer is played `Times` times, every `Every` seconds. Each time, its volume is multiplied by `Change`.
    int Times = 1;
    double Every = 0, Change = 1, Scatter = 0;
    uint32_t Seed = 1;

    explicit Layer(const Json& json);
    // The key is pressed for `hold` seconds. `touch` says how hard, from 0 to 1.
    Stereo Play(double pitch, double hold, double touch, uint32_t seed) const;
    double Seconds(double hold) const;
};

// Plays a layer once. The caller adds its repetitions, and its place between left and right.
Stereo PlayOnce(const Layer& layer, double pitch, double hold, double touch, uint32_t seed);

// An instrument that consists of several layers.
class Instrument {
public:
    explicit Instrument(const Json& json);
    // With a `slur`, the tone begins this many half steps above its note, then slides to the note. Less than 0: it
    // begins below the note.
    Stereo Play(double pitch, double hold, double touch, uint32_t seed, double slur = 0) const;
    Json Extra;  // settings such as the room and the echo, for tracks that don't set them
private:
    std::vector<Layer> mLayers;
    std::vector<float> mLevels;
};
using Instruments = std::map<std::string, std::unique_ptr<Instrument>>;

float Level(const Stereo& sound);  // returns the loudness of the loudest 20 ms

}  // namespace qd::sound
