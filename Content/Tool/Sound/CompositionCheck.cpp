/*
 * Measures a score and judges the results: CheckComposition builds one checker, runs its five
 * checks and hands back the faults. The checks walk the notes, condense them into percentages,
 * ratios or counts, and pass these to Demand, which writes a report line and records a fault if
 * the value is out of range. Default bounds stand in the calls, and the rules can replace some of
 * them. The checks share only the report and the fault list, so their order decides nothing but
 * the order of the lines.
 */
#include "Content/Tool/Sound/Score.h"
#include <algorithm>
#include <set>

namespace qd::sound {

// Checks the notes of a piece of music by the rules of composition. The piece says which tracks are its melodies and
// its bass, and in which key it is.
class CompositionCheck {
public:
    // The checker keeps references to all three arguments, so they have to outlive it. mBass is
    // null if the score has no track of that name, and IsParallelToBass then finds nothing.
    CompositionCheck(const Score& score, const Json& rules, std::string& report)
        : mScore(score), mRules(rules), mReport(report), mBass(score.Find(score.Words.at("bass").get<std::string>())) {}

    void CheckKey();
    void CheckIntervals();
    void CheckMelodies();
    void CheckVariety();
    void CheckSections();
    std::vector<std::string> Faults;

private:
    void Demand(const char* what, double value, double least, double most);
    double Least(const char* rule, double otherwise) const { return Limit(rule, 0, otherwise); }
    double Most(const char* rule, double otherwise) const { return Limit(rule, 1, otherwise); }
    // A rule is an array of two numbers, the least and the most, and `end` picks one of them. With
    // "leaps" set to [5, 40], Most returns 40, while the lower bound stays at the 3 written in
    // CheckMelody.
    double Limit(const char* rule, size_t end, double otherwise) const {
        return mRules.contains(rule) ? mRules[rule][end].get<double>() : otherwise;
    }
    // Bars count from 1: with four beats to a bar, beat 8 gives 8 / 4 + 1 = 3.
    int BarOf(double at) const { return static_cast<int>(at / mScore.Bar) + 1; }
    bool IsInChord(const Note& note) const;
    bool IsMelody(const Track& track) const;
    void CheckMelody(const Track& track);
    bool IsParallelToBass(const Note& from, const Note& to) const;

    const Score& mScore;
    const Json& mRules;
    std::string& mReport;
    const Track* mBass;
};

static double Percent(double part, double whole) { return 100.0 * part / whole; }

// Both bounds are themselves allowed, so a least and a most of 0 demand exactly zero. The report
// gets a line for good values too; only bad ones are marked and added to Faults.
void CompositionCheck::Demand(const char* what, double value, double least, double most) {
    const bool isWrong = value < least || value > most;
    char text[200];
    std::snprintf(
        text, sizeof text, "  %-52s %7.2f   (%g to %g)%s\n", what, value, least, most, isWrong ? "  <<<" : "");
    mReport += text;
    if (isWrong) Faults.push_back(std::string(what) + " " + std::to_string(value));
}

// ---- All notes ----

void CompositionCheck::CheckKey() {
    // Half steps above the home note that belong to the natural minor scale.
    static const std::set<int> MINOR = {0, 2, 3, 5, 7, 8, 10};
    const int home = NoteNumber(mScore.Words.at("key").get<std::string>() + "4") % 12;
    double inKey = 0, all = 0;
    for (const Track& track : mScore.Tracks) {
        if (track.Words.value("drum", false)) continue;
        for (const Note& note : track.Notes) {
            all += note.Length;
            // Adding 120 keeps the remainder from going negative for pitches below home. With home
            // 9, pitch 60 gives 171 % 12 = 3, which is in the scale, and pitch 61 gives 4, which
            // is not. Notes weigh by their length, not by their number.
            if (MINOR.contains((note.Pitch - home + 120) % 12)) inKey += note.Length;
        }
    }
    Demand("notes in the key, %", 100 * inKey / all, Least("key", 90), 100);
}

void CompositionCheck::CheckIntervals() {
    struct Sounding {
        double At, End;
        int Pitch;
        const Track* Of;
    };

    // Clashes depend on what is heard, so the "shift" of a track is added here, while CheckKey
    // takes the pitches as written.
    std::vector<Sounding> sounding;
    for (const Track& track : mScore.Tracks)
        if (!track.Words.value("drum", false))
            for (const Note& note : track.Notes)
                sounding.push_back(
                    {note.At, note.At + note.Length, note.Pitch + track.Words.value("shift", 0), &track});
    // The inner loop below relies on this order: it stops at the first note that starts after note
    // i has ended, since all later ones do too.
    std::ranges::sort(sounding, {}, &Sounding::At);

    double harsh = 0, low = 0;
    std::map<std::string, double> rubs;
    for (size_t i = 0; i < sounding.size(); ++i)
        for (size_t k = i + 1; k < sounding.size() && sounding[k].At < sounding[i].End; ++k) {
            const Sounding &first = sounding[i], &second = sounding[k];
            // The second note never starts before the first, so the overlap begins at its start.
            // Notes from 0 to 4 and from 2 to 3 share min(4, 3) - 2 = 1 beat.
            const double both = std::min(first.End, second.End) - second.At;
            const int width = std::abs(first.Pitch - second.Pitch);
            if (both < 0.5) continue;  // short dissonances are allowed
            // A half step, alone or with an octave added. Each pair adds its own overlap, so three
            // tracks that clash at once can count the same beat more than once.
            if (width == 1 || width == 13) {
                harsh += both;
                rubs[first.Of->Name + "/" + second.Of->Name + " bar " + std::to_string(BarOf(second.At))] += both;
            }
            // Close intervals count only if even the upper note is low: 40 and 44 do, 48 and 52 do
            // not. Two equal pitches are fine.
            if (std::max(first.Pitch, second.Pitch) < 50 && width > 0 && width < 5) low += both;
        }
    Demand("half steps that rub for long, % of time", 100 * harsh / mScore.Beats, 0, Most("rub", 6));
    for (const auto& [where, beats] : rubs)
        mReport += "    " + where + ": " + std::to_string(beats).substr(0, 3) + " beats\n";
    Demand("narrow intervals below d3, % of time", 100 * (low / mScore.Beats), 0, 4);
}

// ---- Melodies ----

void CompositionCheck::CheckMelodies() {
    for (const auto& name : mScore.Words.at("melodies")) {
        const Track* track = mScore.Find(name.get<std::string>());
        if (!track) Faults.push_back("there is no melody \"" + name.get<std::string>() + "\"");
        else if (!track->Notes.empty()) CheckMelody(*track);
    }
}

// Needs at least one note, because it takes the lowest and highest and divides by the number of
// notes. CheckMelodies leaves out empty tracks for that reason.
void CompositionCheck::CheckMelody(const Track& track) {
    const auto& notes = track.Notes;
    // A gap of 0.6 beats or more ends a phrase, and the move across it is not judged. Overlapping
    // notes give a negative gap and count as joined.
    const auto isJoined = [&](size_t i) {
        return i + 1 < notes.size() && notes[i + 1].At - notes[i].At - notes[i].Length < 0.6;
    };
    const auto stepFrom = [&](size_t i) { return i + 1 < notes.size() ? notes[i + 1].Pitch - notes[i].Pitch : 0; };
    int steps = 0, leaps = 0, wild = 0, strong = 0, good = 0, loose = 0, parallels = 0;
    std::string places;
    for (size_t i = 0; i < notes.size(); ++i) {
        const bool fits = IsInChord(notes[i]);
        // Strong beats are every second beat, counted anew in each bar. With three beats to a bar,
        // a note at 3 gives 0 and is strong; without the inner remainder it would give 1.
        if (std::abs(std::fmod(std::fmod(notes[i].At, mScore.Bar), 2)) < 0.01) {
            ++strong;
            good += fits;
        }
        if (!isJoined(i)) continue;
        const int step = stepFrom(i), next = stepFrom(i + 1);
        ++steps;
        // A note outside the chord should move on by at most two half steps.
        loose += !fits && std::abs(step) > 2;
        leaps += std::abs(step) > 5;
        // The pitches 60, 67, 74 make two leaps of 7 whose product is positive, so they count; 60,
        // 67, 60 turns back and does not. At the last note stepFrom gives 0, which rules out a
        // second leap.
        wild += std::abs(step) > 5 && std::abs(next) > 5 && next * step > 0;
        if (!IsParallelToBass(notes[i], notes[i + 1])) continue;
        ++parallels;
        places += " " + std::to_string(BarOf(notes[i + 1].At));
    }
    const auto [lowest, highest] = std::ranges::minmax(notes, {}, &Note::Pitch);
    const auto count = static_cast<double>(notes.size());
    mReport += "  melody '" + track.Name + "': " + std::to_string(notes.size()) + " notes, " + NoteName(lowest.Pitch)
        + " to " + NoteName(highest.Pitch) + "\n";
    Demand("  range, half steps", highest.Pitch - lowest.Pitch, 7, Most("range", 22));
    // The floor of 1 avoids a division by zero. A melody without joined notes gets 0 %, which is
    // below the least of 3 and thus a fault.
    Demand("  leaps over a fourth, %", Percent(leaps, std::max(steps, 1)), 3, Most("leaps", 30));
    Demand("  two such leaps the same way", wild, 0, 0);
    Demand("  chord tones on strong beats, %", Percent(good, std::max(strong, 1)), 70, 100);
    Demand("  foreign notes left by a leap, %", Percent(loose, count), 0, 6);
    Demand("  fifths and octaves parallel to the bass, %", Percent(parallels, count), 0, 4);
    if (parallels > 0) mReport += "    in bars" + places + "\n";
}

bool CompositionCheck::IsInChord(const Note& note) const {
    // Takes the first chord that ends after the note starts, so the chords must be in order of
    // time. The small margin gives a note on the border to the next chord, even if rounding put it
    // slightly early.
    const auto chord = std::ranges::find_if(
        mScore.Chords, [&](const Chord& chord) { return note.At < chord.At + chord.Length - 1e-6; });
    // Notes after the end of the last chord are judged by that chord.
    const Chord& here = chord == mScore.Chords.end() ? mScore.Chords.back() : *chord;
    return std::ranges::find(here.Tones, note.Pitch % 12) != here.Tones.end();
}

// The pitch that a track plays at a time, or -1 during a rest.
static int PitchAt(const Track& track, double at) {
    int pitch = -1;
    for (const Note& note : track.Notes) {
        // Stopping here requires notes sorted by start. The tolerance lets a bass note that starts
        // up to 0.01 late count as already sounding.
        if (note.At > at + 0.01) break;
        if (note.At + note.Length > at + 0.01) pitch = note.Pitch;
    }
    return pitch;
}

// Whether the melody and the bass move in parallel fifths or octaves, which the rules forbid.
bool CompositionCheck::IsParallelToBass(const Note& from, const Note& to) const {
    if (!mBass) return false;
    const int before = PitchAt(*mBass, from.At), after = PitchAt(*mBass, to.At);
    // Rests do not count, nor does a bass that repeats its note, changes only the octave or jumps
    // by 8 half steps or more.
    if (before <= 0 || after <= 0 || before % 12 == after % 12 || std::abs(after - before) >= 8) return false;
    // The product is positive only if both voices move in the same direction; a melody that stays
    // on its pitch gives 0.
    if ((after - before) * (to.Pitch - from.Pitch) <= 0) return false;
    // Bass 36 to 38 under melody 55 to 57 gives 139 % 12 = 7 both times: parallel fifths. Octaves
    // give 0 both times.
    const int first = (from.Pitch - before + 120) % 12, second = (to.Pitch - after + 120) % 12;
    return first == second && (first == 0 || first == 7);
}

// ---- The piece as a whole ----

bool CompositionCheck::IsMelody(const Track& track) const {
    return std::ranges::any_of(mScore.Words.at("melodies"), [&](const Json& name) { return name == track.Name; });
}

void CompositionCheck::CheckVariety() {
    std::set<std::string> bars, tunes, rhythms;
    int barCount = 0, tuneBars = 0;
    for (double at = 0; at < mScore.Beats - 0.01; at += mScore.Bar) {
        std::string whole, tune, rhythm;
        for (const Track& track : mScore.Tracks)
            for (const Note& note : track.Notes) {
                if (note.At < at - 0.01 || note.At >= at + mScore.Bar - 0.01) continue;
                // Places are relative to the bar, so that a repeated bar gives the same text.
                // Twelfths of a beat make thirds and quarters whole numbers: 4 and 3. Lengths are
                // left out, so bars that differ only in them count as equal.
                const std::string place = std::to_string(std::lround((note.At - at) * 12)) + " ",
                                  sign = std::to_string(note.Pitch) + "@" + place;
                whole += track.Name + sign;
                if (!IsMelody(track)) continue;
                tune += sign;
                rhythm += place;
            }
        ++barCount;
        bars.insert(whole);
        // Bars without a melody must not enter `tunes` as one more, empty tune.
        if (tune.empty()) continue;
        ++tuneBars;
        tunes.insert(tune);
        rhythms.insert(rhythm);
    }
    Demand("bars that differ from all others, %", Percent(static_cast<double>(bars.size()), barCount),
        Least("variety", 70), 100);
    Demand("melody bars that differ, %", Percent(static_cast<double>(tunes.size()), std::max(tuneBars, 1)), 35, 95);
    Demand("rhythms of the melody", static_cast<double>(rhythms.size()), 5, 30);
    Demand("bars with a melody, %", Percent(tuneBars, barCount), 45, 92);
}

void CompositionCheck::CheckSections() {
    mReport += "  sections (notes a bar, tracks):";
    double least = 1e9, most = 0, peakAt = 0;
    for (const Section& section : mScore.Sections) {
        double count = 0;
        int active = 0;
        for (const Track& track : mScore.Tracks) {
            const auto here = std::ranges::count_if(track.Notes, [&](const Note& note) {
                return note.At >= section.At - 0.01 && note.At < section.At + section.Length - 0.01;
            });
            count += static_cast<double>(here);
            active += here > 0;
        }
        // Makes long and short sections comparable: 48 notes in 16 beats, at four beats to a bar,
        // are 12 a bar.
        count /= section.Length / mScore.Bar;
        char text[200];
        std::snprintf(text, sizeof text, " %s %.1f, %d;", section.Name.c_str(), count, active);
        mReport += text;
        least = std::min(least, count);
        if (count <= most) continue;
        most = count;
        // The middle of the section as a share of the piece: one that starts at 32 and lasts 16 of
        // 64 beats lies at 40 / 64 = 0.625. Of equally full sections, the first one stays.
        peakAt = (section.At + section.Length / 2) / mScore.Beats;
    }
    mReport += "\n";
    Demand("fullest section over the thinnest", most / least, 1.4, 8);
    Demand("where the fullest section lies, % of the piece", 100 * peakAt, 45, 92);
}

std::vector<std::string> CheckComposition(const Score& score, const Json& rules, std::string& report) {
    CompositionCheck craft(score, rules, report);
    craft.CheckKey();
    craft.CheckIntervals();
    craft.CheckMelodies();
    craft.CheckVariety();
    craft.CheckSections();
    // A member is not moved on return by itself; without std::move the list would be copied.
    return std::move(craft.Faults);
}

}  // namespace qd::sound
