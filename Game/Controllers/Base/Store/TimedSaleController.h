#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Utils/Prices/PriceQuote.h"

namespace qd {

// A finished ship that is for sale for some days. Its node has the price as "cost", the earlier price as "baseCost",
// the "timer", and the ship's parts as "parts.N". The server removes the object once the ship is sold or the sale is
// over.
class TimedSaleController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr Text CONTEXT_TIMER = "timer";

    static std::vector<Ref<TimedSaleController>> All();  // all sales of the player's base
    static Ref<TimedSaleController> Find();  // the sale that is shown; at first, it is the one that lasts longest
    static void ShowNext();

    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }

    PriceQuote Offered() const;  // the ship and its price, as they are now
    // False: the ship is already bought or being bought, or it has become more expensive. In the latter case the player
    // is told.
    bool PurchaseOffer(const PriceQuote& agreed);
    bool IsWaiting() const { return mAnswer->IsWaiting(); }
    bool IsPurchased() const { return mIsBought || mAnswer->IsWaiting(); }

    Event<TimedSaleController&> OnPurchaseSuccess;
    Event<> OnPurchaseCancel;
private:
    static constexpr Logger log = Log::GetLoggerForClass<TimedSaleController>();
    static const LineTable<TimedSaleController> EVENTS;
    void ListParts();
    void ShowDiscount();
    void ResponseOnRemaining(int seconds);
    void ResponseOnFull(LineSubject, Text type);
    void ResponseOnFailed();
    void ResponseOnCancelled() { mAnswer->End(); }
    void ResponseOnBought();
    void OnWaited();
    void OnSaleEnded() { PendingOrder::DisposeOnceAnswered(*this, Id()); }
    void Refuse(Text message);

    Countdown mTimer{*this, CONTEXT_TIMER};
    const Ref<PendingOrder> mAnswer = New<PendingOrder>();
    bool mIsBought = false;
};

}  // namespace qd
