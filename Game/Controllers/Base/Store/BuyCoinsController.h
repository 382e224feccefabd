#pragma once
#include "Game/Accounts/PlatformComms.h"
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Store/CoinOffer.h"
#include "Game/Controllers/Countdown.h"
#include <map>

namespace qd {

// The coins and packs that are sold for money. The server sends the list. The prices come from the store of the
// player's device. The player can only pay for one thing at a time. If they close the dialog during a payment, the
// order goes on, so that they get what they have paid for.
class BuyCoinsController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr Text TAG = "BuyCoins";

    // `ASKED`: the store of the player's device handles the payment. `PAID`: the player has paid, and waits for the
    // coins.
    enum class Payment { NONE, ASKED, PAID };

    void Init() override;
    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }

    // Call `NoteStoreRequested` when the player opens the store. The server answers with the message that it also sends
    // to open the store without a request. Call `TakeStoreRequest` for each such message. It returns true if the
    // message is an answer, even if the server has sent it twice.
    void NoteStoreRequested() { ++mRequests; }
    bool TakeStoreRequest();

    std::string RequestOffers();
    const std::vector<CoinOffer>& Offers() const { return mOffers; }
    const CoinOffer* FindOffer(Text id) const;
    bool ShowProprietor() const { return mShowProprietorCard; }
    int ActiveTransactionId() const { return mTransactionId; }
    Payment CurrentPayment() const { return mPayment; }
    // false: the offer can't be bought now, or the player is already paying for one
    bool RequestPurchase(Text offerId);
    // What the player has paid for. `CompletedTransaction` returns it once the server has delivered it.
    struct ReceivedItem {
        std::string Type;
        int64_t Quantity;
        std::string OfferType = {};  // says whether this is a commander, or experience for a commander
    };
    struct PurchasedPack {
        std::string Name;  // the pack's name; empty if it isn't a pack
        std::vector<ReceivedItem> Items;
    };
    PurchasedPack CompletedTransaction();
    void SetStatusText(Text text);   // the store shows this text while it waits for offers or for a payment
    void CancelCurrentTransation();  // does nothing if a payment has already begun

    // the request's id, whether there are offers, and a message for the player
    Event<Text, bool, Text> OnOffersReceived;
    Event<> OnOfferTimedOut;
    Event<OfferResult, Text> OnPurchaseAnswered;
private:
    static constexpr Logger log = Log::GetLoggerForClass<BuyCoinsController>();
    static const LineTable<BuyCoinsController> EVENTS;
    void ResponseOnOffer(LineSubject, Text requestId, float remTime, RestOfLine group);
    void ResponseOnFailedFlags(LineSubject, Text requestId);
    void ResponseOnStoreDisabled();
    void ReadTheme(Text theme);
    bool ReadOffer(const std::string& id, const Json& json);
    void ResponseOnSKUPricingReceived(const OfferPricingResponse& response);
    void ResponseOnPurchase(const OfferPurchaseResponse& response);
    void OnSkuPricingTimeout();
    void OnOfferClosed();
    void OnGroupEnded();
    void OnPaymentTimeout();
    void Answer(bool isGood, Text problem);
    void ClearOffers();
    void SetStatus(Text title, Text text);

    std::vector<CoinOffer> mOffers;
    // The timers of groups of offers that are sold for a limited time, by their paths in the data tree.
    std::map<std::string, std::unique_ptr<Countdown>, std::less<>> mGroupTimers;
    Countdown mCloseTimer{*this, "offerCloseTimer"}, mPricingTimeout{*this}, mPaymentTimeout{*this};
    std::string mCurrentRequestId, mListedRequestId;
    int mTransactionId = -1, mRequests = 0;
    double mAnswered = -1;  // when the server last sent the message that opens the store, in seconds
    Payment mPayment = Payment::NONE;
    PurchasedPack mGoods;
    bool mShowProprietorCard = false, mCanPurchase = false;
    static inline int sUniqueRequestIdCounter = 0;
};

}  // namespace qd
