/*
 * Describes a sound by numbers: how loud it seems, how quickly it begins, how its energy is spread
 * over the frequencies, and whether a loop's seam stands out. For loudness, WeightedEnergies
 * measures tenths of a second, Windows joins them and GatedMean leaves out the quiet ones. For
 * frequencies, Spectrum prepares a piece of the sound for Transform, and Octaves sums up the
 * result. Measure uses both paths, and Difference compares the fingerprints it makes. A sound
 * needs at least one frame, and a loop at least a tenth of a second.
 */
#include "Content/Tool/Sound/Measure.h"
#include <algorithm>
#include <numeric>

namespace qd::sound {

// Returns the energy of each tenth of a second. Frequencies are weighted by how well people hear them.
static std::vector<double> WeightedEnergies(const Stereo& sound, bool loops) {
    struct Stage {
        double B0, B1, B2, A1, A2;
    };

    // The factors shift with the samples per second, so they must be worked out again if RATE
    // changes.
    static constexpr Stage STAGES[2] = {
        {1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585},
        {1.0, -2.0, 1.0, -1.99004745483398, 0.99007225036621}};
    // A loop counts whole tenths only. Other sounds are rounded up and get six silent tenths more,
    // in which the filters can fade out.
    const size_t part = RATE / 10, parts = loops ? sound.Size() / part : (sound.Size() + part - 1) / part + 6;
    std::vector<double> sums(parts);
    for (const auto* side : {&sound.Left, &sound.Right}) {
        double held[2][2] = {};
        // The filters first run over up to one second of the loop's end without being measured, so
        // that they are in the state they would have while it repeats.
        const size_t before = loops ? std::min<size_t>(side->size(), RATE) : 0;
        for (size_t i = 0; i < before + parts * part; ++i) {
            const size_t at = i < before ? side->size() - before + i : i - before;
            double value = at < side->size() ? (*side)[at] : 0;
            for (int s = 0; s < 2; ++s) {
                const Stage& stage = STAGES[s];
                const double out = stage.B0 * value + held[s][0];
                // The order matters: this needs the second held value from the sample before,
                // which the next line replaces.
                held[s][0] = stage.B1 * value - stage.A1 * out + held[s][1];
                held[s][1] = stage.B2 * value - stage.A2 * out;
                value = out;
            }
            if (i >= before) sums[(i - before) / part] += value * value / part;
        }
    }
    return sums;
}

// Returns the loudness of `width` tenths for each position. A loop's windows look forward and
// wrap; the others look back, and tenths before the beginning count as silence. A single tenth of
// energy 0.04 in a window of 4 gives 0.04 / 4 = 0.01, or -20.691.
static std::vector<double> Windows(const std::vector<double>& sums, size_t width, bool loops) {
    std::vector<double> means;
    for (size_t i = 0; i < sums.size(); ++i) {
        double sum = 0;
        for (size_t k = 0; k < width; ++k) {
            if (loops) sum += sums[(i + k) % sums.size()];
            else if (i >= k) sum += sums[i - k];
        }
        means.push_back(-0.691 + 10 * std::log10(std::max(sum / static_cast<double>(width), 1e-12)));
    }
    return means;
}

double Loudest(const Stereo& sound, bool loops) {
    return std::ranges::max(Windows(WeightedEnergies(sound, loops), 4, loops));
}

// Decibels can't be averaged directly, so they are turned back into energies first: -20 and -30
// give -22.6, not -25. If no window is above `floor`, the result is -99.
static double GatedMean(const std::vector<double>& windows, double floor) {
    double sum = 0;
    int count = 0;
    for (double window : windows)
        if (window > floor) {
            sum += std::pow(10, (window + 0.691) / 10);
            ++count;
        }
    return count ? -0.691 + 10 * std::log10(sum / count) : -99;
}

double Loudness(const Stereo& sound, bool loops, double* range) {
    const auto sums = WeightedEnergies(sound, loops);
    const auto windows = Windows(sums, 4, loops);
    if (range) {
        auto slow = Windows(sums, 30, loops);
        // The range is taken from windows of three seconds. Those more than 20 below the mean are
        // dropped, so that pauses don't widen it; then the lowest tenth and the highest twentieth
        // are left out as well.
        const double floor = std::max(-70.0, GatedMean(slow, -70) - 20);
        std::erase_if(slow, [&](double value) { return value < floor; });
        std::ranges::sort(slow);
        *range = slow.empty() ? 0 : slow[slow.size() * 95 / 100] - slow[slow.size() / 10];
    }
    // The first mean leaves out near silence, and the second also everything 10 or more below the
    // first: with a first mean of -20, just windows above -30 count.
    return GatedMean(windows, std::max(-70.0, GatedMean(windows, -70) - 10));
}

// A fast Fourier transform in place. The number of values must be a power of two, and the result
// isn't scaled.
void Transform(std::vector<std::complex<float>>& values) {
    const size_t size = values.size();
    // Sorts the values by their reversed bits: of 8 values, 1 (001) changes places with 4 (100).
    // `j` counts upwards from the highest bit, and `i < j` keeps a pair from being swapped twice.
    for (size_t i = 1, j = 0; i < size; ++i) {
        size_t bit = size >> 1;
        for (; j & bit; bit >>= 1) j ^= bit;
        j ^= bit;
        if (i < j) std::swap(values[i], values[j]);
    }
    for (size_t length = 2; length <= size; length *= 2) {
        // Doubles are used here because `factor` is multiplied again and again, and its errors
        // would add up.
        const std::complex<double> turn = std::polar(1.0, -TURN / static_cast<double>(length));
        for (size_t i = 0; i < size; i += length) {
            std::complex<double> factor = 1;
            for (size_t k = 0; k < length / 2; ++k, factor *= turn) {
                const auto even = values[i + k], odd = values[i + k + length / 2] * std::complex<float>(factor);
                values[i + k] = even + odd;
                values[i + k + length / 2] = even - odd;
            }
        }
    }
}

// Returns the energy of each frequency around the sample `middle`.
static std::vector<double> Spectrum(const Stereo& sound, int64_t middle, size_t size) {
    std::vector<std::complex<float>> values(size);
    for (size_t i = 0; i < size; ++i) {
        const int64_t at = middle - static_cast<int64_t>(size / 2) + static_cast<int64_t>(i);
        // Whatever lies outside the sound counts as silence, for loops too.
        if (at < 0 || at >= static_cast<int64_t>(sound.Size())) continue;
        const auto window = static_cast<float>(
            0.5 - 0.5 * std::cos(TURN * (static_cast<double>(i) + 0.5) / static_cast<double>(size)));
        // Both channels are transformed at once, as the real and the imaginary part.
        values[i] = {sound.Left[at] * window, sound.Right[at] * window};
    }
    Transform(values);
    std::vector<double> energies(size / 2);
    // A frequency and its mirror image hold both channels mixed. In the sum of their energies the
    // mixed terms cancel, and half of it is the energy of left plus right. The entry 0, the
    // constant part, stays 0.
    for (size_t i = 1; i < size / 2; ++i) energies[i] = (std::norm(values[i]) + std::norm(values[size - i])) / 2;
    return energies;
}

static std::vector<double> Octaves(const std::vector<double>& energies) {
    std::vector<double> bands(10);
    for (size_t i = 1; i < energies.size(); ++i) {
        const double pitch = static_cast<double>(i) * RATE / (2.0 * static_cast<double>(energies.size()));
        // Rounds to the nearest octave above 31.25 Hz: 1000 / 31.25 = 32, so 1000 Hz is in band 5.
        // Frequencies below about 22 Hz fall out.
        const int band = static_cast<int>(std::floor(std::log2(pitch / 31.25) + 0.5));
        if (band >= 0 && band < 10) bands[static_cast<size_t>(band)] += energies[i];
    }
    return bands;
}

Measures Measure(const Stereo& sound, Kind kind) {
    const bool loops = kind == Kind::LOOP;
    const auto size = static_cast<int64_t>(sound.Size());
    Measures result;
    result.Seconds = static_cast<double>(size) / RATE;
    result.Loudness = Loudness(sound, loops, &result.Range);
    result.Loudest = Loudest(sound, loops);
    Stereo small = sound;
    // The same sound without its bass, as a small speaker would play it. It is used again for
    // `Mono` below.
    CutBelow(small, 250, loops);
    result.LossOnSmallSpeaker = result.Loudest - Loudest(small, loops);
    result.TruePeak = Decibels(
        std::max(std::ranges::max(TruePeaks(sound.Left, loops)), std::ranges::max(TruePeaks(sound.Right, loops))));
    result.Offset = Decibels(std::abs(std::reduce(sound.Left.begin(), sound.Left.end(), 0.0)
                                 + std::reduce(sound.Right.begin(), sound.Right.end(), 0.0))
        / 2 / static_cast<double>(size));

    std::vector<double> loud;  // the volume at each millisecond, measured over three milliseconds
    for (int64_t at = 0; at < size; at += RATE / 1000) {
        double sum = 0;
        for (int64_t i = std::max<int64_t>(at - 48, 0); i < std::min(at + 96, size); ++i)
            sum += sound.Left[i] * sound.Left[i] + sound.Right[i] * sound.Right[i];
        // 288 is 144 frames times two sides. It stays the same at the edges, where frames are
        // missing and so count as silence.
        loud.push_back(std::sqrt(sum / 288));
    }
    const double most = std::ranges::max(loud);
    // Both searches end at the latest at the loudest millisecond. As each entry is one
    // millisecond, the positions are already times.
    size_t heard = 0, full = 0;
    while (loud[heard] < most * 0.05) ++heard;
    while (loud[full] < most * 0.7) ++full;
    result.Wait = static_cast<double>(heard);
    result.Attack = static_cast<double>(full - heard);
    double last = 0;
    for (int64_t i = std::max<int64_t>(size - 240, 0); i < size; ++i)
        last += sound.Left[i] * sound.Left[i] + sound.Right[i] * sound.Right[i];
    // The last 5 milliseconds, 240 frames of two sides, against the loudest moment. A value near 0
    // means that the sound stops while still loud.
    result.End = Decibels(std::sqrt(last / 480) / std::max(most, 1e-9));

    if (loops) {  // a sudden step from the loop's end to its beginning is heard as a click
        // How sharply the wave bends at a sample: for a straight line it is 0, for a sudden step
        // large.
        const auto bend = [&](int64_t at) {
            const auto value = [&](int64_t k) {
                k = (k + size) % size;
                return std::pair(sound.Left[k], sound.Right[k]);
            };
            const auto before = value(at - 1), now = value(at), after = value(at + 1);
            return std::max(std::abs(after.first - 2 * now.first + before.first),
                std::abs(after.second - 2 * now.second + before.second));
        };
        std::vector<float> others;
        for (int64_t at = 3; at < RATE / 10; ++at) {
            others.push_back(bend(at));
            others.push_back(bend(-at));
        }
        std::ranges::sort(others);
        // Compares the bends that touch the seam with nearly the strongest ones around it, so a
        // rough sound may have a rougher seam. About 1 means that the seam doesn't stand out.
        result.Seam = std::max({bend(-1), bend(0), bend(1)}) / std::max(others[others.size() * 99 / 100], 1e-6F);
        const auto sums = WeightedEnergies(sound, true);
        // Up to 1.5 seconds on each side. With fewer than four tenths the width is 0, and the step
        // comes out as 0 decibels.
        const size_t width = std::min<size_t>(15, sums.size() / 4);
        const double after = std::reduce(sums.begin(), sums.begin() + static_cast<int64_t>(width)),
                     before = std::reduce(sums.end() - static_cast<int64_t>(width), sums.end());
        result.SeamStep = 10 * std::log10(std::max(after, 1e-9) / std::max(before, 1e-9));
    }

    constexpr size_t WIDTH = 4096;
    std::vector<double> all(WIDTH / 2);
    // The pieces overlap by half, because each is faded at its edges and would otherwise miss what
    // lies there.
    for (int64_t at = 0; at < size + static_cast<int64_t>(WIDTH) / 2; at += WIDTH / 2) {
        const auto energies = Spectrum(sound, at, WIDTH);
        for (size_t i = 0; i < all.size(); ++i) all[i] += energies[i];
    }
    double sum = 0, weighted = 0, sharp = 0;
    for (size_t i = 1; i < all.size(); ++i) {
        const double pitch = static_cast<double>(i) * RATE / WIDTH;
        sum += all[i];
        weighted += all[i] * std::log2(pitch);
        if (pitch > 2500 && pitch < 5000) sharp += all[i];
    }
    // The mean is taken over octaves, not over Hz: equal energies at 500 and 2000 Hz have their
    // centre at 1000.
    result.Centre = std::pow(2, weighted / sum);
    result.Sharp = sharp / sum;
    result.Bands = Octaves(all);
    const double top = std::ranges::max(result.Bands);
    for (double& band : result.Bands) band = 10 * std::log10(std::max(band / top, 1e-9));
    double both = 0, apart = 0;
    for (int64_t i = 0; i < size; ++i) {
        both += std::pow((small.Left[i] + small.Right[i]) * 0.5, 2);
        apart += (small.Left[i] * small.Left[i] + small.Right[i] * small.Right[i]) * 0.5;
    }
    // Compares the mix of both sides with their average energy. Equal sides give 0 decibels,
    // opposite ones cancel out and give -90.
    result.Mono = 10 * std::log10(std::max(both / std::max(apart, 1e-12), 1e-9));

    // Describes the sound at 12 moments. Most of them are near the beginning, by which people recognise a sound.
    for (int moment = 0; moment < 12; ++moment) {
        // For a sound of two seconds or more, moment 1 is at 0.04 seconds, moment 6 at 0.66 and
        // moment 11 at 1.74. Shorter sounds spread the moments over their own length.
        const auto at = static_cast<int64_t>(
            std::pow(moment / 12.0, 1.6) * std::min<double>(static_cast<double>(size), RATE * 2.0));
        const auto bands = Octaves(Spectrum(sound, at + 256, 1024));
        // The floor of -40 keeps differences between nearly silent bands from counting. There are
        // 12 * 10 values for any sound, so two fingerprints fit together.
        for (double band : bands) result.Fingerprint.push_back(std::max(10 * std::log10(band + 1e-9), -40.0));
    }
    return result;
}

// Returns the percentage of moments at which the melody stands out from `all`. Both must start at
// the same time.
double ShareHeard(const Stereo& melody, const Stereo& all) {
    constexpr size_t WIDTH = 4096;
    int sounding = 0, heard = 0;
    double top = 0;
    std::vector<std::pair<double, int>> moments;
    for (size_t at = 0; at < all.Size(); at += WIDTH) {
        const auto own = Spectrum(melody, static_cast<int64_t>(at), WIDTH),
                   both = Spectrum(all, static_cast<int64_t>(at), WIDTH);
        int stronger = 0;
        double sum = 0;
        // Goes through bands of a third of an octave. Each starts one entry after the end of the
        // one before, so none is counted twice: the band from 200 Hz takes the entries 18 to 21.
        for (double low = 200; low < 6000; low *= std::cbrt(2.0)) {
            double mine = 0, whole = 0;
            for (auto i = static_cast<size_t>(low * WIDTH / RATE) + 1;
                i <= static_cast<size_t>(low * std::cbrt(2.0) * WIDTH / RATE); ++i) {
                mine += own[i];
                whole += both[i];
            }
            sum += mine;
            if (mine > whole * 0.5) ++stronger;
        }
        moments.emplace_back(sum, stronger);
        top = std::max(top, sum);
    }
    // This needs a second loop, as the strongest moment is known only now. Moments below 3% of it
    // count as pauses, and two bands must be led by the melody for it to be heard.
    for (const auto& [strength, stronger] : moments)
        if (strength > top * 0.03) {
            ++sounding;
            heard += stronger >= 2 ? 1 : 0;
        }
    return 100.0 * heard / std::max(sounding, 1);
}

// Adds the typical distance of the fingerprints in decibels and 6 for each doubling of the length:
// the same fingerprint at one and at two seconds gives 6. Both lengths must be above zero.
double Difference(const Measures& one, const Measures& other) {
    double sum = 0;
    for (size_t i = 0; i < one.Fingerprint.size(); ++i) sum += std::pow(one.Fingerprint[i] - other.Fingerprint[i], 2);
    return std::sqrt(sum / static_cast<double>(one.Fingerprint.size()))
        + 6 * std::abs(std::log2(one.Seconds / other.Seconds));
}

}  // namespace qd::sound
