#pragma once
#include "Content/Tool/Sound/Voice.h"

namespace qd::sound {

// A line of targets.json: the limits for every sound of a kind.
struct Target {
    double Loudness = -20, Peak = -1.5, Tolerance = 1.5;
    bool Loops = false, Mono = false;
    Json All;
    explicit Target(const Json& line);
};

// "NAME decibels": how much of a track or sound goes into a room.
struct Send {
    std::string Room;
    float Strength = 0;
    explicit Send(const std::string& text);
};

// Makes a sound. Variants differ a little from each other, so that a volley of shots doesn't sound mechanical.
Stereo MakeSound(const Json& recipe, const Instruments& instruments, const Target& target, uint32_t variant = 0);
void Finish(Stereo& sound, const Target& target);  // brings it to its loudness and keeps the peaks down

}  // namespace qd::sound
