#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/PriceQuote.h"

namespace qd {

class PendingOrder;

// Packs of resources, and hours without attacks, which the server sells for coins. When the store opens, the server
// lists them below "obj" in this object's node, by their types. It sends changes until `CloseStore`. The player can buy
// only one pack at a time. "isBuying" is 1 until the coins are gone, the server refuses or it doesn't answer. It stays
// 1 for a moment after that, so that a second tap doesn't buy another pack.
class StoreController : public BaseObjectController {
public:
    static constexpr std::string_view TAG = "Store";
    StoreController();
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    bool IsOpen() const { return mStoreOpened; }
    void CloseStore();
    // What the pack holds and costs now; empty: it isn't sold.
    PriceQuote QuoteOf(std::string_view type) const;
    // Buys the pack if it is still what the player has agreed to. If it has changed, the player is told. False: nothing
    // was ordered.
    bool PurchaseFromStore(std::string_view type, const PriceQuote& agreed);

    Event<> OnStoreDataLoaded, OnPurchased;
private:
    void ResponseOnBaseChanged();
    void OnWaited();
    void OnPauseEnded() { Node().SetItem("isBuying", 0); }
    bool ResponseOnStoreLoaded();
    void ResponseOnStoreClosed();
    static const LineTable<StoreController> EVENTS;
    const Ref<PendingOrder> mPendingOrder;
    bool mStoreOpened = false;
    int mCoins = 0;  // how many coins the player had before the purchase
    Countdown mPause{*this};
};

}  // namespace qd
