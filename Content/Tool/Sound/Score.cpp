/*
 * Turns a piece that is described in JSON into notes and then into stereo sound. The Score
 * constructor lays sections and chords end to end on one time line in beats, and then a Writer
 * turns the text of each track and section into notes on that line. PlayScore lets several threads
 * play the tracks, each into a buffer of its own, and afterwards one thread mixes them, adds the
 * rooms and measures the result. Positions stay in beats until they are multiplied by 60 / Tempo.
 * Being sums of fractions, they are compared with a tolerance.
 */
#include "Content/Tool/Sound/Score.h"
#include "Content/Tool/Sound/Measure.h"
#include <algorithm>
#include <atomic>
#include <functional>
#include <future>
#include <mutex>
#include <stdexcept>

namespace qd::sound {

// Splits a name into root, kind and an optional bass note after a slash. "Bbm/F" gives the root
// 10, the intervals 0, 3 and 7 of "m", so the tones 10, 1 and 5, and the bass 5.
static Chord ReadChord(const std::string& name, double at, double length) {
    // Semitones above the root. Tones keeps this order, and the bass part of Writer picks Tones[1]
    // by its position, so reordering an entry changes what is played.
    static const std::map<std::string, std::vector<int>> KINDS = {{"", {0, 4, 7}}, {"m", {0, 3, 7}}, {"5", {0, 7}},
        {"7", {0, 4, 7, 10}}, {"m7", {0, 3, 7, 10}}, {"maj7", {0, 4, 7, 11}}, {"sus4", {0, 5, 7}}, {"sus2", {0, 2, 7}},
        {"add9", {0, 2, 4, 7}}, {"madd9", {0, 2, 3, 7}}, {"m9", {0, 2, 3, 7, 10}}, {"maj9", {0, 2, 4, 7, 11}},
        {"6", {0, 4, 7, 9}}, {"dim", {0, 3, 6}}, {"7sus4", {0, 5, 7, 10}}};
    const size_t slash = name.find('/');
    std::string head = name.substr(0, slash);
    // NoteNumber gets a lower-case name with an octave. Which octave is added doesn't matter,
    // because % 12 takes it away again.
    const auto pitch = [&](std::string text) {
        text[0] = static_cast<char>(std::tolower(text[0]));
        return NoteNumber(text + "4") % 12;
    };
    // A "b" or "#" in second place belongs to the root: "Bb7" is the root "Bb" and the kind "7".
    const size_t letters = head.size() > 1 && (head[1] == 'b' || head[1] == '#') ? 2 : 1;
    Chord chord{at, length, pitch(head.substr(0, letters)), 0, {}, name};
    const auto kind = KINDS.find(head.substr(letters));
    if (kind == KINDS.end()) throw std::runtime_error("no chord is called " + name);
    for (int step : kind->second) chord.Tones.push_back((chord.Root + step) % 12);
    chord.Bass = slash == std::string::npos ? chord.Root : pitch(name.substr(slash + 1));
    return chord;
}

// Octaves are ignored. The pitch must not be negative, because its remainder would be negative too
// and match no tone.
static bool Has(const std::vector<int>& tones, int pitch) {
    return std::ranges::find(tones, pitch % 12) != tones.end();
}

// Chooses the notes of several voices for a sequence of chords. The voices move as little as possible and follow the
// rules of harmony. The result is the best one for the whole sequence, not for each chord alone.
static std::vector<std::vector<int>> ChooseNotes(const std::vector<Chord>& chords, size_t voices, int low, int high) {
    // Dynamic programming: choices[at] has the possible note sets for a chord, costs[at][i] the
    // lowest total cost of a path that ends in set i, and from[at][i] the set of the chord before
    // on that path. So the work grows with the number of chords, not with the number of whole
    // sequences.
    std::vector<std::vector<std::vector<int>>> choices;
    std::vector<std::vector<double>> costs;
    std::vector<std::vector<size_t>> from;
    for (const Chord& chord : chords) {
        std::vector<int> notes;
        for (int note = low; note <= high; ++note)
            if (Has(chord.Tones, note)) notes.push_back(note);
        std::vector<std::vector<int>> sets;
        std::vector<int> set;
        // Builds the sets by backtracking. Going on at i + 1 keeps a set ascending and without
        // repeated notes, so index 0 is the lowest voice and the last index the highest.
        const std::function<void(size_t)> grow = [&](size_t next) {
            if (set.size() == voices) {
                sets.push_back(set);
                return;
            }
            for (size_t i = next; i < notes.size(); ++i) {
                // Neighbouring voices are at most an octave apart. Above a note below 55 the next
                // one must be at least 4 semitones higher, because narrow intervals sound muddy in
                // the bass: 50 and 53 are refused, 50 and 54 are allowed.
                if (!set.empty() && (notes[i] - set.back() > 12 || notes[i] - set.back() < (set.back() < 55 ? 4 : 1)))
                    continue;
                set.push_back(notes[i]);
                grow(i + 1);
                set.pop_back();
            }
        };
        grow(0);
        if (sets.empty())
            throw std::runtime_error(
                "the chord " + chord.Name + " has no room between " + NoteName(low) + " and " + NoteName(high));
        choices.push_back(sets);
        costs.emplace_back(sets.size(), 0);
        from.emplace_back(sets.size(), 0);
        const size_t at = choices.size() - 1;
        for (size_t i = 0; i < sets.size(); ++i) {
            double own = 0;
            // With enough voices for all tones, leaving one out costs 12. With too few, something
            // has to go, so it costs 5. The fifth costs just 2: three voices for "Gm7" tend to
            // drop the d.
            const int missing = voices >= chord.Tones.size() ? 12 : 5;
            for (const auto tone : chord.Tones) {
                // The + 12 keeps the difference from being negative when the tone has wrapped
                // around below the root.
                const bool isFifth = (tone - chord.Root + 12) % 12 == 7;
                if (std::ranges::none_of(sets[i], [&](int note) { return note % 12 == tone; }))
                    own += isFifth ? 2 : missing;
            }
            // Two voices that are 1 or 13 semitones apart clash. A major seventh, 11 semitones,
            // isn't punished, so "maj7" chords can still be voiced openly.
            for (size_t a = 0; a < voices; ++a)
                for (size_t b = a + 1; b < voices; ++b)
                    if (const int width = sets[i][b] - sets[i][a]; width == 1 || width == 13) own += 15;
            // Draws the highest voice towards 3 semitones below the upper limit. The pull is weak:
            // 4 semitones off cost 0.6, less than moving one voice by a single semitone.
            own += std::abs(sets[i].back() - (high - 3)) * 0.15;
            // The first chord has no predecessor. Its loop is skipped, and its sets cost just what
            // they cost on their own.
            double best = at ? 1e9 : 0;
            for (size_t k = 0; at && k < choices[at - 1].size(); ++k) {
                const auto &before = choices[at - 1][k], &now = sets[i];
                double cost = costs[at - 1][k];
                for (size_t a = 0; a < voices; ++a) {
                    // A voice pays 1 per semitone and 3 more for a leap of over 4 semitones:
                    // moving by 4 costs 4, by 5 costs 8.
                    cost += std::abs(now[a] - before[a]) + (std::abs(now[a] - before[a]) > 4 ? 3 : 0);
                    for (size_t b = a + 1; b < voices; ++b) {
                        // Punishes parallel octaves and fifths, as classical harmony does. From 48
                        // and 55 to 50 and 57 the width stays 7 while the lower voice moves, so 8
                        // is added. Chords that simply repeat such an interval pay nothing.
                        const int width = (now[b] - now[a]) % 12;
                        if ((width == 0 || width == 7) && now[a] != before[a] && (before[b] - before[a]) % 12 == width)
                            cost += 8;
                    }
                }
                if (cost < best) {
                    best = cost;
                    from[at][i] = k;
                }
            }
            costs[at][i] = best + own;
        }
    }
    std::vector<std::vector<int>> result(chords.size());
    // Starts with the cheapest set for the last chord and follows `from` back to the first. There
    // must be at least one chord, or costs.back() doesn't exist.
    size_t pick = static_cast<size_t>(std::ranges::min_element(costs.back()) - costs.back().begin());
    for (size_t at = chords.size(); at-- > 0;) {
        result[at] = choices[at][pick];
        pick = from[at][pick];
    }
    return result;
}

// A text in the JSON may be one string or a list of lines. The space after each line keeps its
// last word apart from the first word of the next.
static std::string Joined(const Json& text) {
    if (text.is_string()) return text.get<std::string>();
    std::string all;
    for (const Json& line : text) all += line.get<std::string>() + " ";
    return all;
}

// Reads the notes of a tune. "d5:2" is the note D5 for two beats. A note without a length is as long as the one before.
// "-" is a rest, and "|" ends a bar. "!" after a note makes it louder, "?" makes it softer. "@call+12*2" inserts the
// theme's tune "call", 12 semitones higher and at half the speed.
static std::vector<Note> ReadTune(const std::string& text, const Json& theme, double bar, double start, int depth = 0) {
    // Positions are counted from `start`. An inserted tune is read by a recursive call with start
    // 0 and a greater depth, and the caller then scales and moves its notes.
    std::vector<Note> notes;
    double at = start, length = 1;
    for (std::string part : Split(text)) {
        if (part == "|") {
            // The beats since the start must be a whole number of bars. With 4 beats in a bar, a
            // "|" after 3.5 beats gives 0.875 and throws. Inserted tunes aren't checked.
            const double over = (at - start) / bar;
            if (depth == 0 && std::abs(over - std::round(over)) > 1e-6)
                throw std::runtime_error("a bar ends at beat " + std::to_string(at - start) + " of '" + text + "'");
            continue;
        }
        if (part[0] == '@') {
            // For "@call+12*2", the name ends at the "+". The loop then reads "+12" and "*2", each
            // up to the next sign. A tune whose name contains "-" can't be inserted, since the
            // sign would end the name.
            size_t end = part.find_first_of("+-*", 1);
            const std::string name = part.substr(1, end - 1);
            double slow = 1;
            int higher = 0;
            while (end != std::string::npos) {
                const size_t next = part.find_first_of("+-*", end + 1);
                const double value = Number(part.substr(end + 1, next - end - 1));
                if (part[end] == '*') slow = value;
                else higher += static_cast<int>(part[end] == '+' ? value : -value);
                end = next;
            }
            const auto tune = ReadTune(Joined(theme.at(name)), theme, bar, 0, depth + 1);
            double tuneEnd = 0;
            for (const Note& note : tune) {
                // A note at beat 1 of a tune that is inserted at beat 8 with "*2" starts at 8 + 1
                // * 2 = 10. Rests have pitch 0: they aren't copied, but they count for tuneEnd, so
                // a rest at the end of the tune delays what follows.
                if (note.Pitch > 0)
                    notes.push_back({at + note.At * slow, note.Length * slow, note.Pitch + higher, note.Touch, 0});
                tuneEnd = std::max(tuneEnd, (note.At + note.Length) * slow);
            }
            at += tuneEnd;
            continue;
        }
        double touch = 0.7;
        // The sign has to be the last character, after the length: "d5:2!". It is removed first,
        // so that Number doesn't see it.
        if (part.back() == '!') {
            touch = 0.95;
            part.pop_back();
        } else if (part.back() == '?') {
            touch = 0.5;
            part.pop_back();
        }
        const size_t colon = part.find(':');
        if (colon != std::string::npos) length = Number(part.substr(colon + 1));
        // "d5+f5:2" starts both notes at the same beat, and `at` moves on just once.
        for (const auto& name : Split(part.substr(0, colon), "+")) {
            const int note = name == "-" ? 0 : NoteNumber(name);
            if (note < 0) throw std::runtime_error("no note is called '" + name + "'");
            // Rests are kept in inserted tunes because the caller needs them to find the tune's
            // end. At depth 0 a rest leaves nothing but the gap.
            if (note > 0 || depth > 0) notes.push_back({at, length, note, touch, 0});
        }
        at += length;
    }
    return notes;
}

namespace {
// Writes the notes of one track in one section of a piece, from a text whose first word says how the track plays, such
// as "hold" or "run".
struct Writer {
    // These refer to the Score under construction. Its sections and chords are complete when a
    // Writer is made, but its tracks are not, so Writer must not rely on Piece.Tracks.
    const Score& Piece;
    const Json& Theme;
    const Section& Where;
    std::vector<Chord> Chords;

    // Takes the first chord that ends after `at`. The tolerance gives a step on the border to the
    // next chord, even if rounding put it slightly too early. Behind the last chord, that chord
    // still counts.
    const Chord& ChordAt(double at) const {
        for (const Chord& chord : Chords)
            if (at < chord.At + chord.Length - 1e-6) return chord;
        return Chords.back();
    }

    // Accents by position in the bar, in beats. Added to the 0.66 in Pattern, they give 0.78 on
    // the first beat, 0.72 at beat 2, 0.68 on other whole beats and 0.6 in between.
    static double Weight(double inBar) {
        if (inBar < 0.01) return 0.12;
        if (std::abs(inBar - 2) < 0.01) return 0.06;
        return std::abs(inBar - std::round(inBar)) < 0.01 ? 0.02 : -0.06;
    }

    // Reads a pattern, in which each character is one step: "-" holds the last note, "." is a rest. "|" separates bars.
    // The bars are repeated until the section ends.
    template <typename PLAY> void Pattern(const std::string& text, PLAY play) const {
        const auto bars = Split(text, "| ");
        for (size_t bar = 0; static_cast<double>(bar) * Piece.Bar < Where.Length - 1e-6; ++bar) {
            const std::string& steps = bars[bar % bars.size()];
            // Each bar is divided by its own number of characters, so bars may have different
            // grids: with 4 beats, 8 characters are steps of 0.5 beats and 16 are steps of 0.25.
            const double step = Piece.Bar / static_cast<double>(steps.size());
            for (size_t i = 0; i < steps.size(); ++i) {
                // A "-" was already counted by the note before it. At the beginning of a bar it
                // has no such note and is silent, so a note can't be held across a bar line.
                if (steps[i] == '.' || steps[i] == '-') continue;
                // In "x--." with 4 beats, `end` stops at 3 and the note lasts 3 beats.
                size_t end = i + 1;
                while (end < steps.size() && steps[end] == '-') ++end;
                const double at = static_cast<double>(i) * step;
                play(steps[i], Where.At + static_cast<double>(bar) * Piece.Bar + at,
                    static_cast<double>(end - i) * step, 0.66 + Weight(at));
            }
        }
    }

    // The first word chooses the branch, and each branch reads the rest in its own way. The notes
    // are placed in beats of the whole piece. Gain stays 0 here, because the Score constructor
    // sets it afterwards.
    std::vector<Note> Write(const std::string& text) const {
        const size_t space = text.find(' ');
        const std::string kind = text.substr(0, space), rest = space == std::string::npos ? "" : text.substr(space + 1);
        std::vector<Note> notes;
        // Cuts the first word off the text, so that what remains after the fixed words is the
        // pattern. Words must be separated by exactly one space, since a second one would yield an
        // empty word.
        const auto take = [&](std::string& from) {
            const size_t end = from.find(' ');
            std::string word = from.substr(0, end);
            from = end == std::string::npos ? "" : from.substr(end + 1);
            return word;
        };
        std::string words = rest;
        if (kind == "tune") {
            notes = ReadTune(rest, Theme, Piece.Bar, Where.At);
            for (const Note& note : notes)
                if (note.At + note.Length > Where.At + Where.Length + 1e-6)
                    throw std::runtime_error("the tune '" + rest + "' is longer than section " + Where.Name);
            // "hold 4 a3 f5" plays the chords with four voices, between the notes a3 and f5. "stab" has the same words,
            // followed by a pattern that says when the chords are played.
        } else if (kind == "hold" || kind == "stab") {
            const auto voices = static_cast<size_t>(Number(take(words)));
            const int low = NoteNumber(take(words)), high = NoteNumber(take(words));
            const auto sets = ChooseNotes(Chords, voices, low, high);
            for (size_t i = 0; i < Chords.size() && kind == "hold"; ++i)
                for (size_t v = 0; v < voices; ++v) {
                    // If two neighbouring chords share a note, it is held, for at most two chords.
                    Note* tied = nullptr;
                    // Looks for the pitch in any voice, not just in voice v. The limit applies to
                    // the length before joining: with bars of 4 beats it is 6, so a note of 4
                    // grows to 8 and then no further, while three half-bar chords can share one
                    // note.
                    for (Note& note : notes)
                        if (note.Pitch == sets[i][v] && std::abs(note.At + note.Length - Chords[i].At) < 1e-6
                            && note.Length < Piece.Bar * 1.5)
                            tied = &note;
                    if (tied) tied->Length += Chords[i].Length;
                    else notes.push_back({Chords[i].At, Chords[i].Length, sets[i][v], 0.65, 0});
                }
            if (kind == "stab")
                Pattern(words, [&](char sign, double at, double length, double touch) {
                    // sets[i] belongs to Chords[i], so the index is needed and ChordAt wouldn't be
                    // enough. An "X" has a fixed touch of 0.95, whatever its place in the bar.
                    for (size_t i = 0; i < Chords.size(); ++i)
                        if (at >= Chords[i].At - 1e-6 && at < Chords[i].At + Chords[i].Length - 1e-6)
                            for (int note : sets[i]) notes.push_back({at, length, note, sign == 'X' ? 0.95 : touch, 0});
                });
            // in "run d4 0123", each digit is a note of the chord: 0 is the first one from d4 upwards
        } else if (kind == "run") {
            const int low = NoteNumber(take(words));
            Pattern(words, [&](char sign, double at, double length, double touch) {
                const Chord& chord = ChordAt(at);
                int note = low;
                // Counts down on chord notes alone, because && skips left-- for the others. From
                // d4 over "Gm", 0 is d4, 1 is g4, 2 is b flat 4 and 3 is d5.
                for (int left = sign - '0';; ++note)
                    if (Has(chord.Tones, note) && left-- == 0) break;
                notes.push_back({at, length, note, touch, 0});
            });
            // The first word is the lowest note that the bass can play. In the pattern, "1" is the chord's bass note,
            // and "3", "5" and "8" are the third, fifth and octave above it.
        } else if (kind == "bass") {
            const int low = NoteNumber(take(words));
            int before = 0;
            Pattern(words, [&](char sign, double at, double length, double touch) {
                const Chord& chord = ChordAt(at);
                // The lowest note from `low` upwards with the bass pitch. The second % corrects a
                // negative remainder: for low 40 and bass 0, -40 % 12 is -4, which becomes 8, and
                // the note is 48.
                int note = low + ((chord.Bass - low) % 12 + 12) % 12;
                // Takes the octave above if that is nearer to the last bass note and at most 15
                // semitones above `low`. With low 28 and bass 4 after a 38, 40 is 2 away and 28 is
                // 10 away, so 40 is played.
                if (before > 0 && note + 12 <= low + 15 && std::abs(note + 12 - before) < std::abs(note - before))
                    note += 12;
                // Remembered before "8", "5" or "3" changes the note, so that a leap within the
                // pattern doesn't drag the following bass notes with it.
                before = note;
                if (sign == '8') note += 12;
                else if (sign == '5') {
                    // If the chord has no note 7 semitones above its root, as in "Bdim", the step
                    // is taken back and the bass note sounds again. A chord over another of its
                    // own tones also stays on its bass note.
                    note += chord.Bass == chord.Root ? 7 : 0;
                    if (!Has(chord.Tones, note)) note -= 7;
                } else if (sign == '3') {
                    const int third = chord.Tones[1];
                    while (note % 12 != third) ++note;
                }
                notes.push_back({at, length, note, touch, 0});
            });
        } else if (kind == "beat") {  // a number from 1 to 9 is how hard the drum is hit
            // The accent from Weight is ignored, and the pitch is fixed at 60. "9" gives a touch
            // of 0.95 and "5" gives 0.53.
            Pattern(words, [&](char sign, double at, double length, double) {
                notes.push_back({at, length, 60, (sign - '0') / 9.5, 0});
            });
        } else throw std::runtime_error("no part begins with '" + kind + "'");
        return notes;
    }
};
}  // namespace

// Sections and chords come first, because the tracks are written against them. Beats is the
// running end of the piece and finally its length. A section may occur several times in "form":
// its chords and parts are then written anew at each place.
Score::Score(const Json& piece, const Json& theme)
    : Tempo(piece.at("tempo")), Bar(piece.value("bar", 4.0)), Words(piece) {
    for (const auto& name : Split(piece.at("form").get<std::string>())) {
        const double start = Beats;
        for (const auto& bar : Split(Joined(piece.at("chords").at(name)), " |")) {
            const auto parts = Split(bar, ",");  // "Gm,A" means two chords in one bar
            for (const auto& part : parts) {
                // A bar is shared equally: in a bar of 4 beats, each chord of "Gm,A" gets 2.
                Chords.push_back(ReadChord(part, Beats, Bar / static_cast<double>(parts.size())));
                Beats += Chords.back().Length;
            }
        }
        Sections.push_back({name, start, Beats - start});
    }
    for (const auto& [name, words] : piece.at("tracks").items()) {
        Track track{name, words, {}};
        for (const Section& section : Sections) {
            // A track without a part for this section is silent in it.
            if (!words.at("parts").contains(section.Name)) continue;
            Writer writer{*this, theme, section, {}};
            for (const Chord& chord : Chords)
                if (chord.At >= section.At - 1e-6 && chord.At < section.At + section.Length - 1e-6)
                    writer.Chords.push_back(chord);
            std::vector<Note> notes;
            try {
                notes = writer.Write(Joined(words["parts"][section.Name]));
            } catch (const std::exception& problem) {
                // The errors from below know neither track nor section, so both names are put in
                // front.
                throw std::runtime_error(name + ", " + section.Name + ": " + problem.what());
            }
            // "level" is the loudness at the beginning and at the end of the section, in decibels.
            const auto levels = Split(words.value("level", Json::object()).value(section.Name, std::string("0")));
            const double from = Number(levels.front()), to = Number(levels.back());
            for (Note& note : notes) {
                // Goes in a straight line from the first level to the last; a single number is
                // both. With "-6 0" in a section of 16 beats, a note 8 beats in gets -3.
                note.Gain = from + (to - from) * (note.At - section.At) / section.Length;
                // A quieter note is also played more softly, not just turned down: at -6 decibels
                // the touch is multiplied by 10^-0.1, about 0.79.
                note.Touch = std::clamp(note.Touch * std::pow(10, note.Gain / 60), 0.15, 1.0);
                track.Notes.push_back(note);
            }
        }
        // PlayTrack compares each note with the one before, so the order matters. A stable sort
        // leaves notes that start together in the order in which they were written.
        std::ranges::stable_sort(track.Notes, {}, &Note::At);
        if (const Json& melodies = piece.at("melodies");
            std::find(melodies.begin(), melodies.end(), name) != melodies.end()) {
            // In a melody, higher notes are played harder: a note 10 semitones above the track's
            // mean pitch gains 0.14. The mean counts notes, not their lengths.
            double middle = 0;
            for (const Note& note : track.Notes) middle += note.Pitch / static_cast<double>(track.Notes.size());
            for (Note& note : track.Notes)
                note.Touch = std::clamp(note.Touch + (note.Pitch - middle) * 0.014, 0.15, 1.0);
        }
        Tracks.push_back(std::move(track));
    }
}

// The result points into Tracks, so it holds as long as that vector isn't changed. PlayScore also
// computes a track's index from it.
const Track* Score::Find(const std::string& name) const {
    for (const Track& track : Tracks)
        if (track.Name == name) return &track;
    return nullptr;
}

static Stereo PlayTrack(const Score& score, const Track& track, const Instrument& instrument) {
    const double beat = 60 / score.Tempo;
    Stereo sound(Frames(score.Beats * beat));
    const Json& words = track.Words;
    const double loose = words.value("loose", 0.006), hold = words.value("hold", 1.0);
    const int shift = words.value("shift", 0);
    const bool slurs = instrument.Extra.value("slur", false);
    const Note* before = nullptr;
    // A repeated note isn't computed again. For each note there are four versions that differ a little and take turns.
    std::map<std::tuple<int, int, int, int, int>, Stereo> known;
    // The random numbers depend on the track's name alone. So each run plays the same, and a
    // change to one track leaves the small deviations of the others as they were.
    uint32_t seed = 0;
    for (char letter : track.Name) seed = seed * 31 + static_cast<unsigned char>(letter);
    Random random(seed);
    int turn = 0;
    for (const Note& note : track.Notes) {
        const double length = note.Length * beat * hold;
        // Touch is rounded to 25ths so that `known` finds more notes again: 0.65 becomes 16 and is
        // played as 0.64.
        const int touch = static_cast<int>(std::lround(std::clamp(note.Touch + random.Around() * 0.03, 0.1, 1.0) * 25)),
                  variant = turn++ % 4;
        const double late = random.Unit() * loose;
        // A slur needs a different pitch and a note before that ends where this one starts, within
        // 0.01 beats. It is positive when the line falls, and limited to 2 semitones: from 62 up
        // to 69 gives -2.
        const int slur = slurs && before && before->Pitch != note.Pitch
                && std::abs(before->At + before->Length - note.At) < 0.01
            ? std::clamp(before->Pitch - note.Pitch, -2, 2)
            : 0;
        before = &note;
        // The length is compared in whole milliseconds. What differs for each note, its delay and
        // its gain, is left out of the key and applied when the sound is added.
        auto [found, isNew] = known.try_emplace({note.Pitch, static_cast<int>(length * 1000), touch, variant, slur});
        if (isNew)
            found->second = instrument.Play(NotePitch(note.Pitch + shift), length, touch / 25.0,
                static_cast<uint32_t>(note.Pitch * 4 + variant), slur * 0.7);
        sound.Add(found->second, Frames(note.At * beat + late), Strength(note.Gain), true);
    }
    return sound;
}

Stereo PlayScore(const Score& score, const Instruments& instruments, const Target& target, size_t jobs,
    std::string& report, std::vector<std::string>& faults) {
    const double beat = 60 / score.Tempo;
    const size_t frames = Frames(score.Beats * beat);
    Stereo all(frames);
    std::map<std::string, Stereo> rooms;
    std::mutex lock;
    // Hands each track index to exactly one thread. A thread writes just to played[i], so the
    // buffers need no lock. At least one job is needed, because the calling thread only waits.
    std::atomic<size_t> next = 0;
    std::vector<Stereo> played(score.Tracks.size());
    const auto play = [&] {
        for (size_t i; (i = next++) < score.Tracks.size();) {
            const Track& track = score.Tracks[i];
            const auto found = instruments.find(track.Words.at("instrument").get<std::string>());
            if (found == instruments.end())
                throw std::runtime_error("there is no instrument " + track.Words["instrument"].dump());
            Stereo& sound = played[i];
            sound = PlayTrack(score, track, *found->second);
            // A setting of the track wins over the same setting of its instrument.
            const auto setting = [&](const char* name) {
                return track.Words.contains(name) ? track.Words[name] : found->second->Extra.value(name, Json());
            };
            // "kick 5" makes this track quieter by 5 decibels while the track "kick" plays.
            if (const Json duck = setting("duck"); duck.is_string()) {
                const auto parts = Split(duck.get<std::string>());
                const float depth = 1 - Strength(-Number(parts.at(1)));
                std::vector<float> way(frames, 1);
                if (const Track* other = score.Find(parts[0]))
                    for (const Note& note : other->Notes)
                        for (size_t k = 0, length = Frames(0.22); k < length; ++k) {
                            // The dip deepens during 240 frames and then fades in a straight line
                            // until 0.22 seconds have passed.
                            const float share = k < 240
                                ? static_cast<float>(k) / 240
                                : 1 - static_cast<float>(k - 240) / static_cast<float>(length - 240);
                            // A dip that runs past the end goes on at the beginning of the piece.
                            // Taking the minimum means that overlapping dips don't add up: the
                            // deepest one counts.
                            float& place = way[(Frames(note.At * beat) + k) % frames];
                            place = std::min(place, 1 - depth * share * static_cast<float>(note.Touch));
                        }
                for (size_t k = 0; k < frames; ++k) {
                    sound.Left[k] *= way[k];
                    sound.Right[k] *= way[k];
                }
            }
            // "echo" has three numbers: the delay in beats, the share of each echo that is repeated, and the loudness
            // in decibels.
            if (const Json echo = setting("echo"); echo.is_string()) {
                // The echo is made after the ducking, so the repeats aren't ducked themselves, but
                // "cut" and "pan" below also act on them.
                const auto parts = Split(echo.get<std::string>());
                sound.Add(Echo(sound, Number(parts.at(0)) * beat, Number(parts.at(1)), 3500, true), 0,
                    Strength(Number(parts.at(2))), true);
            }
            if (const Json cut = setting("cut"); cut.is_number()) CutBelow(sound, cut, true);
            if (const Json pan = setting("pan"); pan.is_number()) {
                const auto side = pan.get<float>();
                for (size_t k = 0; k < frames; ++k) {
                    // Panning just weakens the far side: 0.3 leaves the right side as it is and
                    // multiplies the left by 0.7.
                    sound.Left[k] *= std::min(1.0F, 1 - side);
                    sound.Right[k] *= std::min(1.0F, 1 + side);
                }
            }
            // Gives all tracks the same loudness, then makes each one louder or softer by its own "gain".
            sound.Scale(Strength(track.Words.value("gain", 0.0) - 20 - Loudness(sound, true)));
        }
    };
    std::vector<std::future<void>> workers;
    for (size_t i = 0; i < jobs; ++i) workers.push_back(std::async(std::launch::async, play));
    // Waits for the threads and passes on an exception from any of them. The destructors of the
    // remaining futures wait too, and `workers` is destroyed before `played`, so no thread writes
    // to a buffer that is gone.
    for (auto& worker : workers) worker.get();
    // the tracks are added in a fixed order, so that each run gives the same bytes
    for (size_t i = 0; i < played.size(); ++i) {
        all.Add(played[i], 0, 1, true);
        const auto& words = score.Tracks[i].Words;
        const Json room = words.contains("room") ? words["room"]
                                                 : instruments.at(words["instrument"])->Extra.value("room", Json());
        if (!room.is_string()) continue;
        const Send send(room.get<std::string>());
        // Tracks in the same room are collected in one buffer, so the reverberation is computed
        // once per room. The dry sound is already in `all`.
        rooms.try_emplace(send.Room, frames).first->second.Add(played[i], 0, send.Strength, true);
    }
    for (const auto& [name, sound] : rooms) all.Add(Reverb(sound, FindRoom(name), true), 0, 1, true);
    CutBelow(all, 30, true);
    // "above 6000 2" makes everything above 6000 Hz louder by 2 decibels.
    for (const Json& shelf : score.Words.value("shelves", Json::array())) {
        const auto parts = Split(shelf.get<std::string>());
        Shelf(all, Number(parts.at(1)), Number(parts.at(2)), parts[0] == "above", true);
    }
    Widen(all, score.Words.value("wide", 1.6), true);
    // Measured before Finish, which changes the level of `all` but not that of the single tracks.
    const double whole = Loudness(all, true);
    char text[100];
    report += "  tracks, LU below the whole:";
    for (size_t i = 0; i < played.size(); ++i) {
        std::snprintf(text, sizeof text, " %s %.0f", score.Tracks[i].Name.c_str(), whole - Loudness(played[i], true));
        report += text;
    }
    report += "\n";
    Stereo melodies(frames);
    // The position in Tracks is also the position in `played`. Each name in "melodies" must
    // therefore be a track.
    for (const auto& name : score.Words.at("melodies"))
        melodies.Add(played[static_cast<size_t>(score.Find(name) - score.Tracks.data())], 0, 1);
    const double clear = ShareHeard(melodies, all);
    std::snprintf(text, sizeof text, "the melody is heard through the rest %.0f %% of its time", clear);
    report += "  " + std::string(text) + "\n";
    // `text` still holds the sentence about the melody here; the loop below overwrites it. A fault
    // doesn't stop the work, and the sound is returned anyway.
    if (clear < 80) faults.emplace_back(text);
    Finish(all, target);
    report += "  sections, LUFS:";
    for (const Section& section : score.Sections) {
        // Rounding could put the end of the last section behind the buffer, so it is capped. The
        // sections are measured after Finish, as they will be heard.
        const auto first = static_cast<int64_t>(Frames(section.At * beat)),
                   last = std::min(static_cast<int64_t>(Frames((section.At + section.Length) * beat)),
                       static_cast<int64_t>(frames));
        Stereo part;
        part.Left.assign(all.Left.begin() + first, all.Left.begin() + last);
        part.Right.assign(all.Right.begin() + first, all.Right.begin() + last);
        std::snprintf(text, sizeof text, " %s %.1f", section.Name.c_str(), Loudness(part, true));
        report += text;
    }
    report += "\n";
    return all;
}

}  // namespace qd::sound
