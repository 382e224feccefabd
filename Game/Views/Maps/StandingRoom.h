#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"
#include <cmath>
#include <span>
#include <vector>

namespace qd {

class MetaObject;
class MetaView;

// Makes room on a map: fleets that stand still move a little aside, so that they cover neither each other nor the place
// at which they are. Fleets that fly go round what stands. The map's view owns and updates it.
class StandingRoom : public Disposable {
public:
    explicit StandingRoom(const MetaView& view) : mView(view) {}
    void Update(float dt);
    // Moves places along a fleet's way, in their order, to where the fleet will be seen there.
    void GoRound(const MetaObject& shown, std::span<Vector2> places, const Vector2& end) const;

    // Circles in a plane, those that are fixed and those that give way. The result is the same for the same circles, so
    // nothing trembles.
    struct Circle {
        Vector2 Middle{};
        float Radius = 0;
        bool GivesWay = false;
        MetaObject* Shown = nullptr;
        bool HasSide = false;  // the fleet has moved aside before, and keeps to that side
        Vector2 Place{};       // the true place, from which it gives way
        float At = INFINITY;   // the radius of the smallest fixed circle around `Place`; it needn't leave larger ones
    };
    static void MakeRoom(std::vector<Circle>& circles);  // also sorts them
    // A fleet that flies. `Way` is what is left of its way.
    struct Flight {
        Vector2 Place{}, Aside{}, Way{};
    };
    // How far aside a fleet must be seen to touch none of the fixed circles. At its goal it stops before the circle.
    static Vector2 WayRound(const Flight& flight, std::span<const Circle> circles);
private:
    const MetaView& mView;                    // which owns this
    std::vector<Circle> mCircles, mStanding;  // the second: those that don't fly, as they stood last
    Vector2 mUnit{1}, mMiddle{};              // the scale and the origin of all circles, on the map
    std::vector<MetaObject*> mFlying;
    float mWait = 0;
};

}  // namespace qd
