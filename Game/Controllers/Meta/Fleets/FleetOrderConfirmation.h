#pragma once
#include "Game/Controllers/PendingOrder.h"

namespace qd {

class FleetOrder;
class MetaFleetController;
class ProxyFleet;

// Finds out whether one of the player's fleets has obeyed its last order. The servers of maps don't confirm orders: the
// first line about the fleet after the order counts as the answer. One acknowledgement is requested before the order,
// to tell this line from older ones. Another is requested after the order, because an order that changes nothing gets
// no other answer. If no answer comes within ten seconds, a message tells the player.
class FleetOrderConfirmation : public Disposable {
public:
    explicit FleetOrderConfirmation(ProxyFleet& fleet);
    void Dispose() override;
    void Await(const FleetOrder& order);  // call it once the order is sent
    void AwaitFromBase();                 // call it once the base has been asked to call the fleet back from any map
    bool IsAwaited() const { return mPendingOrder->IsWaiting(); }
    // Empty while the order isn't known, for example after the client was started again.
    const std::string& LastOrder() const { return IsAwaited() ? mOrder : mObeyed; }
    void OnMapLine();  // call it when the fleet's map has sent a line about the fleet
    void OnMapGone();
    // call it when the fleet's object on a map was created, after a warp or because the map was sent again
    void OnArrived();
    // Sets the fleet's last obeyed order without sending it, for example the order with which the fleet left the base.
    // An empty text means that the fleet has no order, because a fight or the return to the base ends every order.
    void GoOnWith(std::string order = {});
private:
    void Begin();
    void CheckAck();
    void ShowWhetherAwaited();  // writes to the fleet's node whether an answer is awaited
    void OnObeyed();
    bool HasAck(int number) const;
    bool MaySayNothing() const;
    const MetaFleetController* MapFleet() const;
    ProxyFleet& mFleet;  // the owner of this object
    // Shows a message when the server doesn't answer an order.
    const Ref<PendingOrder> mPendingOrder = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    std::string mOrder, mObeyed;  // the last order, and the last one that was answered
    int mAckNumber = 0;           // the number of the acknowledgement after the order
    bool mIsForWarp = false;      // set for a recall during a warp, which the fleet obeys only on the next map
};

}  // namespace qd
