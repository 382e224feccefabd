#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"
#include <cmath>
#include <span>
#include <vector>

namespace qd {

class MetaObject;
class MetaView;

// Keeps fleets on a map from covering each other or other objects, by showing them a little beside their true
// positions. Flying fleets go around objects that don't move. The map's view owns and updates it.
class FleetSpacing : public Disposable {
public:
    explicit FleetSpacing(const MetaView& view) : mView(view) {}
    void Update(float dt);
    // `places` are points on a fleet's route, in their order. Moves them to where the fleet will be seen.
    void RouteAroundOthers(const MetaObject& shown, std::span<Vector2> places, const Vector2& end) const;

    // An object on the map as a circle: a fleet that can be moved aside, or an object that stays where it is.
    struct Circle {
        Vector2 Middle{};
        float Radius = 0;
        bool CanMove = false;
        MetaObject* Shown = nullptr;
        bool HasSide = false;  // whether the fleet was moved aside before, and so stays on that side
        Vector2 Place{};       // the object's true position
        // The radius of the smallest object in which `Place` lies. A fleet is moved off this object, but may cover
        // larger ones, such as the star behind a rift.
        float PlaceRadius = INFINITY;
    };
    // Moves circles until they hardly overlap, and sorts them. Equal circles always give the same result, so that
    // fleets don't move to and fro.
    static void MakeRoom(std::vector<Circle>& circles);
    // A flying fleet. `Aside` is the way from its true position to where it is seen, `Way` leads from its true position
    // to its goal.
    struct Flight {
        Vector2 Place{}, Aside{}, Way{};
    };
    // How far beside its true position a flying fleet must be seen so that it touches no fixed circle. If its goal lies
    // in a circle, the fleet stops at the edge.
    static Vector2 FindDetour(const Flight& flight, std::span<const Circle> circles);
private:
    const MetaView& mView;
    std::vector<Circle> mCircles, mStanding;  // `mStanding` are the circles around which flying fleets go.
    // Circles have coordinates of their own. Their origin is the middle of the screen, which is at `mMiddle` on the
    // map. Their unit is `mUnit` long on the map.
    Vector2 mUnit{1}, mMiddle{};
    std::vector<MetaObject*> mFlying;
    float mWait = 0;
};

}  // namespace qd
