#pragma once
#include "Game/Accounts/PlatformComms.h"
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Store/CoinOffer.h"
#include "Game/Controllers/Countdown.h"
#include <map>

namespace qd {

// The coins and packs that are sold for money. The server says which, the platform for how much; one is paid for at a
// time. A payment that has begun is cancelled at the server only if it has failed, so what was paid for comes even if
// the store is closed meanwhile. Dialogs read "offers.ID" in its node.
class BuyCoinsController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr Text TAG = "BuyCoins";

    enum class Payment { NONE, ASKED, PAID };  // ASKED: the platform works on it; PAID: the coins are on their way

    void Init() override;
    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }

    // The player has opened the store. The server answers with the line that opens it, perhaps twice: `TakeAsked` is
    // true for such an answer.
    void NoteAsked() { ++mAsked; }
    bool TakeAsked();

    std::string RequestOffers();                                      // returns the id of the request
    const std::vector<CoinOffer>& Offers() const { return mOffers; }  // in the order of the store
    const CoinOffer* FindOffer(Text id) const;
    bool ShowProprietor() const { return mShowProprietorCard; }
    int ActiveTransactionId() const { return mTransactionId; }
    Payment CurrentPayment() const { return mPayment; }
    bool RequestPurchase(Text offerId);  // false: it can't be bought, or another one is being paid for
    // What the player has paid for. `CompletedTransaction` returns it once the server has delivered it, for the message
    // to the player.
    struct Thing {
        std::string Type;
        int64_t Quantity;
        std::string OfferType = {};  // tells a commander from experience for a commander
    };
    struct Goods {
        std::string Name;  // of a pack
        std::vector<Thing> Things;
    };
    Goods CompletedTransaction();
    void SetStatusText(Text text);   // what is seen while cards or a payment are awaited
    void CancelCurrentTransation();  // does nothing once a payment has begun

    Event<Text, bool, Text> OnOffersReceived;  // the request, whether there are any, and what else to say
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
    // by their places in the data tree
    std::map<std::string, std::unique_ptr<Countdown>, std::less<>> mGroupTimers;
    Countdown mCloseTimer{*this, "offerCloseTimer"}, mPricingTimeout{*this}, mPaymentTimeout{*this};
    std::string mCurrentRequestId, mListedRequestId;
    int mTransactionId = -1, mAsked = 0;
    double mAnswered = -1;  // when the server's line that opens the store came, in seconds
    Payment mPayment = Payment::NONE;
    Goods mGoods;  // what the current payment is for
    bool mShowProprietorCard = false, mCanPurchase = false;
    static inline int sUniqueRequestIdCounter = 0;
};

}  // namespace qd
