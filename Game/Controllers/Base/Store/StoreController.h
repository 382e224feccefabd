#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/Deal.h"

namespace qd {

class Patience;

// Packs of resources and rests for the base, which the server sells for coins. It lists them below "obj" in its node,
// by their types, once it is asked for them, and follows changes until it is told that nobody looks any more. One is
// bought at a time: "isBuying" says so until the coins are gone, the server refuses, or says nothing, and a moment
// longer, in which a hasty second tap buys nothing more.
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
    Deal DealOf(std::string_view type) const;  // what a pack is now; nothing when it isn't sold
    // As the player has agreed to it, or not at all, and then they read so. False: nothing was ordered.
    bool PurchaseFromStore(std::string_view type, const Deal& agreed);

    Event<> OnStoreDataLoaded, OnPurchased;
private:
    void ResponseOnBaseChanged();
    void OnWaited();
    void OnRested() { Node().SetItem("isBuying", 0); }
    bool ResponseOnStoreLoaded();
    void ResponseOnStoreClosed();
    static const LineTable<StoreController> EVENTS;
    const Ref<Patience> mPatience;
    bool mStoreOpened = false;
    int mCoins = 0;  // before the purchase
    Countdown mRest{*this};
};

}  // namespace qd
