#include "Platform/Widgets/GonePlaces.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Scene/World.h"
#include <vector>

namespace qd {

constexpr double ANSWERS = 0.15, REACTION = 0.35;  // seconds: of the game to a hand, of a hand to the game

static struct {
    struct Place {
        std::string Name;
        Rect Area;
        double Time;
    };
    std::vector<Place> Places;
    double HandAt = -1;
    bool IsOn = false;
} sGone;

void GonePlaces::SetOn(bool isOn) {
    sGone.IsOn = isOn;
    sGone.Places.clear();
}

// Lists make their rows anew: the same button is back under another object.
static std::string NameOf(const SceneObject& object) {
    return fmt::format("{}/{}", object.Parent() ? object.Parent()->Name() : "", object.Name());
}

void GonePlaces::NoteHand() { sGone.HandAt = World::Current().Now(); }

bool GonePlaces::IsAnswer() { return !sGone.IsOn || World::Current().Now() < sGone.HandAt + ANSWERS; }

void GonePlaces::Add(const SceneObject& gone, const Rect& place) {
    if (IsAnswer() || place.width <= 0) return;
    const double now = World::Current().Now();
    std::erase_if(sGone.Places, [&](const auto& old) { return now > old.Time + REACTION || now < old.Time; });
    sGone.Places.push_back({NameOf(gone), place, now});
}

bool GonePlaces::Hold(const Vector2& place, const SceneObject* now) {
    if (sGone.Places.empty()) return false;
    const double time = World::Current().Now();
    const std::string name = now ? NameOf(*now) : "";
    bool isHeld = false;
    for (const auto& gone : sGone.Places) {
        if (time > gone.Time + REACTION || time < gone.Time || !gone.Area.Contains(place)) continue;
        if (gone.Name == name) return false;
        isHeld = true;
    }
    return isHeld;
}

}  // namespace qd
