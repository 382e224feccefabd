// Waves, filters, effects of rooms, and sound files, from which sounds and music are made. See
// `Content/Sounds/README.md`.
#pragma once
#include "Platform/Base/Json.h"
#include <cmath>
#include <cstdint>
#include <numbers>
#include <string>
#include <string_view>
#include <vector>

namespace qd::sound {

constexpr int RATE = 48000;  // samples a second, as in the client, so that sounds needn't be converted
constexpr double TURN = 2 * std::numbers::pi;

inline float Strength(double decibels) { return static_cast<float>(std::pow(10, decibels / 20)); }
inline double Decibels(double strength) { return 20 * std::log10(std::max(strength, 1e-9)); }
inline size_t Frames(double seconds) { return static_cast<size_t>(std::lround(seconds * RATE)); }

struct Random {
    uint32_t State = 1;
    explicit Random(uint32_t seed) : State(seed * 2654435761U + 12345U) {
        Next();
        Next();
    }
    uint32_t Next() {
        State ^= State << 13;
        State ^= State >> 17;
        State ^= State << 5;
        return State;
    }
    float Unit() { return static_cast<float>(Next() >> 8) / 16777216.0F; }
    float Around() { return Unit() * 2 - 1; }
};

struct Stereo {
    std::vector<float> Left, Right;
    Stereo() = default;
    explicit Stereo(size_t frames) : Left(frames), Right(frames) {}
    size_t Size() const { return Left.size(); }
    void Resize(size_t frames) {
        Left.resize(frames);
        Right.resize(frames);
    }
    void Scale(float by);
    void Add(const Stereo& other, size_t at, float strength, bool wraps = false);
};

// Values that change over time, from a text. "0 0.5:1 2:0 / 0.3" means: 0 at the beginning, 1 after half a second, 0
// after two seconds. The number after "/" is how many seconds the sound fades after the key is let go; without it, the
// curve always runs to its end. A value can also be a note, such as "d5".
struct TimeCurve {
    enum Shape { STRAIGHT, PITCH, LOUDNESS };
    struct Point {
        float Time, Value;
    };
    std::vector<Point> Points;
    Shape Form = STRAIGHT;
    float Release = -1;
    TimeCurve() = default;
    TimeCurve(const Json& json, Shape form);
    TimeCurve(std::string_view text, Shape form) { Read(text, form); }
    bool IsEmpty() const { return Points.empty(); }
    float End() const { return Points.empty() ? 0 : Points.back().Time; }
    float At(float seconds) const;
private:
    void Read(std::string_view text, Shape form);
};

std::vector<std::string> Split(std::string_view text, std::string_view marks = " ");
double Number(std::string_view text);   // reads "2.5", or returns the pitch of a note such as "a4", "c#3" or "bb5"
int NoteNumber(std::string_view name);  // 69 for "a4"; -1 if it isn't a note
inline double NotePitch(double note) { return 440 * std::pow(2, (note - 69) / 12); }
std::string NoteName(int note);

// A state variable filter. It stays stable even if its frequency changes fast.
struct Filter {
    float G = 0, K = 1, A = 0, First = 0, Second = 0;
    float Low = 0, Band = 0, High = 0;
    void Set(double pitch, double sharpness) {
        G = static_cast<float>(std::tan(std::numbers::pi * std::min(std::max(pitch, 10.0), RATE * 0.45) / RATE));
        K = static_cast<float>(1 / sharpness);
        A = 1 / (1 + G * (G + K));
    }
    void Step(float in) {
        Band = A * (G * (in - Second) + First);
        Low = Second + G * Band;
        High = in - K * Band - Low;
        First = 2 * Band - First;
        Second = 2 * Low - Second;
    }
};

// The reverberation of a room: how long it lasts, how dark it sounds, how large the room is, and the time before the
// first echo.
//
// In the functions below, `loops` means that the sound repeats, so the echo of its end is heard at its beginning.
struct Room {
    double Seconds, Dark, Size, Before;
};
const Room& FindRoom(const std::string& name);
Stereo Reverb(const Stereo& in, const Room& room, bool loops);
Stereo Echo(const Stereo& in, double seconds, double back, double dark, bool loops);
void Shelf(Stereo& sound, double pitch, double decibels, bool above, bool loops);
// makes a sound wider above 250 Hz; lower frequencies stay in the middle
void Widen(Stereo& sound, double by, bool loops);
void CutBelow(Stereo& sound, double pitch, bool loops);
// Makes the sound quieter wherever it would be louder than `ceiling` decibels.
void Limit(Stereo& sound, double ceiling, bool loops);
// Returns the highest level around each sample. Peaks between two samples count, too.
std::vector<float> TruePeaks(const std::vector<float>& side, bool loops);

std::string WriteWav(const Stereo& sound, bool mono);
std::string WriteVorbis(const Stereo& sound, double quality);
Stereo ReadWav(const std::string& file);
Stereo ReadVorbis(const std::string& file);

}  // namespace qd::sound
