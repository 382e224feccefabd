#pragma once
#include "Game/Visual/MapRing.h"
#include "Game/Visual/MapRoute.h"

namespace qd {

class MetaFleet;
class MetaObject;
class MetaView;

// An order that the player draws on a map, from one of their fleets to a place or a target. The map's view owns and
// updates it.
class FleetDrag : public Disposable {
public:
    explicit FleetDrag(MetaView& view);
    void Dispose() override;
    void Update(float dt);
    void Begin(MetaFleet& fleet);
    void Finish();  // gives the order
    void End();     // gives no order
    bool IsRunning() const { return mIsRunning; }
private:
    MetaObject* Target() const;  // the object under the finger, or null if the order is for the place itself
    // whether the finger is at the fleet itself or on the HUD
    bool IsCancelledHere() const;
    MetaView& mView;
    WeakRef<MetaFleet> mFleet;
    const Ref<MapRoute> mRoute = New<MapRoute>();
    const Ref<MapRing> mRing = New<MapRing>();
    bool mIsRunning = false;
};

}  // namespace qd
