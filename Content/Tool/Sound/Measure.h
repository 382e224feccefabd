#pragma once
#include "Content/Tool/Sound/Dsp.h"
#include <complex>

namespace qd::sound {

// How a sound is heard, in numbers. Loudness follows EBU R128; `Loudest` is its greatest value over 400 ms, padded with
// silence for short sounds.
struct Measures {
    double Seconds = 0, Loudness = -99, Loudest = -99, Range = 0, TruePeak = -99;
    double Wait = 0;    // until it is heard, ms
    double Attack = 0;  // from there to its full strength, ms
    double Offset = 0;  // the mean of the samples, decibels
    double End = -99;   // what sounds in the last 5 ms, beside its loudest
    // how sharp the joint of a loop is, beside the sharpest hundredth of the tenth of a second around it: over 1.5 it
    // clicks
    double Seam = 0;
    double SeamStep = 0;  // loudness after the joint less that before, decibels
    double Centre = 0;    // of the spectrum, Hertz
    double Sharp = 0;     // share of the energy from 2.5 to 5 kHz, where ears tire
    // loudness lost on a small loudspeaker, which has nothing below 250 Hz
    double Small = 0;
    // what is left above 250 Hz when both sides are added, decibels: 0 is narrow, -3 as wide as can be
    double Mono = 0;
    // ten octaves around 31 Hz to 16 kHz, beside the loudest, decibels
    std::vector<double> Bands;
    std::vector<double> Print;  // for telling sounds apart: 12 moments x 10 octaves
};
enum class Kind { ONCE, LOOP };
Measures Measure(const Stereo& sound, Kind kind);
double Difference(const Measures& one, const Measures& other);

double Loudest(const Stereo& sound, bool loops);
double Loudness(const Stereo& sound, bool loops, double* range = nullptr);
// How much of the time a melody is heard through the rest, in percent: in two third-octaves at least it must be the
// stronger.
double Clear(const Stereo& melody, const Stereo& all);
void Transform(std::vector<std::complex<float>>& values);  // Fourier's; the size is a power of two

}  // namespace qd::sound
