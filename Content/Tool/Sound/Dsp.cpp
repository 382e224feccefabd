/*
 * Makes and changes stereo sound in memory, and turns it into WAV or Vorbis bytes and back. Texts
 * are first read into numbers, notes and curves; the effects then work on `Stereo`, whose two
 * sides must have the same length. Reverb and Echo return just the reflections as a new sound,
 * which can be mixed in with Add, while Shelf, CutBelow, Widen and Limit change the sound in
 * place. Effects with a memory go through Run, so that a loop's end carries over into its
 * beginning. Limit relies on TruePeaks and belongs after the other changes, since they can raise
 * the peaks again.
 */
#include "Content/Tool/Sound/Dsp.h"
#include <algorithm>
#include <array>
#include <cstring>
#include <map>
#include <stdexcept>
#include <vorbis/vorbisenc.h>
#include <vorbis/vorbisfile.h>

namespace qd::sound {

void Stereo::Scale(float by) {
    for (auto* side : {&Left, &Right})
        for (float& value : *side) value *= by;
}

// Without `wraps`, the sound grows by silence until `other` fits in behind `at`. With it, the
// length stays, and what passes the end goes on at the beginning: in a sound of 100 frames, 30
// frames added at 90 fill 90 to 99 and then 0 to 19. A wrapping sound needs at least one frame,
// since `at` is divided by its length.
void Stereo::Add(const Stereo& other, size_t at, float strength, bool wraps) {
    if (!wraps && Size() < at + other.Size()) Resize(at + other.Size());
    for (size_t i = 0, place = wraps ? at % Size() : at; i < other.Size(); ++i, ++place) {
        if (place == Size()) place = 0;
        Left[place] += other.Left[i] * strength;
        Right[place] += other.Right[i] * strength;
    }
}

std::vector<std::string> Split(std::string_view text, std::string_view marks) {
    std::vector<std::string> parts;
    size_t at = text.find_first_not_of(marks);
    while (at != std::string_view::npos) {
        // The last part may have no mark behind it. The search then gives `npos`, which is cut to
        // the text's length, and the next search finds nothing and ends the loop. Runs of several
        // marks are skipped as one, so no part is empty.
        const size_t end = std::min(text.find_first_of(marks, at), text.size());
        parts.emplace_back(text.substr(at, end - at));
        at = text.find_first_not_of(marks, end);
    }
    return parts;
}

int NoteNumber(std::string_view name) {
    // The place of a letter in this text is its number of half steps above c: "e" is at 4, "f" at
    // 5. The spaces keep the places of the notes between.
    static constexpr std::string_view LETTERS = "c d ef g a b";
    const size_t letter = name.empty() ? std::string_view::npos : LETTERS.find(name[0]);
    // A space would be found in LETTERS, too, so it has to be refused by itself.
    if (letter == std::string_view::npos || name[0] == ' ') return -1;
    int note = static_cast<int>(letter);
    size_t at = 1;
    // The first character is already used as the letter, so a "b" from here on lowers the note.
    // "bb5" gives 11 - 1 + 12 * 6 = 82.
    for (; at < name.size() && (name[at] == '#' || name[at] == 'b'); ++at) note += name[at] == '#' ? 1 : -1;
    // Exactly one digit must be left, so octaves go from 0 to 9, and neither "a" nor "a10" is a
    // note.
    if (at + 1 != name.size() || name[at] < '0' || name[at] > '9') return -1;
    return note + 12 * (name[at] - '0' + 1);
}

// Turns a number of 0 or more into a name: 61 is "c#" in octave 61 / 12 - 1 = 4. Numbers below 12
// get the octave -1, which NoteNumber can't read back.
std::string NoteName(int note) {
    static constexpr const char* NAMES[] = {"c", "c#", "d", "eb", "e", "f", "f#", "g", "g#", "a", "bb", "b"};
    return NAMES[note % 12] + std::to_string(note / 12 - 1);
}

double Number(std::string_view text) {
    if (const int note = NoteNumber(text); note >= 0) return NotePitch(note);
    size_t used = 0;
    const std::string copy(text);
    double value = 0;
    try {
        value = std::stod(copy, &used);
    } catch (const std::exception&) {
        // Texts that `stod` refuses end in the same error message as texts with something left
        // over.
        used = 0;
    }
    // An empty text has used 0 of 0 characters, so comparing the lengths alone would let it pass.
    // "2.5x" fails because 3 of its 4 characters were used.
    if (used == 0 || used != copy.size()) throw std::runtime_error("expected a number or a note, found '" + copy + "'");
    return value;
}

TimeCurve::TimeCurve(const Json& json, Shape form) {
    if (json.is_number()) {
        // A plain number becomes a single point, which At returns for any time.
        Points = {{0, json.get<float>()}};
        Form = form;
    } else Read(json.get<std::string>(), form);
}

void TimeCurve::Read(std::string_view text, Shape form) {
    Form = form;
    const auto parts = Split(text);
    for (size_t i = 0; i < parts.size(); ++i) {
        if (parts[i] == "/") {
            // The number must follow as a part of its own, with a space after the "/"; `at` throws
            // if there is none. Whatever comes after it is ignored.
            Release = static_cast<float>(Number(parts.at(i + 1)));
            break;
        }
        const size_t colon = parts[i].find(':');
        const bool timed = colon != std::string::npos;
        // A part without a colon is a value at time 0. Points stay in the order of the text, and
        // At counts on their times not going backwards.
        Points.push_back({timed ? static_cast<float>(Number(parts[i].substr(0, colon))) : 0,
            static_cast<float>(Number(parts[i].substr(timed ? colon + 1 : 0)))});
    }
}

// Finds the first point later than `seconds` and blends from the point before it. Before the first
// point and after the last one, the nearest value holds.
float TimeCurve::At(float seconds) const {
    if (Points.empty()) return 0;
    size_t next = 0;
    while (next < Points.size() && Points[next].Time <= seconds) ++next;
    if (next == 0) return Points.front().Value;
    if (next == Points.size()) return Points.back().Value;
    const Point &from = Points[next - 1], &to = Points[next];
    // `to` is later than `seconds` and `from` isn't, so this can't divide by zero. Of two points
    // at the same time, the second one counts once that time is reached, which makes a jump.
    const float done = (seconds - from.Time) / (to.Time - from.Time);
    // Pitch moves by equal ratios, as it is heard: halfway from 200 to 800 is 400, not 500. A
    // ratio needs values above zero; others take the straight line.
    if (Form == PITCH && from.Value > 0 && to.Value > 0) return from.Value * std::pow(to.Value / from.Value, done);
    // Falling loudness drops fast and then fades out. 0.98889 is 1 - exp(-4.5), so the curve
    // arrives exactly at the next value; halfway from 1 to 0 it is already near 0.095. Rising
    // loudness is straight.
    if (Form == LOUDNESS && to.Value < from.Value)
        return from.Value + (to.Value - from.Value) * (1 - std::exp(-4.5F * done)) / 0.98889F;
    return from.Value + (to.Value - from.Value) * done;
}

// Applies an effect to a sound. For a loop, the effect runs twice and the second result is kept: the echoes of the
// loop's end are then heard at its beginning.
template <typename STEP> static void Run(size_t frames, bool loops, STEP step) {
    // Without a loop, counting starts at the last pass, so there is just one. Nothing is reset
    // between passes: the filters and delays that `step` holds carry the end into the beginning.
    // For this, `step` must read input that it doesn't change, and must overwrite its output
    // rather than add to it.
    for (int pass = loops ? 0 : 1; pass < 2; ++pass)
        for (size_t i = 0; i < frames; ++i) step(i);
}

const Room& FindRoom(const std::string& name) {
    static const std::map<std::string, Room> ROOMS = {
        {"panel", {0.35, 7000, 0.35, 0.003}},  // a small room with hard walls, for sounds of the interface
        {"deck", {0.9, 5000, 0.7, 0.01}}, {"hall", {2.6, 4200, 1.3, 0.025}},  // for music
        {"space", {4.5, 2600, 2, 0.04}}};  // for background sounds and distant explosions
    // An unknown name throws. The map is static, so the returned reference stays valid.
    return ROOMS.at(name);
}

// Sends the sound through a short delay and six smearing stages into 16 delay lines that feed each
// other. What comes out of the lines is heard and, mixed anew, goes back in.
Stereo Reverb(const Stereo& in, const Room& room, bool loops) {
    constexpr int LINES = 16;
    // Lengths without a simple ratio keep the echoes of different lines from falling together,
    // which would sound like a ringing tone.
    static constexpr int LENGTHS[LINES] = {
        1103, 1249, 1361, 1481, 1607, 1733, 1867, 1999, 2129, 2267, 2381, 2521, 2659, 2789, 2927, 3067};
    static constexpr int SMEAR[6] = {149, 227, 353, 521, 797, 1187};
    std::array<std::vector<float>, LINES> lines;
    std::array<float, LINES> back{}, dark{}, values{};
    for (int i = 0; i < LINES; ++i) {
        lines[i].resize(static_cast<size_t>(LENGTHS[i] * room.Size) + 8);
        // Each trip through a line costs as many decibels as its length needs for a fall of 60
        // after `room.Seconds`. In "deck", the first line has 1103 * 0.7 + 8 = 780 frames, or
        // 0.01625 seconds, and loses 60 * 0.01625 / 0.9 = 1.08 decibels. So long and short lines
        // fade equally fast.
        back[i] = Strength(-60.0 * static_cast<double>(lines[i].size()) / RATE / room.Seconds);
    }
    std::array<std::vector<float>, 6> smear;
    for (int i = 0; i < 6; ++i) smear[i].resize(static_cast<size_t>(SMEAR[i] * std::min(room.Size, 1.3)));
    // The extra frame keeps the delay from being empty when `room.Before` is 0, since `tick` is
    // divided by its size.
    std::vector<float> before(Frames(room.Before) + 1);
    Filter floor;
    floor.Set(160, 0.7);
    const float damping = static_cast<float>(1 - std::exp(-TURN * room.Dark / RATE));
    // Room for the fading end, which a loop doesn't need because its second pass brings the end to
    // the beginning.
    const size_t frames = in.Size() + (loops ? 0 : Frames(room.Seconds * 0.9));
    Stereo out(frames);
    // Unlike `at`, this goes on counting in the second pass, so the places in the delay lines stay
    // in step.
    size_t tick = 0;
    Run(frames, loops, [&](size_t at) {
        floor.Step(at < in.Size() ? (in.Left[at] + in.Right[at]) * 0.5F : 0);
        const float aside = at < in.Size() ? (in.Left[at] - in.Right[at]) * 0.5F : 0;
        float& held = before[tick % before.size()];
        float value = held;
        held = floor.High;
        // Each stage returns all frequencies equally loud but spreads them in time, so that a
        // click becomes a dense cloud. The factor 0.6 must be the same in both places for this to
        // hold.
        for (auto& line : smear) {
            float& place = line[tick % line.size()];
            const float stored = place;
            place = value + stored * 0.6F;
            value = stored - place * 0.6F;
        }
        for (int i = 0; i < LINES; ++i) {
            const float read = lines[i][tick % lines[i].size()];
            // The darkening is inside the circle, so high frequencies lose a little more on every
            // trip and fade sooner than low ones.
            dark[i] += (read - dark[i]) * damping;
            values[i] = dark[i] * back[i];
        }
        // Even lines are heard on the left and odd ones on the right. A weaker share goes to the
        // other side, with changing signs so that the sides stay different.
        float left = 0, right = 0;
        for (int i = 0; i < LINES; ++i) {
            (i & 1 ? right : left) += values[i];
            (i & 1 ? left : right) += i & 2 ? values[i] * 0.3F : -values[i] * 0.3F;
        }
        // Sums and differences over widths of 1, 2, 4 and 8 mix every line into every other. This
        // makes the values 4 times as strong in energy terms, the root of 16, which the factor
        // 0.25 below takes back; a larger factor could make the reverberation grow without end.
        for (int width = 1; width < LINES; width *= 2)
            for (int i = 0; i < LINES; ++i)
                if (!(i & width)) {
                    const float a = values[i], b = values[i + width];
                    values[i] = a + b;
                    values[i + width] = a - b;
                }
        for (int i = 0; i < LINES; ++i)
            lines[i][tick % lines[i].size()] = values[i] * 0.25F + (i & 4 ? -value : value)
                + (i & 1 ? -aside : aside) * 0.5F;
        out.Left[at] = left * 0.35F;
        out.Right[at] = right * 0.35F;
        ++tick;
    });
    // Gives the reverberation as much energy as the sound itself has. The caller then chooses its loudness.
    const auto energy = [](const Stereo& sound) {
        // The tiny start keeps the division below from failing on silence.
        double sum = 1e-12;
        for (size_t i = 0; i < sound.Size(); ++i)
            sum += sound.Left[i] * sound.Left[i] + sound.Right[i] * sound.Right[i];
        return sum;
    };
    out.Scale(static_cast<float>(std::sqrt(energy(in) / energy(out))));
    return out;
}

// Returns the echoes without the sound itself. `seconds` must come to at least one frame, and
// `back` must be below 1, or the echoes wouldn't fade.
Stereo Echo(const Stereo& in, double seconds, double back, double dark, bool loops) {
    Stereo line(Frames(seconds));
    // Counts the echoes until they fall below 0.003 of the sound. With `back` at 0.5, that is
    // 8.38, cut to 8, plus 1: 9 echoes, for which the output gets room.
    const int turns = back > 0.01 ? static_cast<int>(std::log(0.003) / std::log(back)) + 1 : 1;
    Stereo out(in.Size() + (loops ? 0 : line.Size() * static_cast<size_t>(turns)));
    const float damping = static_cast<float>(1 - std::exp(-TURN * dark / RATE)), strength = static_cast<float>(back);
    float left = 0, right = 0;
    size_t tick = 0;
    Run(out.Size(), loops, [&](size_t at) {
        const size_t place = tick++ % line.Size();
        left += (line.Left[place] - left) * damping;
        right += (line.Right[place] - right) * damping;
        out.Left[at] = left;
        out.Right[at] = right;
        // The echo jumps between left and right.
        line.Left[place] = (at < in.Size() ? in.Left[at] : 0) + right * strength;
        // The right side goes in weaker. A sound in the middle would otherwise be the same in both
        // lines, and the jumping couldn't be heard.
        line.Right[place] = (at < in.Size() ? in.Right[at] * 0.6F : 0) + left * strength;
    });
    return out;
}

// Adds a share of the filtered part to the sound, so the other side of `pitch` stays nearly as it
// was. At 0 decibels the share is 0 and nothing changes.
void Shelf(Stereo& sound, double pitch, double decibels, bool above, bool loops) {
    for (auto* side : {&sound.Left, &sound.Right}) {
        Filter filter;
        filter.Set(pitch, 0.7);
        const float more = Strength(decibels) - 1;
        // The copy is needed because `side` is overwritten in the first pass, and a loop's second
        // pass must read the original again.
        Run(side->size(), loops, [&, copy = *side](size_t at) {
            filter.Step(copy[at]);
            (*side)[at] = copy[at] + more * (above ? filter.High : filter.Low);
        });
    }
}

void CutBelow(Stereo& sound, double pitch, bool loops) {
    for (auto* side : {&sound.Left, &sound.Right}) {
        Filter filter;
        filter.Set(pitch, 0.7);
        Run(side->size(), loops, [&, copy = *side](size_t at) {
            filter.Step(copy[at]);
            (*side)[at] = filter.High;
        });
    }
}

// Strengthens the difference between the sides. What the left gains the right loses, so their sum
// stays the same: with `by` at 1.5, a difference part of 0.2 moves each side by 0.1.
void Widen(Stereo& sound, double by, bool loops) {
    // Just the left side of this helper is used; the right one stays silent.
    Stereo aside(sound.Size());
    for (size_t i = 0; i < sound.Size(); ++i) aside.Left[i] = (sound.Left[i] - sound.Right[i]) * 0.5F;
    CutBelow(aside, 250, loops);
    const auto more = static_cast<float>(by - 1);
    for (size_t i = 0; i < sound.Size(); ++i) {
        sound.Left[i] += aside.Left[i] * more;
        sound.Right[i] -= aside.Left[i] * more;
    }
}

std::vector<float> TruePeaks(const std::vector<float>& side, bool loops) {
    constexpr int REACH = 8;
    static const auto TAPS = [] {
        std::array<std::array<float, REACH * 2>, 3> taps{};
        for (int part = 0; part < 3; ++part)
            for (int i = 0; i < REACH * 2; ++i) {
                // The distance from a point one, two or three quarters of the way to the next
                // sample. With `i` at 7, the current sample, and `part` at 0 it is -0.25. The
                // window falls to zero at 8 samples' distance.
                const double x = i - REACH + 1 - (part + 1) / 4.0,
                             window = 0.5 + 0.5 * std::cos(std::numbers::pi * x / REACH);
                taps[part][i] = static_cast<float>(
                    (std::abs(x) < 1e-9 ? 1 : std::sin(std::numbers::pi * x) / (std::numbers::pi * x)) * window);
            }
        return taps;
    }();
    const auto size = static_cast<int64_t>(side.size());
    std::vector<float> peaks(side.size());
    for (int64_t i = 0; i < size; ++i) {
        float most = std::abs(side[i]);
        for (const auto& taps : TAPS) {
            float sum = 0;
            for (int k = 0; k < REACH * 2; ++k) {
                int64_t at = i + k - REACH + 1;
                if (at < 0 || at >= size) {
                    if (!loops) continue;
                    // Adding the length once is enough as long as a loop has at least 7 samples.
                    at = (at + size) % size;
                }
                sum += side[at] * taps[k];
            }
            most = std::max(most, std::abs(sum));
        }
        peaks[i] = most;
    }
    return peaks;
}

// Works out the strength each frame may have, spreads it to the frames around and smooths it, so
// that the sound is turned down before a peak arrives. The sound must not be empty.
void Limit(Stereo& sound, double ceiling, bool loops) {
    const auto left = TruePeaks(sound.Left, loops), right = TruePeaks(sound.Right, loops);
    const auto size = static_cast<int64_t>(sound.Size()), reach = std::min<int64_t>(144, size / 4);
    // The margin of 0.1 decibels makes up for peaks between samples that TruePeaks estimates a
    // little too low.
    const float most = Strength(ceiling - 0.1);
    if (std::ranges::max(left) <= most && std::ranges::max(right) <= most) return;
    const auto place = [&](int64_t at) {
        return loops ? (at + 2 * size) % size : std::clamp<int64_t>(at, 0, size - 1);
    };
    std::vector<float> wanted(sound.Size()), least(sound.Size()), slow(sound.Size());
    for (int64_t i = 0; i < size; ++i) wanted[i] = std::min(1.0F, most / std::max({left[i], right[i], 1e-9F}));
    for (int64_t i = 0; i < size; ++i) {
        least[i] = 1;
        // If the frame before needed no change and the one newly in reach needs none, the result
        // is 1 again. This saves the search in quiet stretches.
        if (i > 0 && wanted[place(i + reach)] >= 1 && least[i - 1] >= 1) continue;
        for (int64_t k = -reach; k <= reach; ++k) least[i] = std::min(least[i], wanted[place(i + k)]);
    }
    // After a loud moment, the sound returns to its full volume slowly, since a fast change would sound rough.
    float level = 1;
    Run(sound.Size(), loops, [&](size_t at) {
        // The level falls at once but closes just 0.0006 of the gap to 1 with each frame, so about
        // a third of the gap is left after 35 milliseconds.
        level = std::min(least[at], level + (1 - level) * 0.0006F);
        slow[at] = level;
    });
    double sum = 0;
    for (int64_t k = -reach; k <= reach; ++k) sum += slow[place(k)];
    for (int64_t i = 0; i < size; ++i) {
        // The mean over `reach` frames to both sides turns sudden drops into slopes. It still
        // keeps the ceiling, because `least` has spread each peak's strength over the same
        // distance, so no value in the mean is above what the peak allows.
        const auto strength = static_cast<float>(sum / static_cast<double>(2 * reach + 1));
        sound.Left[i] *= strength;
        sound.Right[i] *= strength;
        // Moves the window by one frame instead of adding it all up again. The sum is a double so
        // that rounding errors stay small over a long sound.
        sum += slow[place(i + reach + 1)] - slow[place(i - reach)];
    }
}

std::string WriteWav(const Stereo& sound, bool mono) {
    std::string bytes;
    // Writes a number with the size of its type, so the types below decide the layout of the
    // header. The bytes go out in the machine's order, which must be little-endian for WAV.
    const auto append = [&](auto number) { bytes.append(reinterpret_cast<const char*>(&number), sizeof number); };
    const auto sides = static_cast<uint16_t>(mono ? 1 : 2);
    const auto size = static_cast<uint32_t>(sound.Size() * 2 * sides);
    bytes += "RIFF";
    // The 36 bytes are the rest of the header after this field.
    append(size + 36);
    bytes += "WAVEfmt ";
    append(uint32_t{16});
    append(uint16_t{1});
    append(sides);
    append(uint32_t{RATE});
    append(uint32_t{RATE} * 2 * sides);
    append(static_cast<uint16_t>(2 * sides));
    append(uint16_t{16});
    bytes += "data";
    append(size);
    Random noise(7);  // a little noise makes the quiet ends of sounds smooth
    const auto put = [&](float value) {
        // Two random numbers together give noise of up to one step, with small values more likely.
        // Exact zeros stay zero, so silence remains silent. Clamping comes before the conversion,
        // since a value too large for 16 bits would turn into a wrong one.
        append(static_cast<int16_t>(std::lround(std::clamp(
            value * 32767 + (value == 0 ? 0 : (noise.Around() + noise.Around()) * 0.5F), -32767.0F, 32767.0F))));
    };
    for (size_t i = 0; i < sound.Size(); ++i) {
        if (mono) {
            put((sound.Left[i] + sound.Right[i]) * 0.5F);
            continue;
        }
        put(sound.Left[i]);
        put(sound.Right[i]);
    }
    return bytes;
}

// Encodes in steps: the samples become blocks, the blocks packets, and the packets pages, which
// `save` appends to the file.
std::string WriteVorbis(const Stereo& sound, double quality) {
    std::string file;
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 2, RATE, static_cast<float>(quality)) != 0)
        throw std::runtime_error("the Vorbis encoder refuses");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);
    ogg_packet head, notes, books;
    vorbis_analysis_headerout(&state, &comment, &head, &notes, &books);
    // The three headers must come first and in this order. The flush below ends their page, so
    // that the audio starts on a new one.
    for (ogg_packet* packet : {&head, &notes, &books}) ogg_stream_packetin(&stream, packet);
    ogg_page page;
    const auto save = [&] {
        file.append(reinterpret_cast<char*>(page.header), static_cast<size_t>(page.header_len))
            .append(reinterpret_cast<char*>(page.body), static_cast<size_t>(page.body_len));
    };
    while (ogg_stream_flush(&stream, &page) != 0) save();
    constexpr size_t STEP = 4096;
    // The `<=` gives a sound of exactly 8192 frames a third turn with a count of 0, which tells
    // the encoder that the sound ends.
    for (size_t at = 0; at <= sound.Size(); at += STEP) {
        const size_t count = std::min(STEP, sound.Size() - at);
        if (count > 0) {
            float** room = vorbis_analysis_buffer(&state, static_cast<int>(count));
            std::memcpy(room[0], sound.Left.data() + at, count * sizeof(float));
            std::memcpy(room[1], sound.Right.data() + at, count * sizeof(float));
        }
        vorbis_analysis_wrote(&state, static_cast<int>(count));
        // A short last piece needs the end announced separately: 5000 frames are written as 4096,
        // 904 and 0.
        if (count > 0 && count < STEP) vorbis_analysis_wrote(&state, 0);
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet) != 0) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page) != 0) save();
            }
        }
        if (count < STEP) break;
    }
    while (ogg_stream_flush(&stream, &page) != 0) save();
    // The parts are freed in the reverse order of their use, as the block belongs to the state,
    // and the state to `info`.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}

Stereo ReadWav(const std::string& file) {
    // `number` gives just the type to read; its value is overwritten.
    const auto read = [&](size_t at, auto number) {
        if (at + sizeof number > file.size()) throw std::runtime_error("the WAV file is cut off");
        std::memcpy(&number, file.data() + at, sizeof number);
        return number;
    };
    size_t sides = 0;
    // Starts behind the 12 bytes of the file's head. A chunk has 8 bytes before its content, and
    // one more behind it if the length is odd: a length of 5 moves on by 14.
    for (size_t at = 12; at + 8 <= file.size(); at += 8 + read(at + 4, uint32_t{}) + (read(at + 4, uint32_t{}) & 1)) {
        if (file.compare(at, 4, "fmt ") == 0) {
            sides = read(at + 10, uint16_t{});
            if (read(at + 8, uint16_t{}) != 1 || read(at + 22, uint16_t{}) != 16 || read(at + 12, uint32_t{}) != RATE
                || sides < 1 || sides > 2)
                throw std::runtime_error("expected 16 bits, 48000 a second, one or two sides");
        } else if (file.compare(at, 4, "data") == 0 && sides > 0) {
            // The length in the file may be larger than what is there, so the rest of the file
            // limits it. "fmt " must have come first, as `sides` is needed here.
            Stereo sound(std::min<size_t>(read(at + 4, uint32_t{}), file.size() - at - 8) / 2 / sides);
            for (size_t i = 0; i < sound.Size(); ++i) {
                sound.Left[i] = static_cast<float>(read(at + 8 + i * sides * 2, int16_t{})) / 32767;
                // With one side, `sides - 1` is 0, and both sides get the same sample.
                sound.Right[i] = static_cast<float>(read(at + 8 + (i * sides + sides - 1) * 2, int16_t{})) / 32767;
            }
            return sound;
        }
    }
    throw std::runtime_error("no WAV file");
}

Stereo ReadVorbis(const std::string& file) {
    struct Source {
        const std::string& File;
        size_t At;
    } source{file, 0};

    // Hands out the next bytes of the string and returns 0 at its end. Without a function for
    // seeking, the library reads straight from beginning to end.
    const ov_callbacks calls = {[](void* to, size_t size, size_t count, void* from) {
                                    auto& source = *static_cast<Source*>(from);
                                    const size_t bytes = std::min(size * count, source.File.size() - source.At);
                                    std::memcpy(to, source.File.data() + source.At, bytes);
                                    source.At += bytes;
                                    return bytes / size;
                                },
        nullptr, nullptr, nullptr};
    OggVorbis_File vorbis;
    if (ov_open_callbacks(&source, &vorbis, nullptr, 0, calls) != 0) throw std::runtime_error("no Vorbis file");
    Stereo sound;
    float** sides = nullptr;
    int part = 0;
    for (long count; (count = ov_read_float(&vorbis, &sides, 4096, &part)) > 0;) {
        // The samples belong to the library and are replaced by the next read, so they are copied
        // now.
        sound.Left.insert(sound.Left.end(), sides[0], sides[0] + count);
        sound.Right.insert(sound.Right.end(), sides[1], sides[1] + count);
    }
    ov_clear(&vorbis);
    return sound;
}

}  // namespace qd::sound
