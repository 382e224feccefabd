#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"
#include <vector>

namespace qd {

class MetaObject;
class MetaView;

// Makes room on a map: fleets that stand still move a little aside, so that they cover neither each other nor the place at which they
// are. What flies, flies where it is. A job of the map's view.
class StandingRoom : public Disposable {
public:
    explicit StandingRoom(const MetaView& view) : mView(view) {}
    void Update(float dt);

    // Circles in a plane, those that are fixed and those that give way. The result is the same for the same circles, so nothing trembles.
    struct Circle {
        Vector2 Middle{};
        float Radius = 0;
        bool GivesWay = false;
        MetaObject* Shown = nullptr;
    };
    static void MakeRoom(std::vector<Circle>& circles);             // sorts them, too
private:
    const MetaView& mView;                              // which owns this
    std::vector<Circle> mCircles;
    float mWait = 0;
};

}  // namespace qd
