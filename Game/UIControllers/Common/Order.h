// Orders that cost something, and the buttons with which the player gives them.
#pragma once
#include "Game/Utils/Prices/PriceQuote.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Base/Call.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// While the player is asked whether to buy missing resources for an order, this key in the data tree has the path of
// the order's price.
inline constexpr std::string_view ORDERED_COST_PATH = "dialog.order.cost";

// An order that costs something. `Send` always orders this item, even if the dialog shows another one before the player
// confirms.
struct Order {
    // `BUYS_MISSING`: the server offers the missing resources for coins, and begins the work once the player has paid.
    enum class Way { USUAL, AT_ONCE, BUYS_MISSING };
    using Sender = CallWith<Way>;
    std::string Item;           // the path of the item, such as "/objects.RES_A", or of a design
    std::string Cost = "cost";  // the key of the price in `Item`
    std::string Worker = {};  // id of the building that does the work, or empty for the construction of a new building
    std::string Reason = {};  // tells the statistics what coins are spent for, such as "research"
    Ref<Sender> Send = nullptr;
    bool IsPossible = true;  // false if something other than the price prevents the order
    // Called before the order is sent. May show a warning, and processes its argument when the player wants to go on.
    Ref<CallWith<Ref<Call>>> AskFirst = nullptr;
};

// The buttons with which the player gives an order. If the player lacks resources, they can buy them here for coins.
// After a press the buttons ignore further presses until the server has answered.
class OrderButtons : public ContextBindComponent {
    DESCRIBED(OrderButtons, ContextBindComponent)
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Begin);
    // replaces `m_Begin` while the player lacks resources; a press buys them for coins
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Missing);
    // replaces `m_Begin` and `m_Missing` while the mines contain the missing resources; a press collects them
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Mines);
    // a text on `m_Missing` that says when the mines will have produced the missing resources
    REQUIRED_FIELD(WeakRef<Label>, m_Soon);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_AtOnce);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Boost);  // starts the work, and then offers time tokens
    FIELD(bool, m_Closes) = true;
    METHOD(OnBeginClick);
    METHOD(OnAtOnceClick);
    METHOD(OnBoostClick);
    METHOD(OnMinesClick);
    DESCRIBED_END
public:
    OrderButtons() { UpdateBeforeLayout = true; }
    void SetOrder(Order order);
    // call this while the next price isn't known
    void DisableAll();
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
    enum class Tokens { NONE, ARE_OFFERED };  // whether the dialog for time tokens opens once the work has begun
    void Press(Order::Way way, Tokens tokens = Tokens::NONE);
    void OfferTokensLater() const;
    void Begin(Order::Way way);
    // `coins` is the highest price to which the player has agreed.
    void OnConfirmed(Ref<Order::Sender> send, std::string_view item, int coins);
    void Send(const Ref<Order::Sender>& send, Order::Way way);
    void OnOfferAnswered(bool isBought);
    void EndWaiting();
    void Refresh();
    void ShowMines();
    bool IsAgreedTo(std::string_view item) const;
    Order mOrder;
    ShownQuote mShown;
    PriceQuote mAgreed;  // the price when the player pressed the button
    PriceQuote mNamed;   // the resources that the question about coins names
    std::string mBinding;
    Tokens mTokens = Tokens::NONE;
    bool mIsSent = false, mIsBuying = false, mLacksResources = false;
    double mSentAt = -1;  // when an order for this item was last sent
};

// Sends an order, and shows a popup if the server doesn't answer. Returns false if the building's previous order hasn't
// been answered yet.
bool SendOrder(const Ref<Order::Sender>& send, Order::Way way, std::string_view worker, Ref<Call> onEnd = nullptr);

}  // namespace qd
