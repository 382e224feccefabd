#pragma once
#include "Game/Controllers/NoticeSlot.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include <map>

namespace qd {

class ActiveEngagement;
class BaseController;
class Context;
class FWRController;
class ItemMarketController;
class PurchaseManagerController;
class TimedSaleController;

// Shows notices about sales, and about gifts and parcels from the server. A parcel is a gift that the player can take
// for a limited time. There is one object for each session.
class OfferNotices : public Disposable {
public:
    explicit OfferNotices(BaseController& base);
    // Opens the market's offer when the player isn't busy. If the market has none, opens the offer for a pack of coins.
    static void ShowOffer();
private:
    bool DelayUntilTutorialEnds(const Ref<Call>& notice);
    void ShowHeldBack();
    void ResponseOnGifts(FWRController& gifts, float time, bool mustCollect);
    void ResponseOnGiftTimer(FWRController& gifts);
    void ResponseOnGiftTimerEnd(FWRController& gifts);
    void ResponseOnParcel(ActiveEngagement& parcel);
    void ShowParcel(Ref<ActiveEngagement> sent);
    void ResponseOnMarketSale(ItemMarketController& market);
    void CloseMarketSale() { mSale.Close(); }
    void ResponseOnDirectPurchaseFail(
        std::string_view key, std::string_view category, std::string_view reason, ItemMarketController& market);
    void ResponseOnPackOffer(PurchaseManagerController& manager);
    void CloseCoinSale() { mCoinSale.Close(); }
    void FollowShipSale();
    void FollowRank();
    void ResponseOnShipBought(TimedSaleController& sale);
    void OpenGifts();
    void ForgetEndedParcels();
    void ResponseOnTimedOffer(std::string_view id, std::string_view path, Context& offer);
    void ShowTimedOffer(std::string_view id, std::string_view path);
    void ResponseOnTimedOfferEnd(std::string_view id);
    void ShowCoinSale(const PurchaseManagerController& manager);
    // `mShipSale` is the id of the sale in the notice. `mWatchedSale` is the id of the sale whose events this object
    // handles.
    std::string mShipSale, mWatchedSale;
    NoticeSlot mGifts, mSale, mCoinSale, mShipNotice, mRank;
    bool mIsRankLent = false;
    std::vector<Ref<Call>> mDelayedNotices;  // notices that are delayed until the tutorial is over
    struct Parcel {
        WeakRef<ActiveEngagement> Sent;
        NoticeSlot Notice;
    };
    std::vector<Parcel> mParcels;
    // notices about timed offers of the market, by the offers' ids
    std::map<std::string, NoticeSlot, std::less<>> mTimedOffers;
};

}  // namespace qd
