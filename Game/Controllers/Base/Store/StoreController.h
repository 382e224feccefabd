#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/PriceQuote.h"

namespace qd {

class PendingOrder;

// Packs of resources, and hours without attacks, which the server sells for coins. It lists them below "obj" in its
// node, by their types, once it is asked for them, and follows changes until it is told that nobody looks any more. One
// is bought at a time: "isBuying" is 1 until the coins are gone, or the server refuses or doesn't answer, and a moment
// longer, so that a hasty second tap buys nothing more.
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
    // what the pack holds and costs now; empty when it isn't sold
    PriceQuote QuoteOf(std::string_view type) const;
    // Buys the pack only as the player has agreed to it, and tells them if it has changed. False: nothing was ordered.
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
    int mCoins = 0;  // what the player had before the purchase
    Countdown mPause{*this};
};

}  // namespace qd
