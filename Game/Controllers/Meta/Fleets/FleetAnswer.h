#pragma once
#include "Game/Controllers/Patience.h"

namespace qd {

class FleetOrder;
class MetaFleetController;
class ProxyFleet;

// What became of the last order that one of the player's fleets got on a map. No map says "done", but whatever it tells
// of the fleet behind the order is the answer. Receipts of the map's server show what is older, and that it has handled
// the order: one that changes nothing is done then. Of ten seconds without an answer the player reads.
class FleetAnswer : public Disposable {
public:
    explicit FleetAnswer(ProxyFleet& fleet);
    void Dispose() override;
    void Await(const FleetOrder& order);  // it has just been sent
    void AwaitFromBase();                 // that was asked to call it back, wherever it is
    bool IsAwaited() const { return mSilence->IsWaiting(); }
    // Empty: it isn't known here, as after a new start.
    const std::string& LastOrder() const { return IsAwaited() ? mOrder : mObeyed; }
    void OnTold();  // anything, by its map
    void OnMapGone();
    void OnArrived();  // on another map, or that tells of it anew
    // What it does now of itself, such as the order with which it left. A fight or its base end whatever it was told.
    void GoOnWith(std::string order = {});
private:
    void Begin();
    void Look();
    void ShowWhetherAwaited();  // in the fleet's node
    void OnObeyed();
    bool HasReceipt(int question) const;
    bool MaySayNothing() const;
    const MetaFleetController* There() const;
    ProxyFleet& mFleet;                                                       // which owns this
    const Ref<Patience> mSilence = New<Patience>(Patience::From::ELSEWHERE);  // it flies on meanwhile
    std::string mOrder, mObeyed;  // the last one, and the last one that was answered
    int mQuestion = 0;            // behind it
    bool mIsForWarp = false;      // it flies on behind its warp
};

}  // namespace qd
