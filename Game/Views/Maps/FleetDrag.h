#pragma once
#include "Game/Visual/MapRing.h"
#include "Game/Visual/MapWay.h"

namespace qd {

class MetaFleet;
class MetaObject;
class MetaView;

// An order that a finger draws on a map: from one of the player's fleets to a place, or to what the fleet is to deal
// with there. A job of the map's view.
class FleetDrag : public Disposable {
public:
    explicit FleetDrag(MetaView& view);
    void Dispose() override;  // without an order
    void Update(float dt);
    void Begin(MetaFleet& fleet);
    void Finish();  // with the order
    void End();     // without
    bool IsRunning() const { return mIsRunning; }
private:
    MetaObject* Target() const;  // null: the finger means the place
    bool IsTried() const;        // dropped here it is no order: at the fleet itself, or on the display
    MetaView& mView;
    WeakRef<MetaFleet> mFleet;
    const Ref<MapWay> mWay = New<MapWay>();
    const Ref<MapRing> mRing = New<MapRing>();  // around what the order means
    bool mIsRunning = false;
};

}  // namespace qd
