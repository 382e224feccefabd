#pragma once
#include "Game/Accounts/PlatformComms.h"
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Store/CoinOffer.h"
#include "Game/Controllers/Countdown.h"
#include <map>

namespace qd {

// The coins and packs that are sold for money. The server says which there are, and the platform what they cost. The
// player can pay for only one at a time. Once a payment has begun, it is cancelled at the server only if it fails, so
// the player gets what they have paid for even if the store is closed meanwhile. Dialogs read "offers.ID" in this
// object's node.
class BuyCoinsController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr Text TAG = "BuyCoins";

    // ASKED: the platform handles the payment; PAID: the coins are on their way
    enum class Payment { NONE, ASKED, PAID };

    void Init() override;
    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }

    // Call `NoteAsked` when the player opens the store. The server answers with the line that opens the store,
    // sometimes twice. `TakeAsked` says whether such a line is the answer to the player.
    void NoteAsked() { ++mAsked; }
    bool TakeAsked();

    std::string RequestOffers();                                      // returns the id of the request
    const std::vector<CoinOffer>& Offers() const { return mOffers; }  // in the order of the store
    const CoinOffer* FindOffer(Text id) const;
    bool ShowProprietor() const { return mShowProprietorCard; }
    int ActiveTransactionId() const { return mTransactionId; }
    Payment CurrentPayment() const { return mPayment; }
    bool RequestPurchase(Text offerId);  // false: the offer can't be bought, or the player is paying for another one
    // What the player has paid for. Once the server has delivered it, `CompletedTransaction` returns it for the message
    // to the player.
    struct Thing {
        std::string Type;
        int64_t Quantity;
        std::string OfferType = {};  // distinguishes a commander from experience for a commander
    };
    struct Goods {
        std::string Name;  // the name of a pack
        std::vector<Thing> Things;
    };
    Goods CompletedTransaction();
    void SetStatusText(Text text);   // the text that the store shows while it waits for offers or for a payment
    void CancelCurrentTransation();  // does nothing once a payment has begun

    Event<Text, bool, Text> OnOffersReceived;  // the request's id, whether there are offers, and a message
    Event<> OnOfferTimedOut;                   // the listed offers are no longer for sale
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
    void OnPaymentForgotten();
    void Answer(bool isGood, Text problem);
    void ClearOffers();
    void SetStatus(Text title, Text text);

    std::vector<CoinOffer> mOffers;
    // The timers of limited groups of offers, by their paths in the data tree.
    std::map<std::string, std::unique_ptr<Countdown>, std::less<>> mGroupTimers;
    Countdown mCloseTimer{*this, "offerCloseTimer"}, mPricingTimeout{*this}, mPaymentTimeout{*this};
    std::string mCurrentRequestId, mListedRequestId;
    int mTransactionId = -1, mAsked = 0;
    double mAnswered = -1;  // when the server has last sent the line that opens the store, in seconds
    Payment mPayment = Payment::NONE;
    Goods mGoods;  // what the current payment is for
    bool mShowProprietorCard = false, mCanPurchase = false;
    static inline int sUniqueRequestIdCounter = 0;
};

}  // namespace qd
