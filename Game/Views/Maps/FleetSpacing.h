#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"
#include <cmath>
#include <span>
#include <vector>

namespace qd {

class MetaObject;
class MetaView;

// Shows fleets on a map a little beside their true positions where they would cover each other or other objects. Flying
// fleets go around objects that don't move. The map's view owns and updates it.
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
        // The radius of the smallest fixed circle around `Place`. A fleet at a rift in front of a star is moved out of
        // the rift's circle, but not out of the star's.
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
    // The position (0, 0) of a circle is at `mMiddle` on the map, which is the middle of the screen. `mUnit` is how
    // long 1 is on the map.
    Vector2 mUnit{1}, mMiddle{};
    std::vector<MetaObject*> mFlying;
    float mWait = 0;
};

}  // namespace qd
