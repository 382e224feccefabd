#pragma once
#include "Game/Controllers/PendingOrder.h"

namespace qd {

class FleetOrder;
class MetaFleetController;
class ProxyFleet;

// Whether the last order to one of the player's fleets on a map was obeyed. Servers of maps don't confirm orders: the
// first line about the fleet after the order counts as the answer. An acknowledgement is requested before the order, to
// tell such a line from older ones, and after it, as an order that changes nothing gets no other answer. After ten
// seconds without an answer the player is told.
class FleetAnswer : public Disposable {
public:
    explicit FleetAnswer(ProxyFleet& fleet);
    void Dispose() override;
    void Await(const FleetOrder& order);  // call it once the order is sent
    void AwaitFromBase();                 // the base was asked to call the fleet back, wherever it is
    bool IsAwaited() const { return mPendingOrder->IsWaiting(); }
    // Empty while unknown, for example after a restart of the client.
    const std::string& LastOrder() const { return IsAwaited() ? mOrder : mObeyed; }
    void OnMapLine();  // its map has sent a line about the fleet
    void OnMapGone();
    void OnArrived();  // a map tells of the fleet now: another one, or the same one again
    // Sets what counts as its last obeyed order without sending one, such as the order with which it left the base.
    // Empty: none, as a fight or the return to the base ends any order.
    void GoOnWith(std::string order = {});
private:
    void Begin();
    void CheckAck();
    void ShowWhetherAwaited();  // in the fleet's node
    void OnObeyed();
    bool HasAck(int number) const;
    bool MaySayNothing() const;
    const MetaFleetController* There() const;
    ProxyFleet& mFleet;  // the owner of this object
    // tells the player when the server doesn't answer an order
    const Ref<PendingOrder> mPendingOrder = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    std::string mOrder, mObeyed;  // the last order, and the last one that was answered
    int mAckNumber = 0;           // the number of the acknowledgement after the order
    bool mIsForWarp = false;      // a recall during a warp, which the fleet obeys only on the next map
};

}  // namespace qd
