#pragma once
#include "Game/Controllers/PendingOrder.h"

namespace qd {

class FleetOrder;
class MetaFleetController;
class ProxyFleet;

// Finds out whether a fleet of the player has obeyed its last order. The server doesn't confirm orders, but sends a
// message about the fleet when the fleet obeys. Acknowledgements before and after the order show which messages belong
// to it. If no answer comes within ten seconds, the player is told.
class FleetOrderTracker : public Disposable {
public:
    explicit FleetOrderTracker(ProxyFleet& fleet);
    void Dispose() override;
    void Await(const FleetOrder& order);
    void AwaitFromBase();  // call it after the base was asked to call the fleet back
    bool IsAwaited() const { return mPendingOrder->IsWaiting(); }
    // Empty if the order isn't known, as after a restart of the game.
    const std::string& LastOrder() const { return IsAwaited() ? mOrder : mLastObeyedOrder; }
    void OnMapLine();
    void OnMapGone();
    // Call it when the fleet's object on a map was created: after a warp, or because the server has sent the map again.
    void OnArrived();
    // Sets the order that the fleet already follows, without sending it. Empty: the fleet has no order.
    void SetLastOrder(std::string order = {});
private:
    void Begin();
    void CheckAck();
    void ShowWhetherAwaited();
    void OnObeyed();
    bool HasAck(int number) const;
    bool MayChangeNothing() const;
    const MetaFleetController* MapFleet() const;
    ProxyFleet& mFleet;
    const Ref<PendingOrder> mPendingOrder = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    std::string mOrder, mLastObeyedOrder;  // the last order, and the last order that was answered
    int mAckNumber = 0;                    // the number of the acknowledgement after the order
    bool mIsForWarp = false;               // the fleet was called back during a warp, and can only obey on the next map
};

}  // namespace qd
