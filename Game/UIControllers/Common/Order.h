// One wish of the player that costs something, and the buttons that take it: `Parts/BuyButtons`, also in
// `Parts/BuyBar`.
#pragma once
#include "Game/Utils/Prices/Deal.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Base/Call.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// Holds the path of the price whose missing resources the player wants to buy.
inline constexpr std::string_view ORDERED_COST = "dialog.order.cost";

// What is ordered, at which building, for which price, and how to send it. `Send` is bound to what the order is about,
// so what was asked is what is done.
struct Order {
    // BUYS_MISSING: the server offers the missing resources for coins, and goes on.
    enum class Way { USUAL, AT_ONCE, BUYS_MISSING };
    using Sender = CallWith<Way>;
    std::string Item;           // "/objects.RES_A", or a design: its name is asked about
    std::string Cost = "cost";  // the key of its price, in `Item`
    std::string Worker = {};    // the id of the building that does it; empty: a new one
    std::string Reason = {};    // of the coins that are spent, for the statistics: "research"
    Ref<Sender> Send = nullptr;
    bool IsPossible = true;  // but for its price
    // Tells whatever else the player should know, and goes on with the call that it gets.
    Ref<CallWith<Ref<Call>>> AskFirst = nullptr;
};

// The buttons decide whether the resources suffice, when coins are offered, and what is asked. A tap is answered at
// once. A second one does nothing until the server has answered, too.
class OrderButtons : public ContextBindComponent {
    DESCRIBED(OrderButtons, ContextBindComponent)
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Begin);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Missing);  // in its place while resources are missing
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Mines);    // the same while mines hold them
    REQUIRED_FIELD(WeakRef<Label>, m_Soon);                // on `m_Missing`: when they will
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_AtOnce);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Boost);  // begins, then the player chooses time tokens
    FIELD(bool, m_Closes) = true;                        // the dialog, once it is ordered
    METHOD(OnBeginClick);
    METHOD(OnAtOnceClick);
    METHOD(OnBoostClick);
    METHOD(OnMinesClick);
    DESCRIBED_END
public:
    OrderButtons() { UpdateBeforeLayout = true; }
    void SetOrder(Order order);  // as often as you like
    void Rest();                 // no button works until the next order, whose price isn't known yet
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
    enum class Tokens { NONE, ARE_OFFERED };  // once the work has begun
    void Press(Order::Way way, Tokens tokens = Tokens::NONE);
    void WishForTokens() const;
    void Begin(Order::Way way);
    // what the player has agreed to pay at most
    void OnConfirmed(Ref<Order::Sender> send, std::string_view item, int coins);
    void Send(const Ref<Order::Sender>& send, Order::Way way);
    void OnOfferAnswered(bool isBought);
    void EndWaiting();
    void Refresh();
    void ShowMines();
    bool IsAgreedTo(std::string_view item) const;
    Order mOrder;
    ShownDeal mShown;
    Deal mAgreed;  // as the button was pressed
    std::string mBinding;
    Tokens mTokens = Tokens::NONE;
    bool mIsSent = false, mIsBuying = false, mLacksResources = false;
    double mSentAt = -1;  // the last order of this item
};

// The player reads of it if the server doesn't answer. False: the worker's last order is under way.
bool SendOrder(const Ref<Order::Sender>& send, Order::Way way, std::string_view worker, Ref<Call> onEnd = nullptr);

}  // namespace qd
