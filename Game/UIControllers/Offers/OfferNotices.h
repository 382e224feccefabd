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

// Tells the player of gifts, parcels and sales, and opens gifts that wait once nothing else goes on. One for each
// session.
class OfferNotices : public Disposable {
public:
    explicit OfferNotices(BaseController& base);
    static void ShowOffer();  // the market's offer or a pack of the coin store, once the player has time
private:
    bool HoldBack(const Ref<Call>& notice);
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
    // `mShipSale` is the one in the notice, `mWatchedSale` the last one to whose events this has subscribed.
    std::string mShipSale, mWatchedSale;
    NoticeSlot mGifts, mSale, mCoinSale, mShipNotice, mRank;
    bool mIsRankLent = false;
    std::vector<Ref<Call>> mHeldBack;  // notices that wait until lessons are over
    struct Parcel {
        WeakRef<ActiveEngagement> Sent;
        NoticeSlot Notice;
    };
    std::vector<Parcel> mParcels;
    std::map<std::string, NoticeSlot, std::less<>> mTimedOffers;  // of the market, by their ids
};

}  // namespace qd
