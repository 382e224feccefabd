/*
 * Builds a finished sound from a recipe in JSON. `MakeSound` mixes the layers, each either notes
 * on an instrument or a `Layer` of its own, at comparable levels. It then closes the loop, adds
 * echo and room, cuts low frequencies, shortens and trims. `Finish` comes last because every
 * earlier step can change the loudness it has to reach.
 */
#include "Content/Tool/Sound/Recipe.h"
#include "Content/Tool/Sound/Measure.h"
#include <algorithm>
#include <stdexcept>

namespace qd::sound {

// Only the loudness is required. `All` keeps the whole line, from which `Finish` reads "whole".
Target::Target(const Json& line)
    : Loudness(line.at("loudness")), Peak(line.value("peak", -1.5)), Tolerance(line.value("tolerance", 1.5)),
      Loops(line.value("loops", false)), Mono(line.value("mono", false)), All(line) {}

Send::Send(const std::string& text) {
    const auto parts = Split(text);
    Room = parts.at(0);
    // The member `Strength` hides the function of that name, so the call needs the namespace.
    Strength = qd::sound::Strength(Number(parts.at(1)));
}

void Finish(Stereo& sound, const Target& target) {
    // Brings the sound to the loudness of the target. `Limit` makes the sound quieter again, so this takes several
    // rounds.
    const bool whole = target.All.value("whole", false);
    // The first round always runs, so the peak is limited even if the loudness already fits. Each
    // way out of the loop comes after a `Limit`, so after four rounds the loudness may still miss
    // the target.
    for (int i = 0; i < 4; ++i) {
        const double now = whole ? Loudness(sound, target.Loops) : Loudest(sound, target.Loops);
        if (i > 0 && std::abs(now - target.Loudness) < 0.1) break;
        sound.Scale(Strength(target.Loudness - now));
        Limit(sound, target.Peak, target.Loops);
    }
}

static void Trim(Stereo& sound) {
    float most = 0;
    for (size_t i = 0; i < sound.Size(); ++i)
        most = std::max({most, std::abs(sound.Left[i]), std::abs(sound.Right[i])});
    // Cuts the end where it stays about 58 decibels below the peak. In complete silence nothing is
    // below the limit of 0, so nothing is cut.
    size_t end = sound.Size();
    while (end > 1 && std::max(std::abs(sound.Left[end - 1]), std::abs(sound.Right[end - 1])) < most * 0.0012F) --end;
    const size_t fade = std::min(end / 4, Frames(0.04));
    sound.Resize(end);
    for (size_t i = 0; i < fade; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(fade);
        sound.Left[end - 1 - i] *= share * share;
        sound.Right[end - 1 - i] *= share * share;
    }
}

// Plays notes on an instrument: "d6 .07:a6" is a D, and after 0.07 seconds an A.
static Stereo PlayNotes(const Json& part, const Instruments& instruments, double bend) {
    const auto found = instruments.find(part["use"].get<std::string>());
    if (found == instruments.end()) throw std::runtime_error("there is no instrument " + part["use"].dump());
    const double hold = part.value("hold", 0.1), touch = part.value("touch", 0.8);
    Stereo all;
    uint32_t seed = 0;
    for (const auto& note : Split(part.at("notes").get<std::string>())) {
        // Each note gets its own seed, so a repeated note need not sound identical.
        ++seed;
        const size_t colon = note.find(':');
        const bool isFirst = colon == std::string::npos;
        // Times count from the start of the part, not from the previous note. Notes without a time
        // all start together at 0.
        const double at = isFirst ? 0 : Number(note.substr(0, colon));
        const double pitch = Number(isFirst ? note : note.substr(colon + 1));
        all.Add(found->second->Play(pitch * bend, hold, touch, seed), Frames(at), 1);
    }
    return all;
}

// Blends the end of a loop into its beginning, for `blend` seconds.
static void CloseLoop(Stereo& sound, double seconds, double blend) {
    const size_t size = Frames(seconds), over = Frames(blend);
    sound.Resize(size + over);
    for (size_t i = 0; i < over; ++i) {
        // At the first frame the beginning is replaced completely by frame `size`, which
        // originally followed the last frame that remains, so the loop continues without a step.
        // The squares of sine and cosine add up to 1, which keeps the volume even while unrelated
        // sounds are blended.
        const double share = std::numbers::pi / 2 * static_cast<double>(i) / static_cast<double>(over);
        const auto in = static_cast<float>(std::sin(share)), out = static_cast<float>(std::cos(share));
        sound.Left[i] = sound.Left[i] * in + sound.Left[size + i] * out;
        sound.Right[i] = sound.Right[i] * in + sound.Right[size + i] * out;
    }
    sound.Resize(size);
}

// Cuts a sound off after `seconds`, even if it is still heard then. It fades out during the second half of that time.
static void Shorten(Stereo& sound, double seconds) {
    const size_t size = std::min(Frames(seconds), sound.Size());
    sound.Resize(size);
    for (size_t i = 0; i < size / 2; ++i) {
        const float share = std::pow(static_cast<float>(i) / static_cast<float>(size / 2), 1.5F);
        sound.Left[size - 1 - i] *= share;
        sound.Right[size - 1 - i] *= share;
    }
}

Stereo MakeSound(const Json& recipe, const Instruments& instruments, const Target& target, uint32_t variant) {
    static constexpr double BENDS[] = {1, 0.965, 1.03, 0.985, 1.05, 0.95};
    Stereo sound;
    // Variant 0 keeps the pitch and variant 6 has the same bend again. "higher" is in semitones:
    // variant 1 with 12 gives 0.965 * 2 = 1.93.
    const double bend = BENDS[variant % std::size(BENDS)] * std::pow(2, recipe.value("higher", 0.0) / 12);
    const double loop = recipe.value("loop", 0.0), blend = loop > 0 ? recipe.value("blend", loop * 0.4) : 0;
    for (const Json& part : recipe.at("layers")) {
        Stereo one;
        if (part.contains("use")) one = PlayNotes(part, instruments, bend);
        else {
            Layer layer(part);
            layer.Bend = bend;
            // A loop plays longer by `blend`, which gives `CloseLoop` the tail it needs: a loop of
            // 2 seconds is held for 2.8 by default.
            one = layer.Play(440, loop + blend, 0.8, 1 + variant * 977);
        }
        const double at = part.contains("use") ? part.value("at", 0.0) : 0;
        // Dividing by the level makes "gain" compare parts by how loud they are, not by how they
        // were made.
        sound.Add(one, Frames(at), Strength(part.value("gain", 0.0)) * 0.1F / Level(one));
    }
    if (loop > 0) CloseLoop(sound, loop, blend);
    // The echo is made from the dry `sound`, but the room gets `wet`, so the echoes reverberate
    // too.
    Stereo wet = sound;
    // "echo" has three numbers: the delay in seconds, the share of each echo that is repeated, and the loudness in
    // decibels.
    if (recipe.contains("echo")) {
        const auto parts = Split(recipe["echo"].get<std::string>());
        wet.Add(Echo(sound, Number(parts.at(0)), Number(parts.at(1)), 4000, target.Loops), 0,
            Strength(Number(parts.at(2))));
    }
    if (recipe.contains("room")) {
        const Send send(recipe["room"].get<std::string>());
        wet.Add(Reverb(wet, FindRoom(send.Room), target.Loops), 0, send.Strength);
    }
    CutBelow(wet, recipe.value("cut", 30.0), target.Loops);
    if (recipe.contains("length")) Shorten(wet, recipe["length"].get<double>());
    if (target.Mono)
        for (size_t i = 0; i < wet.Size(); ++i) wet.Left[i] = wet.Right[i] = (wet.Left[i] + wet.Right[i]) * 0.5F;
    // A loop must keep its exact length, and the fade in `Trim` would be heard at each repetition.
    if (!target.Loops) Trim(wet);
    Finish(wet, target);
    return wet;
}

}  // namespace qd::sound
