#include "Game/Views/Maps/RoutePreview.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MapObjects.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

RoutePreview::RoutePreview(MetaView& view) : mView(view) {}

void RoutePreview::Dispose() {
    mRoute->Dispose();
    SafeDispose(mTimeLabel);
    SafeDispose(mPlaceRing);
    Disposable::Dispose();
}

std::optional<Vector2> RoutePreview::At(float part) const {
    if (mPlaces.size() < 2) return {};
    const float at = part * static_cast<float>(mPlaces.size() - 1);
    const size_t piece = std::min(static_cast<size_t>(at), mPlaces.size() - 2);
    return mix(mPlaces[piece], mPlaces[piece + 1], at - static_cast<float>(piece));
}

void RoutePreview::Update(float /*dt*/) {
    ShowRoute();
    ShowRing();
}

void RoutePreview::ShowRoute() {
    const Ref<const ProxyFleet> fleet = SelectedFleet();
    if (TimeManager::TimeFifthSecondPassed) mCanSend = fleet && fleet->IsAvailableForInteraction();
    if (mTimeLabel) mTimeLabel->Hide();
    mPlaces.clear();
    const Ref<MetaFleetController> there = fleet ? mView.FindFleet(*fleet) : nullptr;
    const auto* chosen = dynamic_cast<const MetaObject*>(mView.SelectedEntity());
    const std::optional<Vector2> place = MenuPlace(), from = fleet ? mView.PlaceOf(*fleet) : std::nullopt;
    const auto isThere = [&](const ObjectController* target) {
        const auto* market = dynamic_cast<const MetaMarketController*>(target);
        return target == there.Get() || (market && FleetDockedAt(*market));
    };
    const auto isOutOfReach = [](const ObjectController* target) {
        const auto* gate = dynamic_cast<const SectorWarpGateController*>(target);
        return (gate && gate->IsLocked()) || dynamic_cast<const SectorStarController*>(target);
    };
    const bool isReached = place && mView.ShownController().Geometry().Contains(*place);
    const MetaObjectController* begin = there || !fleet ? there.Get() : mView.EntranceOf(*fleet);
    const bool isTarget = chosen && doors::Hud::IsContextMenuOpen() && !isThere(chosen->Controller())
        && !isOutOfReach(chosen->Controller()) && chosen->Controller() != mView.PlayersHomeOnMap()
        && chosen->Controller() != begin;
    if (!from || !mCanSend || !(isTarget || isReached)) return mLastEnd.reset(), mRoute->Hide();
    const Vector2 to = isTarget ? chosen->Pos() : *place;
    Draw(begin ? mView.GetEntityFromController(*begin) : nullptr, isTarget ? chosen : nullptr, *from, to);
    ShowFlightTime(*fleet, there ? there->Pos() : *from, to);
}

// Draws the route from the ring around its first object to the ring around its last one.
void RoutePreview::Draw(const Entity* begin, const Entity* end, const Vector2& from, const Vector2& to) {
    constexpr float PART = 0.66f, PLACE = 44, MOST = 0.45f;
    const Vector2 whole = mView.ShortestWay(from, to);
    const float far = std::max(distance(mView.ToDisplayPos(from), mView.ToDisplayPos(from + whole)), 1.f);
    const auto ring = [&](const Entity* entity) {  // the radius of this entity's ring, as a share of the route
        const auto* thing = dynamic_cast<const MetaObject*>(entity);
        return std::min((thing ? thing->SeenSize() * PART : PLACE) * mView.InterfaceUnit() / far, MOST);
    };
    const float first = ring(begin), last = 1 - ring(end);
    const int segments = std::clamp(mView.SegmentCount(whole), 1, MapRoute::MAX_PIECES);
    for (int i = 0; i <= segments; ++i)
        mPlaces.push_back(mView.ToDisplayPos(
            from + whole * std::lerp(first, last, static_cast<float>(i) / static_cast<float>(segments))));
    mRoute->Show(mPlaces, mView.InterfaceUnit());
}

std::optional<Vector2> RoutePreview::MenuPlace() const {
    const std::string tag = Context::Root().GetValueOrElse("contextMenu.tag", "");
    const bool isOpen = doors::Hud::IsContextMenuOpen() && (tag == MetaView::PLACE_MENU || tag == MetaView::KEPT_MENU);
    return isOpen ? std::optional(doors::Hud::GetContextMenuTargetPoint()) : std::nullopt;
}

void RoutePreview::ShowRing() {
    constexpr float RADIUS = 22;
    const std::optional<Vector2> place = MenuPlace();
    if (place && !mPlaceRing) {
        mPlaceRing = New<MapRing>();
        mPlaceRing->SetColor({189, 238, 255, 255});
    }
    if (!mPlaceRing) return;
    mPlaceRing->SetVisible(place.has_value());
    mPlaceRing->SetChosen(place.has_value());
    if (place) mPlaceRing->Show(mView.ToGroundPlane(*place), RADIUS * mView.InterfaceUnit(), mView.InterfaceUnit());
}

// ---- The flight time ----

Vector2 RoutePreview::PlaceOf(const TimePlace& time) const {
    const std::optional<LitSpot> target = time.IsAtTarget ? mView.MenuTargetSpot() : std::nullopt;
    if (!target) return At(time.Part).value_or(Vector2());
    static constexpr Vector2 DIRECTIONS[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};  // in the order of `MapChip::Side`
    const Vector2 away = DIRECTIONS[static_cast<size_t>(time.Side)];
    return target->Middle + away * target->Radius + Vector2(away.y, away.x) * (time.Along * mView.InterfaceUnit());
}

// Finds a place for the flight time: beside the middle of the route, or beside the target if the route is too short.
// The text mustn't cover the HUD or the menu, and covers names of bases only if there is no other place. It keeps its
// place as long as possible.
void RoutePreview::FindPlaceForTime() {
    using enum MapChip::Side;
    constexpr int STEPS = 9, STEPS_AROUND = 6;
    constexpr float MIDDLE = 0.5f, STEP = 0.05f, EDGE = 0.03f, AROUND = 4, CLOSE = -8, STEP_AROUND = 25;
    if (!mTimeLabel) return;
    mCovered.clear();
    mView.AddCovered(mCovered, Vector2(0));
    if (const auto target = mView.MenuTargetSpot())
        mCovered.push_back(Rect::Between(target->Middle - target->Radius, target->Middle + target->Radius));
    const auto isFree = [&](const TimePlace& at, float around) {
        const Vector2 place = PlaceOf(at), seen(mView.GameCamera().WorldToViewport({place, 0}));
        const Rect text = mTimeLabel->AreaAt(place, mView.InterfaceUnit(), at.Side),
                   time = Rect::Between(
                       text.Min() - around * mView.InterfaceUnit(), text.Max() + around * mView.InterfaceUnit());
        return seen == clamp(seen, Vector2(EDGE), Vector2(1 - EDGE))
            && std::ranges::none_of(mCovered, [&](const Rect& area) { return area.Overlaps(time); });
    };
    if (mTimePlace && isFree(*mTimePlace, CLOSE)) return;
    mTimePlace.reset();
    const auto tryAt = [&](const TimePlace& time, float around) {
        const bool fits = isFree(time, around);
        if (fits) mTimePlace = time;
        return fits;
    };
    const size_t others = mCovered.size();
    // the middle first, then places farther and farther away on both sides
    const auto away = [](int i) { return static_cast<float>(i % 2 ? -(i + 1) / 2 : i / 2); };
    mView.Labels().AddNameAreas(mCovered);
    for (const bool sparesNames : {true, false}) {
        if (!sparesNames) mCovered.resize(others);
        for (const MapChip::Side side : {BELOW, ABOVE, LEFT, RIGHT})
            for (int i = 0; i <= 2 * STEPS; ++i)
                if (tryAt({MIDDLE + STEP * away(i), side}, AROUND)) return;
    }
    for (const float around : {AROUND, CLOSE})
        for (int i = 0; i <= 2 * STEPS_AROUND; ++i)
            for (const MapChip::Side side : {LEFT, RIGHT, ABOVE, BELOW})
                if (tryAt({.Side = side, .IsAtTarget = true, .Along = STEP_AROUND * away(i)}, around)) return;
}

// Finds the flight time, which is only known for fleets on this map or on the home planet. If the target is a flying
// fleet, this is the time until the two fleets meet.
void RoutePreview::FindFlightTime(const ProxyFleet& fleet, const Vector2& from, const Vector2& to) {
    constexpr float ON_PLANETS = 0.25f, IN_SECTORS = 1.25f;  // map units a second for each unit of a fleet's speed
    constexpr float PASSAGE = 5;  // seconds for passing a gate, or for the flight between a planet and its sector
    constexpr int STEPS = 4;      // rounds in which the meeting point with a flying target is found
    const int map = mView.ShownController().MapId(), home = doors::Maps::HomePlanet(),
              comesFrom = fleet.MapID() > 0 ? fleet.MapID() : home;
    const bool leavesHome = comesFrom == home && map == doors::Maps::HomeSector();
    const int speed = fleet.SlowestSpeed();
    const float places = static_cast<float>(speed) * (mView.ShownController().IsSectorMap() ? IN_SECTORS : ON_PLANETS);
    const bool isKnown = speed > 0 && (comesFrom == map || leavesHome);
    const auto* chosen = MenuPlace() ? nullptr : dynamic_cast<const MetaObject*>(mView.SelectedEntity());
    const ObjectController* thing = chosen ? chosen->Controller() : nullptr;
    const auto* target = dynamic_cast<const MetaFleetController*>(thing);
    const bool isEntered = dynamic_cast<const SectorWarpGateController*>(thing)
        || dynamic_cast<const SectorPlanetController*>(thing);
    const float passages = PASSAGE * static_cast<float>(leavesHome + isEntered);
    const auto secondsTo = [&](const Vector2& place) {
        return length(mView.ShortestWay(from, place)) / places + passages;
    };
    float seconds = isKnown ? secondsTo(to) : 0;
    for (int i = 0; i < STEPS && isKnown && target; ++i) seconds = secondsTo(target->PosIn(seconds));
    Context::Root().SetItem("contextMenu.flightTime", isKnown ? std::max(std::round(seconds), 1.f) : 0.f);
    if (!mTimeLabel && isKnown) {
        mTimeLabel = New<MapChip>(mView.Labels(), "[/contextMenu.flightTime:c]", &Context::Root());
        mTimeLabel->SetHasRoom();
    }
    FindPlaceForTime();
}

void RoutePreview::ShowFlightTime(const ProxyFleet& fleet, const Vector2& from, const Vector2& to) {
    constexpr float JUMP = 20;  // interface units; a target that has moved less counts as the same one
    const bool isOther = !mLastEnd || distance(*mLastEnd, to) > JUMP * mView.InterfaceUnit();
    if (isOther) mTimePlace.reset();
    if (isOther || TimeManager::TimeFifthSecondPassed) FindFlightTime(fleet, from, to);
    mLastEnd = to;
    if (mTimeLabel && mTimePlace && Context::Root().GetValueOrElse("contextMenu.flightTime", 0.f) > 0)
        mTimeLabel->Show(PlaceOf(*mTimePlace), mView.InterfaceUnit(), mTimePlace->Side);
}

}  // namespace qd
