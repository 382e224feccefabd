#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/PriceQuote.h"

namespace qd {

class PendingOrder;

// The store in which players pay with coins. It sells packs of resources, and hours in which nobody can attack the
// player. While the store is open, the server sends its packs and all changes of them; they are below "obj" in this
// object's part of the data tree. The player can buy only one pack at a time. "isBuying" stays 1 for a moment after a
// purchase, so that a second tap doesn't buy another pack.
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
    // What the pack contains, and its price. Empty if the pack isn't for sale.
    PriceQuote QuoteOf(std::string_view type) const;
    // Buys the pack, but only if its contents and price are still `agreed`. If not, a message tells the player. Returns
    // false if nothing was ordered.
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
    int mCoins = 0;
    Countdown mPause{*this};
};

}  // namespace qd
