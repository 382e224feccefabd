/*
 * Judges a score in a single pass from top to bottom and returns the faults, while the report
 * collects every measured value. It first gathers the notes of all tracks but drums, to measure
 * the key and the clashes between them, then follows each melody note by note against the chords
 * and the bass, and finally compares bars and sections. The small functions at the top serve all
 * these parts: `demand` judges a value, `limits` looks up its bounds and `chordAt` finds the
 * harmony at a time.
 */
#include "Content/Tool/Sound/Score.h"
#include <algorithm>
#include <set>

namespace qd::sound {

// The rules of the craft, on the notes themselves. A piece names its melodies, its bass and its key.
std::vector<std::string> CheckCraft(const Score& score, const Json& rules, std::string& report) {
    std::vector<std::string> faults;
    // Shared by `demand` and the line about the sections; each appends it to the report before it
    // is filled again.
    char text[200];
    const auto demand = [&](const char* what, double value, double least, double most) {
        std::snprintf(text, sizeof text, "  %-52s %7.2f   (%g to %g)%s\n", what, value, least, most,
            value < least || value > most ? "  <<<" : "");
        report += text;
        if (value < least || value > most) faults.push_back(std::string(what) + " " + std::to_string(value));
    };
    // Callers use just one half of the pair, and the default they pass for the other half has no
    // effect: in limits("variety", 70, 0).first the 0 is never read.
    const auto limits = [&](const char* name, double least, double most) {
        return rules.contains(name) ? std::pair(rules[name][0].get<double>(), rules[name][1].get<double>())
                                    : std::pair(least, most);
    };
    // The chords have to be in order of time, and there must be at least one. With chords from 0
    // to 4 and from 4 to 8, beat 4 belongs to the second; beat 9 falls back to the last.
    const auto chordAt = [&](double at) -> const Chord& {
        for (const Chord& chord : score.Chords)
            if (at < chord.At + chord.Length - 1e-6) return chord;
        return score.Chords.back();
    };

    const int home = NoteNumber(score.Words.at("key").get<std::string>() + "4") % 12;
    static const std::set<int> MINOR = {0, 2, 3, 5, 7, 8, 10};
    double inKey = 0, all = 0, crowded = 0, harsh = 0, low = 0;
    std::map<std::string, double> rubs;

    struct Sounding {
        double At, End;
        int Pitch;
        size_t Track;
    };

    // One loop feeds two measurements: the key is judged by the written pitch, the clashes by the
    // pitch with the shift. A note written as 60 with a shift of -12 enters the list as 48.
    std::vector<Sounding> sounding;
    for (size_t t = 0; t < score.Tracks.size(); ++t) {
        if (score.Tracks[t].Words.value("drum", false)) continue;
        const int shift = score.Tracks[t].Words.value("shift", 0);
        for (const Note& note : score.Tracks[t].Notes) {
            all += note.Length;
            if (MINOR.contains((note.Pitch - home + 120) % 12)) inKey += note.Length;
            sounding.push_back({note.At, note.At + note.Length, note.Pitch + shift, t});
        }
    }
    demand("notes in the key, %", 100 * inKey / all, limits("key", 90, 100).first, 100);
    // Sorted by start, each pair is met once, and the search for partners of a note can end as
    // soon as one starts at or after its end.
    std::ranges::sort(sounding, {}, &Sounding::At);
    for (size_t i = 0; i < sounding.size(); ++i)
        for (size_t k = i + 1; k < sounding.size() && sounding[k].At < sounding[i].End; ++k) {
            const double both = std::min(sounding[i].End, sounding[k].End) - sounding[k].At;
            const int width = std::abs(sounding[i].Pitch - sounding[k].Pitch);
            if (both < 0.5) continue;  // passing notes may rub
            if (width == 1 || width == 13) {
                harsh += both;
                // Clashes of the same two tracks in the same bar add up under one name. The track
                // whose note starts first is named first, so a pair can also appear the other way
                // round.
                rubs[score.Tracks[sounding[i].Track].Name + "/" + score.Tracks[sounding[k].Track].Name + " bar "
                    + std::to_string(static_cast<int>(sounding[k].At / score.Bar) + 1)] += both;
            }
            // The width above 0 leaves out doubled notes. A half step this low counts here as well
            // as in `harsh`.
            if (std::max(sounding[i].Pitch, sounding[k].Pitch) < 50 && width > 0 && width < 5) low += both;
        }
    crowded = low / score.Beats;
    demand("half steps that rub for long, % of time", 100 * harsh / score.Beats, 0, limits("rub", 0, 6).second);
    for (const auto& [where, beats] : rubs)
        report += "    " + where + ": " + std::to_string(beats).substr(0, 3) + " beats\n";
    demand("narrow intervals below d3, % of time", 100 * crowded, 0, 4);

    const Track* bass = score.Find(score.Words.at("bass").get<std::string>());
    std::set<std::string> rhythms, bars, tunes;
    int barCount = 0, tuneBars = 0;
    double sung = 0;
    for (const auto& name : score.Words.at("melodies")) {
        const Track* track = score.Find(name.get<std::string>());
        if (!track) {
            faults.push_back("there is no melody \"" + name.get<std::string>() + "\"");
            continue;
        }
        const auto& notes = track->Notes;
        if (notes.empty()) continue;
        std::string places;
        // The extremes start at the wrong ends of 0 to 127, so that the first note replaces both.
        int leaps = 0, wild = 0, strong = 0, good = 0, loose = 0, steps = 0, parallels = 0, lowest = 127, highest = 0;
        for (size_t i = 0; i < notes.size(); ++i) {
            const Note& note = notes[i];
            lowest = std::min(lowest, note.Pitch);
            highest = std::max(highest, note.Pitch);
            sung += note.Length;
            const bool joined = i + 1 < notes.size() && notes[i + 1].At - note.At - note.Length < 0.6;
            // A move of 0 stands for a repeated note as well as for the end of a phrase, so
            // `joined` is still needed to count the steps.
            const int move = joined ? notes[i + 1].Pitch - note.Pitch : 0;
            const auto& chord = chordAt(note.At);
            const bool fits = std::ranges::find(chord.Tones, note.Pitch % 12) != chord.Tones.end();
            // Measured from the start of the bar, so that bars with an odd number of beats also
            // begin on a strong beat: with three beats, a note at 9 gives 0.
            const double inBar = std::fmod(note.At, score.Bar);
            if (std::abs(std::fmod(inBar, 2)) < 0.01) {
                ++strong;
                good += fits ? 1 : 0;
            }
            if (!fits && joined && std::abs(move) > 2) ++loose;
            if (joined) {
                ++steps;
                if (std::abs(move) > 5) {
                    ++leaps;
                    // The bounds test has to come first, since the last joined pair has no third
                    // note. 67, 60, 53 moves by -7 twice; the product 49 is positive, so it
                    // counts.
                    if (i + 2 < notes.size() && std::abs(notes[i + 2].Pitch - notes[i + 1].Pitch) > 5
                        && (notes[i + 2].Pitch - notes[i + 1].Pitch) * move > 0)
                        ++wild;
                }
            }
            if (joined && move != 0 && bass) {  // fifths and octaves in parallel with the bass
                const auto low = [&](double at) {
                    int pitch = -1;
                    for (const Note& other : bass->Notes) {
                        // Relies on bass notes sorted by start. If several sound at once, the one
                        // that started last wins.
                        if (other.At > at + 0.01) break;
                        if (other.At + other.Length > at + 0.01) pitch = other.Pitch;
                    }
                    return pitch;
                };
                const int before = low(note.At), after = low(notes[i + 1].At);
                // A rest in the bass gives -1 and fails the first two tests. Otherwise the bass
                // must reach a different note name by fewer than 8 half steps, in the direction of
                // the melody.
                if (before > 0 && after > 0 && before % 12 != after % 12 && (after - before) * move > 0
                    && std::abs(after - before) < 8) {
                    // Bass 43 to 45 under melody 67 to 69 gives 144 % 12 = 0 twice, so these are
                    // parallel octaves. The 120 keeps the value positive if the melody dips below
                    // the bass.
                    const int one = (note.Pitch - before + 120) % 12, two = (notes[i + 1].Pitch - after + 120) % 12;
                    if (one == two && (one == 0 || one == 7)) {
                        ++parallels;
                        places += " " + std::to_string(static_cast<int>(notes[i + 1].At / score.Bar) + 1);
                    }
                }
            }
        }
        report += "  melody '" + track->Name + "': " + std::to_string(notes.size()) + " notes, " + NoteName(lowest)
            + " to " + NoteName(highest) + "\n";
        demand("  range, half steps", highest - lowest, 7, limits("range", 0, 22).second);
        demand("  leaps over a fourth, %", 100.0 * leaps / std::max(steps, 1), 3, limits("leaps", 0, 30).second);
        demand("  two such leaps the same way", wild, 0, 0);
        demand("  chord tones on strong beats, %", 100.0 * good / std::max(strong, 1), 70, 100);
        // Shares of foreign notes and parallels refer to all notes of the melody, while leaps
        // refer only to joined steps.
        demand("  foreign notes left by a leap, %", 100.0 * loose / static_cast<double>(notes.size()), 0, 6);
        demand("  fifths and octaves parallel to the bass, %", 100.0 * parallels / static_cast<double>(notes.size()), 0,
            4);
        if (parallels > 0) report += "    in bars" + places + "\n";
    }
    // The margin keeps rounding in the sum from adding an empty bar at the end.
    for (double at = 0; at < score.Beats - 0.01; at += score.Bar) {
        std::string rhythm, tune, whole;
        for (const Track& track : score.Tracks) {
            bool isMelody = false;
            for (const auto& name : score.Words.at("melodies")) isMelody |= name == track.Name;
            for (const Note& note : track.Notes) {
                // Both borders are moved forward by 0.01, so a note played slightly early belongs
                // to the bar it leads into, and to no other.
                if (note.At < at - 0.01 || note.At >= at + score.Bar - 0.01) continue;
                // In a bar that starts at 8, pitch 64 at 9.5 has the place 18 and the sign "64@18
                // ". The space keeps neighbouring numbers apart.
                const std::string place = std::to_string(std::lround((note.At - at) * 12)) + " ",
                                  sign = std::to_string(note.Pitch) + "@" + place;
                whole += track.Name + sign;
                if (isMelody) {
                    rhythm += place;
                    tune += sign;
                }
            }
        }
        ++barCount;
        // Drums are part of this text, so a new drum pattern alone makes a bar different. Silent
        // bars all give the same empty text.
        bars.insert(whole);
        if (!tune.empty()) {
            ++tuneBars;
            tunes.insert(tune);
            rhythms.insert(rhythm);
        }
    }
    // With 11 different texts in 16 bars this is 68.75 %, just under the default of 70.
    demand("bars that differ from all others, %", 100.0 * static_cast<double>(bars.size()) / barCount,
        limits("variety", 70, 0).first, 100);
    demand("melody bars that differ, %", 100.0 * static_cast<double>(tunes.size()) / std::max(tuneBars, 1), 35, 95);
    demand("rhythms of the melody", static_cast<double>(rhythms.size()), 5, 30);
    demand("bars with a melody, %", 100.0 * tuneBars / barCount, 45, 92);

    report += "  sections (notes a bar, tracks):";
    double least = 1e9, most = 0, peakAt = 0;
    for (const Section& section : score.Sections) {
        double count = 0;
        int active = 0;
        for (const Track& track : score.Tracks) {
            const auto here = std::ranges::count_if(track.Notes, [&](const Note& note) {
                return note.At >= section.At - 0.01 && note.At < section.At + section.Length - 0.01;
            });
            count += static_cast<double>(here);
            active += here > 0 ? 1 : 0;
        }
        count /= section.Length / score.Bar;
        std::snprintf(text, sizeof text, " %s %.1f, %d;", section.Name.c_str(), count, active);
        report += text;
        // The thinnest section is tracked separately from the fullest, because the first section
        // is usually a candidate for both.
        least = std::min(least, count);
        if (count > most) {
            most = count;
            peakAt = (section.At + section.Length / 2) / score.Beats;
        }
    }
    report += "\n";
    // Sections with 8 and 20 notes a bar give 2.5, which passes; a piece equally full throughout
    // gives 1 and fails.
    demand("fullest section over the thinnest", most / least, 1.4, 8);
    demand("where the fullest section lies, % of the piece", 100 * peakAt, 45, 92);
    return faults;
}

}  // namespace qd::sound
