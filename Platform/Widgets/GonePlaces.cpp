#include "Platform/Widgets/GonePlaces.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Scene/World.h"
#include <deque>

namespace qd {

constexpr double ANSWERS = 0.15, REACTION = 0.35;  // seconds: of the game to a hand, of a hand to the game

static struct {
    struct Place {
        std::string Name;
        Rect Area;
        double Time;
    };
    std::deque<Place> Places;
    std::deque<std::pair<WeakRef<const SceneObject>, double>> New;  // and since when
    double HandAt = -1;
    bool IsOn = false;
} sGone;

void GonePlaces::SetOn(bool isOn) {
    sGone.IsOn = isOn;
    sGone.Places.clear();
    sGone.New.clear();
}

bool GonePlaces::IsOn() { return sGone.IsOn; }

std::string GonePlaces::NameOf(const SceneObject* part) {
    return part ? fmt::format("{} {}", part->Path(), ItemAt(*part)) : "";
}

void GonePlaces::NoteHand() { sGone.HandAt = World::Current().Now(); }

bool GonePlaces::IsAnswer() { return !sGone.IsOn || World::Current().Now() < sGone.HandAt + ANSWERS; }

void GonePlaces::Add(const SceneObject& gone, const Rect& place) {
    if (IsAnswer() || place.width <= 0) return;
    const double now = World::Current().Now();
    const auto isOver = [&](const auto& old) { return now > old.Time + REACTION || now < old.Time; };
    while (!sGone.Places.empty() && isOver(sGone.Places.front())) sGone.Places.pop_front();
    sGone.Places.push_back({NameOf(&gone), place, now});
}

void GonePlaces::AddNew(const SceneObject& come) {
    if (IsAnswer()) return;
    const double now = World::Current().Now();
    while (!sGone.New.empty() && (now > sGone.New.front().second + REACTION || now < sGone.New.front().second))
        sGone.New.pop_front();
    sGone.New.emplace_back(&come, now);
}

bool GonePlaces::Hold(const Vector2& place, const SceneObject* now) {
    const double time = World::Current().Now();
    bool isHeld = now && std::ranges::any_of(sGone.New, [&](const auto& come) {
        return come.first.Get() == now && time >= come.second && time <= come.second + REACTION;
    });
    if (sGone.Places.empty()) return isHeld;
    const std::string name = NameOf(now);
    for (const auto& gone : sGone.Places) {
        if (time > gone.Time + REACTION || time < gone.Time || !gone.Area.Contains(place)) continue;
        if (gone.Name == name) return false;
        isHeld = true;
    }
    return isHeld;
}

}  // namespace qd
