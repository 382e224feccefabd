#pragma once
#include "Content/Tool/Sound/Recipe.h"

namespace qd::sound {

struct Note {
    double At, Length;
    int Pitch;
    double Touch;
    double Gain;
};  // `At` and `Length` are in beats, `Gain` in decibels
// `Root`, `Bass` and `Tones` are pitches from 0 (c) to 11.
struct Chord {
    double At, Length;
    int Root, Bass;
    std::vector<int> Tones;
    std::string Name;
};
struct Track {
    std::string Name;
    Json Words;
    std::vector<Note> Notes;
};
struct Section {
    std::string Name;
    double At, Length;
};

struct Score {
    double Tempo = 100, Bar = 4, Beats = 0;
    std::vector<Section> Sections;
    std::vector<Chord> Chords;
    std::vector<Track> Tracks;
    Json Words;
    Score(const Json& piece, const Json& theme);
    const Track* Find(const std::string& name) const;
};
// Plays a piece. `report` gets how loud each track is in the whole piece. `faults` gets the melodies that can't be
// heard above the other tracks.
Stereo PlayScore(const Score& score, const Instruments& instruments, const Target& target, size_t jobs,
    std::string& report, std::vector<std::string>& faults);
std::vector<std::string> CheckComposition(const Score& score, const Json& rules, std::string& report);

}  // namespace qd::sound
