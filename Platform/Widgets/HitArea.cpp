#include "Platform/Widgets/HitArea.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/GonePlaces.h"
#include "Platform/Widgets/InputLock.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

DESCRIBE(HitArea)

std::vector<HitArea*> HitArea::sRunning;

void HitArea::OnEnabled() {
    sRunning.push_back(this);
    mPlaceSince = World::Current().Now();
    GonePlaces::AddNew(Object());
}

static Rect SeenRect(const HitArea& area) {
    const Bounds box = area.LocalBounds();
    return Rect::Between(Vector2(area.Object().ToWorld(box.Min())), Vector2(area.Object().ToWorld(box.Max())));
}

void HitArea::OnDisabled() {
    std::erase(sRunning, this);
    if (mPlaceSince < World::Current().Now()) NoteGone();  // else nobody has seen it
}

void HitArea::NoteGone(const Vector2& moved) const {
    if (GonePlaces::IsAnswer()) return;
    const auto* area = Object().Get<InterfaceArea>();
    if (area && area->FinalAlpha() <= 0) return;
    Rect place = SeenRect(*this);
    place.x -= moved.x, place.y -= moved.y;
    const auto* panel = Object().GetAbove<Panel>();  // nobody has seen what its list cuts off
    if (const std::optional<Rect> clip = panel ? panel->WorldClip() : std::nullopt) place = place.Intersection(*clip);
    if (!IsCovered(place)) GonePlaces::Add(Object(), place);
}

void HitArea::FollowPlaces() {
    constexpr float FAR = 10;     // units
    constexpr double SEEN = 0.1;  // seconds in one place; what glides by is no aim
    if (!GonePlaces::IsOn()) return;
    const double now = World::Current().Now();
    for (HitArea* area : sRunning) {
        const Vector2 way(area->Object().Position() - area->mPlace);
        if (std::abs(way.x) + std::abs(way.y) < FAR) continue;
        if (now > area->mPlaceSince + SEEN) {
            area->NoteGone(way);
            GonePlaces::AddNew(area->Object());
        }
        area->mPlace += Vector3(way, 0);
        area->mPlaceSince = now;
    }
}

void HitArea::NoteOther(const SceneObject& row) {
    if (GonePlaces::IsAnswer()) return;
    for (const HitArea* area : row.GetAllBelow<HitArea>()) area->NoteGone();
}

Bounds HitArea::LocalBounds() const {
    const auto* area = HasSize() ? nullptr : Object().Get<InterfaceArea>();
    if (!area) return BoxCollider::LocalBounds();
    const Rect rect = area->LocalRect();
    return {Vector3(rect.Center(), 0), Vector3(rect.Size() * 0.5f, 0)};
}

// What of the interface stands where the area does: on its object, else below, else above.
struct Standing {
    const Panel* In = nullptr;
    const Widget* At = nullptr;  // none: the panel's own object, behind all that it draws

    const InterfaceArea* Area() const { return At ? static_cast<const InterfaceArea*>(At) : In; }
};

static Standing PlaceOf(const SceneObject& object) {
    if (const auto* widget = object.Get<Widget>()) return {widget->GetPanel(), widget};
    if (const auto* panel = object.Get<Panel>()) return {panel};
    const auto* widget = object.GetBelow<Widget>();
    if (!widget) widget = object.GetAbove<Widget>();
    return widget ? Standing{widget->GetPanel(), widget} : Standing{object.GetAbove<Panel>()};
}

bool HitArea::Takes(const Vector3& world) const {
    if (mGap && mGap->Contains(Vector2(world))) return false;
    const Bounds box = LocalBounds();
    if (!Rect::Between(Vector2(box.Min()), Vector2(box.Max())).Contains(Vector2(Object().ToLocal(world)))) return false;
    const Standing place = PlaceOf(Object());
    return place.In && place.In->IsVisible(world) && place.Area()->FinalAlpha() > 0 && !Object().IsGoing()
        && InputLock::Allows(Object());
}

bool HitArea::IsInFrontOf(const HitArea& other) const {
    const Standing mine = PlaceOf(Object()), theirs = PlaceOf(other.Object());
    if (mine.In != theirs.In) return mine.In->IsInFrontOf(*theirs.In);
    return mine.At && (!theirs.At || mine.At->IsInFrontOf(*theirs.At));
}

// By something in front that was there before.
bool HitArea::IsCovered(const Rect& place) const {
    const HitArea* front = FindAt({place.Center(), 0});
    if (!front || front == this || front->mPlaceSince >= World::Current().Now()) return false;
    if (PlaceOf(Object()).In) return front->IsInFrontOf(*this);
    // What is gone has no place in its panel any more.
    const Panel *own = Object().GetAbove<Panel>(), *other = PlaceOf(front->Object()).In;
    return own && own != other && other->IsInFrontOf(*own);
}

void HitArea::FindSeen(std::vector<Rect>& areas, const SceneObject* except) {
    constexpr float FAINT = 0.3f;
    for (const HitArea* area : sRunning) {
        if (except && area->Object().IsBelow(*except)) continue;
        const Standing place = PlaceOf(area->Object());
        if (!place.In || place.Area()->FinalAlpha() <= FAINT || area->Object().IsGoing()) continue;
        const Rect seen = SeenRect(*area);
        if (place.In->IsVisible({seen.Center(), 0})) areas.push_back(seen);
    }
}

HitArea* HitArea::FindAt(const Vector3& world) {
    HitArea* front = nullptr;
    for (HitArea* area : sRunning)
        if (area->Takes(world) && (!front || area->IsInFrontOf(*front))) front = area;
    return front;
}

}  // namespace qd
