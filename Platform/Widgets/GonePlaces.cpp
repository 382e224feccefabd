#include "Platform/Widgets/GonePlaces.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Scene/World.h"
#include <deque>

namespace qd {

constexpr double ANSWERS = 0.15;  // seconds: of the game to a hand

static struct {
    struct Place {
        const SceneObject* Part;  // in the same frame
        std::string Name;
        Rect Area;
        std::vector<Rect> Covers;
        double Time;
    };
    std::deque<Place> Places;
    double HandAt = -1, ClosedAt = -1, LastClosedAt = -1;  // the second by itself
    bool IsOn = false;
} sGone;

void GonePlaces::SetOn(bool isOn) {
    sGone.IsOn = isOn;
    sGone.Places.clear();
    sGone.ClosedAt = sGone.LastClosedAt = -1;
}

bool GonePlaces::IsOn() { return sGone.IsOn; }

std::string GonePlaces::NameOf(const SceneObject* part) {
    return part ? fmt::format("{} {}", part->Path(), ItemAt(*part)) : "";
}

void GonePlaces::NoteHand() { sGone.HandAt = World::Current().Now(); }

bool GonePlaces::IsAnswer() { return !sGone.IsOn || World::Current().Now() < sGone.HandAt + ANSWERS; }

void GonePlaces::Add(const SceneObject& gone, const Rect& place, std::vector<Rect> covers) {
    if (IsAnswer() || place.width <= 0) return;
    const double now = World::Current().Now();
    const auto isOver = [&](const auto& old) { return now > old.Time + REACTION || now < old.Time; };
    while (!sGone.Places.empty() && isOver(sGone.Places.front())) sGone.Places.pop_front();
    sGone.Places.push_back({&gone, NameOf(&gone), place, std::move(covers), now});
}

bool GonePlaces::TakeBack(const SceneObject& part, const Rect& place) {
    if (sGone.Places.empty()) return false;
    const double now = World::Current().Now();
    const std::string name = NameOf(&part);  // menus use the same button again for something else
    return std::erase_if(sGone.Places, [&](const auto& gone) {
        return gone.Part == &part && gone.Name == name && gone.Time == now
            && distance(gone.Area.Center(), place.Center()) < 1;
    }) > 0;
}

void GonePlaces::NoteClosed() {
    sGone.LastClosedAt = World::Current().Now();
    if (!IsAnswer()) sGone.ClosedAt = sGone.LastClosedAt;
}

bool GonePlaces::HasJustClosed() {
    constexpr double TWO_PRESSES = 0.7;  // seconds
    if (!sGone.IsOn || sGone.LastClosedAt < 0) return false;
    const double since = World::Current().Now() - sGone.LastClosedAt;
    return since >= 0 && since < TWO_PRESSES;
}

bool GonePlaces::IsBackLate() {
    if (sGone.ClosedAt < 0) return false;
    const double since = World::Current().Now() - sGone.ClosedAt;
    return since >= 0 && since < REACTION;
}

bool GonePlaces::Hold(const Vector2& place, const SceneObject* now, Now is) {
    bool isHeld = is == Now::HAS_COME;
    if (sGone.Places.empty()) return isHeld;
    const double time = World::Current().Now();
    const std::string name = NameOf(now);
    const auto isThere = [&](const Rect& area) { return area.Contains(place); };
    double seenUntil = 0;
    for (const auto& gone : sGone.Places) {
        if (time > gone.Time + REACTION || time < gone.Time || !isThere(gone.Area)) continue;
        if (std::ranges::any_of(gone.Covers, isThere)) continue;
        if (seenUntil > 0 && gone.Time > seenUntil) break;  // what came after the first was gone is as new
        seenUntil = gone.Time;
        if (gone.Name == name) return false;
        isHeld = true;
    }
    return isHeld;
}

}  // namespace qd
