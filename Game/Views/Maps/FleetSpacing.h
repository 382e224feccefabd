#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"
#include <cmath>
#include <span>
#include <vector>

namespace qd {

class MetaObject;
class MetaView;

// Shows fleets on a map a little beside their true places where they would cover each other or the planet, gate or base
// at which they are. Flying fleets are led round what stands still. The map's view owns and updates it.
class FleetSpacing : public Disposable {
public:
    explicit FleetSpacing(const MetaView& view) : mView(view) {}
    void Update(float dt);
    // Moves places along a fleet's route, in their order, to where the fleet will be seen there.
    void GoRound(const MetaObject& shown, std::span<Vector2> places, const Vector2& end) const;

    // What is seen on the map: fleets that can be moved aside, and what stays where it is.
    struct Circle {
        Vector2 Middle{};
        float Radius = 0;
        bool CanMove = false;
        MetaObject* Shown = nullptr;
        bool HasSide = false;  // the fleet was moved aside before, and stays on that side
        Vector2 Place{};       // the true place
        // That of the smallest fixed circle around `Place`: the fleet may stay inside larger ones.
        float PlaceRadius = INFINITY;
    };
    // Moves circles until they hardly overlap, and sorts them. Equal circles always give the same result, so that
    // fleets don't tremble.
    static void MakeRoom(std::vector<Circle>& circles);
    // A fleet that flies. `Aside` is how far beside its true place it is seen, `Way` leads from there to its goal.
    struct Flight {
        Vector2 Place{}, Aside{}, Way{};
    };
    // How far beside its true place a flying fleet must be seen to touch no fixed circle. At its goal it stops before
    // the circle.
    static Vector2 FindDetour(const Flight& flight, std::span<const Circle> circles);
private:
    const MetaView& mView;                    // which owns this
    std::vector<Circle> mCircles, mStanding;  // the second: those that don't fly, as they stood last
    Vector2 mUnit{1}, mMiddle{};              // the scale and the origin of all circles, on the map
    std::vector<MetaObject*> mFlying;
    float mWait = 0;
};

}  // namespace qd
