#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Utils/Prices/PriceQuote.h"

namespace qd {

// A finished ship that is for sale for a few days. "cost" in its node is the price, "baseCost" the earlier price,
// "timer" the time that is left, and "parts.N" are the ship's parts. The server removes this object when the ship is
// sold or the sale is over.
class TimedSaleController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr Text CONTEXT_TIMER = "timer";

    static std::vector<Ref<TimedSaleController>> All();
    // The sale that dialogs show now. At first, this is the one with the most time left.
    static Ref<TimedSaleController> Find();
    static void ShowNext();

    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }

    PriceQuote CurrentQuote() const;
    // Buys the ship. Returns false if it is already bought or being bought, or if it costs more than `agreed`.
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
