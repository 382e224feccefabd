// An order of the player that costs something, and the buttons for it: `Parts/BuyButtons`, also in `Parts/BuyBar`.
#pragma once
#include "Game/Utils/Prices/PriceQuote.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Base/Call.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// Holds the path of the price whose missing resources the player wants to buy.
inline constexpr std::string_view ORDERED_COST = "dialog.order.cost";

// What is ordered, at which building, for which price, and how to send it. `Send` is bound to the ordered item, so it
// can't order anything else by the time the player confirms.
struct Order {
    // `BUYS_MISSING`: the server offers the missing resources for coins, and then does the work.
    enum class Way { USUAL, AT_ONCE, BUYS_MISSING };
    using Sender = CallWith<Way>;
    std::string Item;           // such as "/objects.RES_A", or the path of a design, whose name is shown in questions
    std::string Cost = "cost";  // the key of the price in `Item`
    std::string Worker = {};    // id of the building that does the work; empty if a new one is built
    std::string Reason = {};    // what the coins are spent for, for statistics, such as "research"
    Ref<Sender> Send = nullptr;
    bool IsPossible = true;  // false if something other than the price prevents the order
    // Shows whatever else the player should know before the order, and then processes the call that it gets.
    Ref<CallWith<Ref<Call>>> AskFirst = nullptr;
};

// The buttons with which the player gives an order. They show whether the resources suffice, when coins are offered,
// and what must be asked first. After a press, the buttons react at once, and further presses have no effect until the
// server has answered.
class OrderButtons : public ContextBindComponent {
    DESCRIBED(OrderButtons, ContextBindComponent)
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Begin);
    // shown instead of the usual button while resources are missing
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Missing);
    // shown instead of `m_Begin` and `m_Missing` while the mines hold the missing resources
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Mines);
    // on `m_Missing`: says when the mines will have produced the missing resources
    REQUIRED_FIELD(WeakRef<Label>, m_Soon);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_AtOnce);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Boost);  // starts the work, and then offers time tokens
    FIELD(bool, m_Closes) = true;                        // closes the dialog when the order is sent
    METHOD(OnBeginClick);
    METHOD(OnAtOnceClick);
    METHOD(OnBoostClick);
    METHOD(OnMinesClick);
    DESCRIBED_END
public:
    OrderButtons() { UpdateBeforeLayout = true; }
    void SetOrder(Order order);  // may be called again at any time
    void DisableAll();           // to be called while the next price isn't known; lasts until `SetOrder`
    bool IsWaiting() const { return mIsSent; }
    bool OffersMines() const { return m_Mines->Object().IsActive(); }
    void OnBeginClick();
    void OnAtOnceClick();
    void OnBoostClick();
    void OnMinesClick();
protected:
    void OnFrame() override;
    std::string_view GetBindString() override { return mBinding; }
    void UpdateValue(Context& context) override;
private:
    enum class Tokens { NONE, ARE_OFFERED };  // whether time tokens are offered once the work has begun
    void Press(Order::Way way, Tokens tokens = Tokens::NONE);
    void WishForTokens() const;
    void Begin(Order::Way way);
    // `coins` is what the player has agreed to pay at most.
    void OnConfirmed(Ref<Order::Sender> send, std::string_view item, int coins);
    void Send(const Ref<Order::Sender>& send, Order::Way way);
    void OnOfferAnswered(bool isBought);
    void EndWaiting();
    void Refresh();
    void ShowMines();
    bool IsAgreedTo(std::string_view item) const;
    Order mOrder;
    ShownQuote mShown;
    PriceQuote mAgreed;  // the price and content at the time of the press
    std::string mBinding;
    Tokens mTokens = Tokens::NONE;
    bool mIsSent = false, mIsBuying = false, mLacksResources = false;
    double mSentAt = -1;  // when an order for this item was last sent
};

// Sends an order, and tells the player if the server doesn't answer. False if the building's last order hasn't been
// answered yet.
bool SendOrder(const Ref<Order::Sender>& send, Order::Way way, std::string_view worker, Ref<Call> onEnd = nullptr);

}  // namespace qd
