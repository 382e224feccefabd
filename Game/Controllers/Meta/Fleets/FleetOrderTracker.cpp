#include "Game/Controllers/Meta/Fleets/FleetOrderTracker.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Doors/RootView.h"

namespace qd {

FleetOrderTracker::FleetOrderTracker(ProxyFleet& fleet) : mFleet(fleet) {
    fleet.OnContextMenuStateChange.Add<&FleetOrderTracker::CheckAck>(this);
}

void FleetOrderTracker::Dispose() {
    mPendingOrder->Dispose();
    Disposable::Dispose();
}

const MetaFleetController* FleetOrderTracker::MapFleet() const { return mFleet.MetaFleet(); }

static bool IsWarping(const MetaFleetController& there) {
    return there.ActivityState() == MetaObjectController::ACTIVITY_WARP;
}

static bool FliesToGate(const MetaFleetController& there) {
    constexpr float SAME_PLACE_DISTANCE = 20;
    const auto isGate = [&](const MetaObjectController& object) {
        return (dynamic_cast<const SectorPlanetController*>(&object)
                   || dynamic_cast<const SectorWarpGateController*>(&object))
            && distance(object.Pos(), there.EndPos()) < SAME_PLACE_DISTANCE;
    };
    return there.IsMoving() && there.Controller()->FindObj<MetaObjectController>(isGate);
}

// ---- Orders ----

void FleetOrderTracker::Await(const FleetOrder& order) {
    mOrder = order.OnMap();
    mIsForWarp = order.IsRecall() && IsWarping(*MapFleet());
    Begin();
}

void FleetOrderTracker::Begin() {
    const Ref<SectorGatewayConnection> comms = MapFleet()->Comms();
    mAckNumber = comms->LastAckRequest();
    comms->OnAck.Remove<&FleetOrderTracker::CheckAck>(this);
    comms->OnAck.Add<&FleetOrderTracker::CheckAck>(this);
    mPendingOrder->End();
    (void)mPendingOrder->Begin(mFleet.Id(), Call::Make<&FleetOrderTracker::ShowWhetherAwaited>(this));
    ShowWhetherAwaited();
}

void FleetOrderTracker::ShowWhetherAwaited() {
    if (mFleet.CurrentContext()) mFleet.Node().SetItem("awaitsAnswer", IsAwaited() ? 1 : 0);
}

void FleetOrderTracker::AwaitFromBase() {
    mOrder = FleetOrder::Recall().OnMap();
    mLastObeyedOrder.clear();  // if this order isn't answered, nobody knows which order the fleet follows
    mIsForWarp = false;
    mPendingOrder->End();
    (void)mPendingOrder->BeginWithAck(mFleet.Id(), Call::Make<&FleetOrderTracker::ShowWhetherAwaited>(this));
    ShowWhetherAwaited();
}

// If the map is closed before it has answered, nobody knows whether the fleet follows the new order or the one before.
void FleetOrderTracker::OnMapGone() {
    if (IsAwaited()) mLastObeyedOrder.clear();
    mPendingOrder->End();
}

// A fleet that was called back during a warp can only obey once it has arrived on the next map. So the answer is
// awaited from that map.
void FleetOrderTracker::OnArrived() {
    if (!std::exchange(mIsForWarp, false)) return;
    (void)MapFleet()->Comms()->RequestAck(MapFleet()->MapId());
    mLastObeyedOrder.clear();
    Begin();
    CheckAck();
}

void FleetOrderTracker::SetLastOrder(std::string order) {
    mLastObeyedOrder = std::move(order);
    mIsForWarp = false;
}

// ---- Answers ----

bool FleetOrderTracker::HasAck(int number) const {
    const MetaFleetController* there = MapFleet();
    return there && there->Comms()->HasAck(there->MapId(), number);
}

void FleetOrderTracker::OnMapLine() {
    const bool isAboutOthers = mOrder == FleetOrder::DisbandEscort().OnMap();
    if (IsAwaited() && !isAboutOthers && HasAck(mAckNumber - 1)) OnObeyed();
}

void FleetOrderTracker::CheckAck() {
    if (IsAwaited() && HasAck(mAckNumber) && MayChangeNothing()) OnObeyed();
}

void FleetOrderTracker::OnObeyed() {
    mLastObeyedOrder = mOrder;
    mPendingOrder->End();
}

// Whether the fleet may have obeyed although the map has sent no line about it. This is so if the fleet already did
// what was ordered, or will do so after its warp.
bool FleetOrderTracker::MayChangeNothing() const {
    const MetaFleetController& there = *MapFleet();
    if (mOrder == mLastObeyedOrder || mIsForWarp) return true;
    if (!there.IsMoving() && mOrder == FleetOrder::Move(there.Pos(), there.MapId()).OnMap()) return true;
    if (mOrder == FleetOrder::DisbandEscort().OnMap()) return mFleet.EscortState() == 0;
    return mOrder == FleetOrder::Recall().OnMap() && (IsWarping(there) || there.FliesHome() || FliesToGate(there));
}

}  // namespace qd
