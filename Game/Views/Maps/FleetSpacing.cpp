#include "Game/Views/Maps/FleetSpacing.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Entity/Meta/MetaCelestials.h"
#include "Game/Views/Maps/MetaView.h"
#include <algorithm>

namespace qd {

// Returns how near the centres of two circles may be. Circles may overlap a little. A fleet at a small object in front
// of a large one, such as a rift in front of a star, may cover more of the large one.
static float LeastDistance(const FleetSpacing::Circle& one, const FleetSpacing::Circle& other) {
    // shares of the sum of both radiuses; `WITHIN` is for a fleet in front of a large object
    constexpr float CLOSE = 0.82f, WITHIN = 0.45f;
    const auto isWithin = [](const FleetSpacing::Circle& fleet, const FleetSpacing::Circle& place) {
        return fleet.CanMove && !place.CanMove && place.Radius > fleet.PlaceRadius
            && distance(fleet.Place, place.Middle) < place.Radius;
    };
    return (one.Radius + other.Radius) * (isWithin(one, other) || isWithin(other, one) ? WITHIN : CLOSE);
}

void FleetSpacing::MakeRoom(std::vector<Circle>& circles) {
    constexpr int ROUNDS = 12;
    // the directions in which fleets at the same place are moved apart
    static constexpr Vector2 DIRECTIONS[] = {{1, 0.2f}, {-1, 0.25f}, {1, -0.3f}, {-1, -0.35f}};
    float largest = 0;
    for (size_t i = 0; i < circles.size(); ++i) {
        largest = std::max(largest, circles[i].Radius);
        if (circles[i].CanMove && !circles[i].HasSide) circles[i].Middle += DIRECTIONS[i % std::size(DIRECTIONS)];
    }
    for (int round = 0; round < ROUNDS; ++round) {
        std::ranges::stable_sort(circles, {}, [](const Circle& circle) { return circle.Middle.x; });
        bool hasMoved = false;
        for (size_t i = 0; i < circles.size(); ++i)
            for (size_t j = i + 1;
                j < circles.size() && circles[j].Middle.x - circles[i].Middle.x < circles[i].Radius + largest; ++j) {
                Circle &a = circles[i], &b = circles[j];
                const Vector2 way = b.Middle - a.Middle;
                const float far = length(way), missing = LeastDistance(a, b) - far;
                if (missing <= 0 || far <= 0 || !(a.CanMove || b.CanMove)) continue;
                const Vector2 step = way * (missing / far / (a.CanMove && b.CanMove ? 2.f : 1.f));
                if (a.CanMove) a.Middle -= step;
                if (b.CanMove) b.Middle += step;
                hasMoved = true;
            }
        if (!hasMoved) return;
    }
}

// The fleet stays on the side of its route on which it is already seen.
Vector2 FleetSpacing::FindDetour(const Flight& flight, std::span<const Circle> circles) {
    const Vector2 heading = Normalized(flight.Way), side(-heading.y, heading.x);
    Vector2 round{};
    for (const Circle& circle : circles) {
        const Vector2 way = flight.Place - circle.Middle;
        const float along = dot(way, heading), beside = dot(way, side);
        if (circle.CanMove || std::abs(beside) >= circle.Radius) continue;
        const float before = std::sqrt(circle.Radius * circle.Radius - beside * beside), left = before - along / 2,
                    ahead = dot(flight.Aside, heading);
        const bool isGoal = length(way + flight.Way) < circle.Radius / 2;
        // The fleet is already seen ahead of its true position. It mustn't seem to fly backwards, so it seems to fly
        // slowly until its true position has caught up.
        if (!isGoal && along >= 0 && left > 0 && ahead > std::abs(dot(flight.Aside, side)))
            return heading * std::min(ahead, left);
        if (std::abs(along) >= circle.Radius) continue;
        if (isGoal) return heading * -std::max(before + along, 0.f);
        const float far = std::sqrt(circle.Radius * circle.Radius - along * along),
                    goal = beside + dot(flight.Aside, side) < 0 ? std::min(-far, beside) : std::max(far, beside);
        if (std::abs(goal - beside) > length(round)) round = side * (goal - beside);
    }
    return round;
}

// Moves fleets apart that would cover each other or another object. Each object counts as a circle. Distances above and
// below an object are larger than those beside it, since its name is below it.
void FleetSpacing::Update(float dt) {
    constexpr float SECONDS_BETWEEN = 0.2f;
    mWait -= dt;
    if (mWait > 0) return;
    mWait = SECONDS_BETWEEN;
    // `RING`, `STAR` and `FLYING` are radiuses of circles, as shares of the size of the object's picture. `NAME` is
    // added for the object's name. The circle of a selected object is larger by the factor `CHOSEN`.
    constexpr float HEIGHT = 1.5f, RING = 0.6f, STAR = 0.3f, FLYING = 0.45f, NAME = 14, MOST = 3, CHOSEN = 1.5f;
    const auto ring = [](const MetaObject& shown) {
        // only a part of a star's picture is the star, the rest is its light
        const float part = dynamic_cast<const MetaStar*>(&shown) ? STAR : RING;
        return shown.SeenSize() * part * (shown.IsSelected() ? CHOSEN : 1);
    };
    const Vector2 unit = mUnit = mView.UnitOnMap() * Vector2(1, HEIGHT);
    mMiddle = mView.SeenMiddle();
    const auto seen = [&](const MetaObjectController& object) {
        return mView.ShortestWay(mMiddle, object.Pos()) / unit;
    };
    mCircles.clear();
    mFlying.clear();
    mView.ForAllShown([&](MetaObject& shown, const MetaObjectController& object) {
        if (shown.MayBeMovedAside() && object.IsMoving()) return mFlying.push_back(&shown);
        const bool canMove = shown.MayBeMovedAside() && !shown.IsSelected();
        const Vector2 aside = shown.DisplayOffset() / unit,
                      kept = aside * (canMove ? std::min(MOST / std::max(length(aside), 0.01f), 0.9f) : 1.f);
        mCircles.push_back({seen(object) + kept, ring(shown) + NAME, canMove, &shown, length(kept) > 1, seen(object)});
    });
    mStanding.clear();
    std::ranges::copy_if(mCircles, std::back_inserter(mStanding), [](const Circle& circle) { return !circle.CanMove; });
    for (Circle& circle : mCircles)
        for (const Circle& place : mStanding)
            if (distance(circle.Place, place.Middle) < place.Radius)
                circle.PlaceRadius = std::min(circle.PlaceRadius, place.Radius);
    const auto moveApart = [&] {  // moves the fleets that no earlier call has moved
        MakeRoom(mCircles);
        for (Circle& circle : mCircles)
            if (std::exchange(circle.CanMove, false))
                circle.Shown->MoveAside((circle.Middle - seen(*circle.Shown->Shown())) * unit);
    };
    moveApart();
    constexpr size_t CROWD = 60;  // if more fleets than this are flying, they don't avoid each other
    mStanding = mCircles;
    for (MetaObject* shown : mFlying) {
        const auto* fleet = dynamic_cast<const MetaFleetController*>(shown->Shown());
        const Vector2 way = fleet ? mView.ShortestWay(fleet->Pos(), fleet->EndPos()) / unit : Vector2(),
                      now = seen(*shown->Shown());
        const Vector2 round = FindDetour({now, shown->DisplayOffset() / unit, way}, mStanding);
        if (mFlying.size() > CROWD) shown->MoveAside(round * unit);
        else mCircles.push_back({now + round, shown->SeenSize() * FLYING, true, shown, true});
    }
    if (mCircles.size() > mStanding.size()) moveApart();
}

void FleetSpacing::RouteAroundOthers(const MetaObject& shown, std::span<Vector2> places, const Vector2& end) const {
    Vector2 aside = shown.DisplayOffset() / mUnit;
    for (Vector2& place : places) {
        aside = FindDetour(
            {mView.ShortestWay(mMiddle, place) / mUnit, aside, mView.ShortestWay(place, end) / mUnit}, mStanding);
        place += aside * mUnit;
    }
}

}  // namespace qd
