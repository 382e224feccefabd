#pragma once
#include "Content/Tool/Sound/Dsp.h"
#include <complex>

namespace qd::sound {

// Describes in numbers how a sound is heard. Loudness follows EBU R128; `Loudest` is its greatest value over 400 ms,
// padded with silence for short sounds.
struct Measures {
    double Seconds = 0, Loudness = -99, Loudest = -99, Range = 0, TruePeak = -99;
    double Wait = 0;    // silence at its beginning, ms
    double Attack = 0;  // from the end of that silence to its full strength, ms
    double Offset = 0;  // the mean of the samples, decibels
    double End = -99;   // loudness of its last 5 ms compared with its loudest, decibels
    // How sharp the step from a loop's end to its beginning is, compared with the sharpest hundredth of the tenth of a
    // second around it: over 1.5 it clicks.
    double Seam = 0;
    double SeamStep = 0;  // the loudness after that step minus the loudness before it, decibels
    double Centre = 0;    // the middle of the spectrum, Hertz
    double Sharp = 0;     // share of the energy from 2.5 to 5 kHz, where ears tire
    // loudness lost on a small loudspeaker, which has nothing below 250 Hz
    double Small = 0;
    // The level above 250 Hz that is left when both sides are added, decibels: 0 is a narrow sound, -3 the widest
    // possible.
    double Mono = 0;
    // Loudness of ten octaves, around 31 Hz to 16 kHz, compared with the loudest one, decibels.
    std::vector<double> Bands;
    std::vector<double> Print;  // 12 moments x 10 octaves, by which similar sounds are found
};
enum class Kind { ONCE, LOOP };
Measures Measure(const Stereo& sound, Kind kind);
double Difference(const Measures& one, const Measures& other);

double Loudest(const Stereo& sound, bool loops);
double Loudness(const Stereo& sound, bool loops, double* range = nullptr);
// How much of the time a melody can be heard among the other tracks, in percent. It is heard while it is the stronger
// one in at least two third-octaves.
double Clear(const Stereo& melody, const Stereo& all);
// Computes the Fourier transform. The number of values must be a power of two.
void Transform(std::vector<std::complex<float>>& values);

}  // namespace qd::sound
