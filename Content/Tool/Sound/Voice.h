#pragma once
#include "Content/Tool/Sound/Dsp.h"
#include <map>
#include <memory>

namespace qd::sound {

// One source of sound with its envelope, filters and modes. Instruments and sounds are made of a few such layers.
struct Layer {
    enum Wave { SINE, TRIANGLE, SAW, PULSE, NOISE, PINK, DUST, CLICK, STRING };
    struct Mode {
        double Ratio;
        float Strength;
        double Seconds;
    };
    struct Modulator {
        double Ratio;
        Curve Depth;
    };

    Wave Form = SINE;
    Curve Pitch, Ratio, Envelope, Low, High, Band, Width;  // Pitch is fixed, in Hertz; Ratio follows the note
    double Gain = 0, At = 0, Sharpness = 0.7, Drive = 0, Pan = 0, Spread = 0, Detune = 0, Follow = 0, Touch = 0.5,
           Dark = 6000;
    double VibratoRate = 0, VibratoCents = 0, VibratoAfter = 0, TremoloRate = 0, TremoloDepth = 0, Density = 200;
    int Voices = 1;
    bool Steep = false;
    std::vector<Modulator> Modulators;
    std::vector<Mode> Modes;
    double Bend = 1;  // a factor for all pitches, for variants of a sound
    // How many half steps the note before was away. The tone slides from there to its own pitch.
    double Slur = 0;
    // The layer is played `Times` times, `Every` seconds apart. Each time is `Change` times as loud as the one before.
    int Times = 1;
    double Every = 0, Change = 1, Scatter = 0;
    uint32_t Seed = 1;

    explicit Layer(const Json& json);
    // `hold` is how long the key is down; `touch` from 0 to 1 is how hard it was pressed.
    Stereo Play(double pitch, double hold, double touch, uint32_t seed) const;
    double Seconds(double hold) const;
};

// Plays a layer once, without its repetitions and not yet placed between left and right.
Stereo PlayOnce(const Layer& layer, double pitch, double hold, double touch, uint32_t seed);

// An instrument of several layers. All layers are brought to the same loudness first, so that their gains say how loud
// they are compared with each other.
class Instrument {
public:
    explicit Instrument(const Json& json);
    // `slur` is for a note that follows another one without a break: how many half steps away that note was, from which
    // this one slides to its own pitch.
    Stereo Play(double pitch, double hold, double touch, uint32_t seed, double slur = 0) const;
    Json Extra;  // settings such as room and echo, for tracks that have none of their own
private:
    std::vector<Layer> mLayers;
    std::vector<float> mLevels;
};
using Instruments = std::map<std::string, std::unique_ptr<Instrument>>;

float Level(const Stereo& sound);  // the loudness of the loudest 20 ms

}  // namespace qd::sound
