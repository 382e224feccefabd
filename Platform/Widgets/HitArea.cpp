#include "Platform/Widgets/HitArea.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/InputLock.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

DESCRIBE(HitArea)

std::vector<HitArea*> HitArea::sRunning;
static constexpr Vector3 NOWHERE(1e9f);

static Rect WorldBounds(const HitArea& area) {
    const Bounds box = area.LocalBounds();
    return Rect::Between(Vector2(area.Object().ToWorld(box.Min())), Vector2(area.Object().ToWorld(box.Max())));
}

static Rect Moved(const Rect& rect, const Vector2& way) {
    return {rect.x + way.x, rect.y + way.y, rect.width, rect.height};
}

// Returns the area's position. If it has faded out, returns `NOWHERE`, even if it is still enabled.
static Vector3 VisiblePosition(const HitArea& area) {
    const auto* shown = area.Object().Get<InterfaceElement>();
    return shown && shown->FinalAlpha() <= 0 ? NOWHERE : area.Object().Position();
}

// Returns the part of a rectangle that is visible in the list to which the object belongs.
static Rect Clipped(const SceneObject& object, const Rect& place) {
    const auto* panel = object.GetInAncestors<Panel>();
    const std::optional<Rect> clip = panel ? panel->WorldClip() : std::nullopt;
    return clip ? place.Intersection(*clip) : place;
}

void HitArea::OnEnabled() {
    sRunning.push_back(this);
    mPlaceSince = World::Current().Now();
    // If this area appears because of a press that is just beginning, `mShownAt` isn't changed. Otherwise, the area
    // would always ignore that press. `WasAt` decides whether the press can be meant for this area.
    if (!std::exchange(mIsOff, false) && !MisclickGuard::IsBeforePress()) mShownAt = Clock::Seconds();
    mPlace = VisiblePosition(*this);
    mSeen.reset();
    mPastPlaces.clear();
    NoteArrival(NOWHERE);
}

void HitArea::NoteArrival(const Vector3& from) {
    if (MisclickGuard::IsResultOfInput() && !(MisclickGuard::IsOn() && MisclickGuard::IsBeforePress()))
        return mPastPlaces.clear();
    const double now = World::Current().Now();
    std::erase_if(mPastPlaces, [&](const PastPlace& past) { return now >= past.Until + MisclickGuard::Times::MEMORY; });
    mPastPlaces.push_back({from, now});
}

bool HitArea::WasAt(const Vector2& place, double time) const {
    const auto past = std::ranges::find_if(mPastPlaces, [&](const PastPlace& each) { return each.Until > time; });
    if (past == mPastPlaces.end()) return true;
    return WorldBounds(*this).Contains(place + Vector2(Object().Position() - past->Place));
}

void HitArea::OnDisabled() {
    mIsOff = Object().IsActiveInHierarchy();
    std::erase(sRunning, this);
    // The player can't have seen an area that was shown in this frame.
    if (mShownAt < World::Current().Now()) NoteGone(WorldBounds(*this));
}

void HitArea::NoteGone(const Rect& from) const {
    if (MisclickGuard::IsResultOfInput() || mPlace == NOWHERE) return;
    const Rect place = Clipped(Object(), from);
    if (place.width <= 0 || place.height <= 0) return;
    std::vector<MisclickGuard::PastPlace> places;
    if (mPastPlaces.empty())
        // The player's input has brought the area here, so no press can be meant for an earlier place.
        places.push_back({Rect(), mPlaceSince});
    for (const PastPlace& past : mPastPlaces)
        places.push_back({past.Place == NOWHERE ? Rect() : Moved(place, Vector2(past.Place - mPlace)), past.Until});
    places.push_back({place, World::Current().Now()});
    Rect all = place;  // the area's earlier positions may have been covered, too
    for (const MisclickGuard::PastPlace& past : places)
        if (past.Place.width > 0)
            all = Rect::Between(min(all.Min(), past.Place.Min()), max(all.Max(), past.Place.Max()));
    std::vector<Rect> covers = CoversOf(all);
    if (mGap) covers.push_back(*mGap);  // presses in this part of the area go to what lies behind it
    MisclickGuard::NoteGone(Object(), std::move(places), std::move(covers));
}

void HitArea::TrackPlaces() {
    if (!MisclickGuard::IsOn()) return;
    const double now = World::Current().Now();
    std::vector<HitArea*> moved;
    for (HitArea* area : sRunning) {
        if (!area->mSeen) area->mSeen = WorldBounds(*area);
        if (const Vector2 way(VisiblePosition(*area) - area->mPlace);
            std::abs(way.x) + std::abs(way.y) >= MisclickGuard::MIN_MOVE)
            moved.push_back(area);
    }
    const auto wasNoticed = [&](const HitArea* area) { return now > area->mPlaceSince + MisclickGuard::Times::SEEN; };
    // First, the areas report that they have left their old places. A report also says which parts of an area were
    // covered by others. So no area gets its new place before all have reported.
    for (const HitArea* area : moved)
        if (wasNoticed(area)) area->NoteGone(*area->mSeen);
    for (HitArea* area : moved) {
        // A list goes on moving for a while after the player has scrolled it. Therefore its rows count as moved by the
        // player, even those that have only just become visible.
        const auto* list = area->Object().GetInAncestors<Panel>();
        const bool isComing = !area->mPastPlaces.empty() && !(list && list->WorldClip());
        if (area->mPlace != NOWHERE && (wasNoticed(area) || isComing)) area->NoteArrival(area->mPlace);
        area->mPlace = VisiblePosition(*area);
        area->mSeen = WorldBounds(*area);
        area->mPlaceSince = now;
    }
}

void HitArea::NoteItemChange(const SceneObject& row) {
    if (!MisclickGuard::IsOn()) return;
    for (HitArea* area : sRunning) {
        if (!area->Object().IsInSubtreeOf(row)) continue;
        Pointer::Shared().CancelClick(area->Object());
        const Rect seen = Clipped(area->Object(), WorldBounds(*area));
        if (area->mShownAt >= World::Current().Now() || seen.width <= 0 || seen.height <= 0) continue;
        area->NoteGone(WorldBounds(*area));
        area->NoteArrival(NOWHERE);  // the area now belongs to another item, so it counts as new
    }
}

Bounds HitArea::LocalBounds() const {
    const auto* area = HasSize() ? nullptr : Object().Get<InterfaceElement>();
    if (!area) return BoxCollider::LocalBounds();
    const Rect rect = area->LocalRect();
    return {Vector3(rect.Center(), 0), Vector3(rect.Size() * 0.5f, 0)};
}

// The widget and panel that decide whether an area is visible, and what it covers. They belong to the area's object, to
// an object below it, or to an ancestor.
struct StackingPlace {
    const Panel* In = nullptr;
    // null if the area belongs to the panel itself; it is then behind everything that the panel draws
    const Widget* At = nullptr;

    const InterfaceElement* Element() const { return At ? static_cast<const InterfaceElement*>(At) : In; }
};

static StackingPlace PlaceOf(const SceneObject& object) {
    if (const auto* widget = object.Get<Widget>()) return {widget->GetPanel(), widget};
    if (const auto* panel = object.Get<Panel>()) return {panel};
    const auto* widget = object.GetInSubtree<Widget>();
    if (!widget) widget = object.GetInAncestors<Widget>();
    return widget ? StackingPlace{widget->GetPanel(), widget} : StackingPlace{object.GetInAncestors<Panel>()};
}

bool HitArea::Takes(const Vector3& world) const {
    if (mGap && mGap->Contains(Vector2(world))) return false;
    const Bounds box = LocalBounds();
    if (!Rect::Between(Vector2(box.Min()), Vector2(box.Max())).Contains(Vector2(Object().ToLocal(world)))) return false;
    const StackingPlace place = PlaceOf(Object());
    return place.In && place.In->IsVisible(world) && place.Element()->FinalAlpha() > 0 && !Object().IsBeingDestroyed()
        && InputLock::Allows(Object());
}

bool HitArea::IsInFrontOf(const HitArea& other) const {
    const StackingPlace mine = PlaceOf(Object()), theirs = PlaceOf(other.Object());
    if (mine.In != theirs.In) return mine.In->IsInFrontOf(*theirs.In);
    return mine.At && (!theirs.At || mine.At->IsInFrontOf(*theirs.At));
}

// Returns the parts of `place` where areas in front of this one have taken the presses until now. If such an area has
// moved in this frame, its old place counts.
std::vector<Rect> HitArea::CoversOf(const Rect& place) const {
    std::vector<Rect> covers;
    const bool hasPlace = PlaceOf(Object()).In;
    // An area that is hidden is no longer in its panel's list. So the panel is searched among the ancestors.
    const Panel* own = Object().GetInAncestors<Panel>();
    const auto* widget = Object().Get<Widget>();
    const double now = World::Current().Now();
    for (const HitArea* other : sRunning) {
        // Areas that have only just appeared or moved don't count, since the player can't have seen them there yet.
        if (other == this || other->mPlaceSince >= now || other->mShownAt + MisclickGuard::Times::SEEN > now) continue;
        const Vector2 way = other->mPlace == NOWHERE ? Vector2() : Vector2(other->Object().Position() - other->mPlace);
        const Rect shared = Moved(WorldBounds(*other), -way).Intersection(place);
        if (shared.width <= 0 || shared.height <= 0 || !other->Takes({shared.Center() + way, 0})) continue;
        const StackingPlace front = PlaceOf(other->Object());
        const bool isHigher = own == front.In ? widget && front.At && front.At->Depth() > widget->Depth()
                                              : own && front.In->IsInFrontOf(*own);
        if (hasPlace ? other->IsInFrontOf(*this) : isHigher) covers.push_back(shared);
    }
    return covers;
}

void HitArea::AddVisible(std::vector<Rect>& areas, const SceneObject* except) {
    constexpr float VISIBLE_ALPHA = 0.3f;
    for (const HitArea* area : sRunning) {
        if (except && area->Object().IsInSubtreeOf(*except)) continue;
        const StackingPlace place = PlaceOf(area->Object());
        if (!place.In || place.Element()->FinalAlpha() <= VISIBLE_ALPHA || area->Object().IsBeingDestroyed()) continue;
        const Rect seen = WorldBounds(*area);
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
