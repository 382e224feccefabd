#pragma once
#include "Content/Tool/Sound/Dsp.h"
#include <complex>

namespace qd::sound {

// Numbers that describe how a sound is heard. `Loudness` is the loudness of the whole sound by the standard EBU R128.
// `Loudest` is the loudness of its loudest 400 ms.
struct Measures {
    double Seconds = 0, Loudness = -99, Loudest = -99, Range = 0, TruePeak = -99;
    double Wait = 0;    // silence at the beginning, ms
    double Attack = 0;  // time from the end of that silence to the full volume, ms
    double Offset = 0;  // the mean of the samples, decibels
    double End = -99;   // loudness of the last 5 ms, compared with the loudest moment, decibels
    // How well the end of a loop fits its beginning: the step between them, divided by the sharpest steps nearby. Above
    // 1.5, people hear a click.
    double Seam = 0;
    double SeamStep = 0;  // how much louder the loop's beginning is than its end, decibels
    double Centre = 0;    // the mean frequency, Hertz
    double Sharp = 0;     // share of the energy between 2.5 and 5 kHz, which is tiring to hear
    // how much loudness is lost on a small loudspeaker, which plays nothing below 250 Hz
    double LossOnSmallSpeaker = 0;
    // By how many decibels the sound changes above 250 Hz when left and right are added. 0 means that both sides are
    // equal, -3 that they have nothing in common.
    double Mono = 0;
    // Loudness of ten octaves from 31 Hz to 16 kHz, compared with the loudest octave, decibels.
    std::vector<double> Bands;
    std::vector<double> Fingerprint;  // the volume of 10 octaves at 12 moments, to find similar sounds
};
enum class Kind { ONCE, LOOP };
Measures Measure(const Stereo& sound, Kind kind);
double Difference(const Measures& one, const Measures& other);

double Loudest(const Stereo& sound, bool loops);
double Loudness(const Stereo& sound, bool loops, double* range = nullptr);
// Other tracks may drown out a melody. Returns the part of its playing time in which the melody can be heard, in
// percent. It counts as heard while it is louder than all other tracks together in at least two narrow ranges of
// frequencies.
double ShareHeard(const Stereo& melody, const Stereo& all);
// Computes the Fourier transform. The number of values must be a power of two.
void Transform(std::vector<std::complex<float>>& values);

}  // namespace qd::sound
