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
// at which they are. Those that fly go round what stands. A job of the map's view.
class StandingRoom : public Disposable {
public:
    explicit StandingRoom(const MetaView& view) : mView(view) {}
    void Update(float dt);
    // Where somebody who flies will be seen at places of their way, one after another.
    void GoRound(const MetaObject& shown, std::span<Vector2> places, const Vector2& end) const;

    // Circles in a plane, those that are fixed and those that give way. The result is the same for the same circles, so
    // nothing trembles.
    struct Circle {
        Vector2 Middle{};
        float Radius = 0;
        bool GivesWay = false;
        MetaObject* Shown = nullptr;
        bool HasSide = false;  // it has gone aside before, and lies a little on that side now
        Vector2 Place{};       // from where it gives way
        float At = INFINITY;   // the radius of the smallest place there. It needn't leave larger ones, such as the star
    };
    static void MakeRoom(std::vector<Circle>& circles);  // sorts them, too
    // Somebody who flies. `Way` is what lies before them.
    struct Flight {
        Vector2 Place{}, Aside{}, Way{};
    };
    // How far they must be aside, so that they touch none of the fixed ones. At their goal they stop before it.
    static Vector2 WayRound(const Flight& flight, std::span<const Circle> circles);
private:
    const MetaView& mView;                    // which owns this
    std::vector<Circle> mCircles, mStanding;  // the second: those that don't fly, as they stood last
    Vector2 mUnit{1}, mMiddle{};              // of the map, in which all circles are seen
    std::vector<MetaObject*> mFlying;
    float mWait = 0;
};

}  // namespace qd
