#pragma once
#include "Content/Tool/Sound/Voice.h"

namespace qd::sound {

// An entry of targets.json: the limits for all sounds of one kind.
struct Target {
    double Loudness = -20, Peak = -1.5, Tolerance = 1.5;
    bool Loops = false, Mono = false;
    Json All;
    explicit Target(const Json& line);
};

// How much of a track or sound gets the reverberation of a room. The constructor reads a text that consists of the
// room's name and the strength in decibels.
struct Send {
    std::string Room;
    float Strength = 0;
    explicit Send(const std::string& text);
};

// Makes a sound. The variants of a sound differ a little, so that several shots in a row don't sound mechanical.
Stereo MakeSound(const Json& recipe, const Instruments& instruments, const Target& target, uint32_t variant = 0);
void Finish(Stereo& sound, const Target& target);  // brings a sound to the target's loudness and limits its peaks

}  // namespace qd::sound
