#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/TimedSaleController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Prices/Price.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Shows a ship that is for sale. Other widgets read from "dialog.shipSale.isOn" whether there is one.
class ShipSale : public ZelBehaviour {
    DESCRIBED(ShipSale, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Sale);
    METHOD(OnAcceptOffer);
    METHOD(OnPackPopupClicked);
    METHOD(OnNextClick);
    DESCRIBED_END
public:
    // If the ship costs coins, or if the server hasn't sent a price, asks the player first.
    void OnAcceptOffer() {
        const Ref<TimedSaleController> sale = TimedSaleController::Find();
        if (!sale || !CanBuy(*sale)) return;
        const PriceQuote quote = mQuote.Meant();
        const auto coins = quote.Costs.find("Coins");
        const auto take = Call::Make<&ShipSale::Take>(this, sale, quote);
        if (!HasPrice(*sale)) AskWithoutPrice(*sale, take);
        else if (coins == quote.Costs.end() || coins->second < 1) take->Process();
        else {
            const auto question = New<SpendConfirmInitData>(
                static_cast<int>(coins->second), take, &Object(), "timedsale");
            question->For(sale->Node(), "[type.leadShip.name]").Besides(sale->Node().Exists("cost"));
            UIManager::Inst().QueueDialog(question);
        }
    }

    void OnPackPopupClicked() {
        const auto pack = New<ShipOfferInitData>();
        PutInFront(*pack);
        UIManager::Inst().QueueDialog(pack);
    }

    void OnNextClick() { TimedSaleController::ShowNext(); }
protected:
    void OnCreated() override {
        doors::RootView::OnBaseChanged.Add<&ShipSale::Refresh>(this);
        Refresh();
    }
private:
    static bool HasPrice(const TimedSaleController& sale) { return !sale.CurrentQuote().Costs.empty(); }

    static bool CanBuy(const TimedSaleController& sale) {
        return !sale.IsPurchased() && (!HasPrice(sale) || Price(sale.Path()).HasResources);
    }

    static void AskWithoutPrice(const TimedSaleController& sale, const Ref<Call>& take) {
        doors::Popups::Ask({.Tag = "shipsale",
                               .Title = "[type.leadShip.name:X]",
                               .Message = "[/s.ship_sale_unpriced]",
                               .Buttons = {{"[/s.ship_sale_buy]", "yes", ButtonType::Red}, popups::CANCEL},
                               .ContextPath = sale.Path()},
            take);
    }

    void Take(Ref<TimedSaleController> sale, PriceQuote quote) {
        if (sale->IsDisposed() || !CanBuy(*sale))
            return PriceQuote::ShowNothingBought("[/objects." + quote.Item + ".leadShip.name:X]");
        if (!sale->PurchaseOffer(quote)) return;
        AudioEngine::PlayBank("uieventclaimreward");
        Refresh();
    }

    void Refresh() {
        const Ref<TimedSaleController> sale = TimedSaleController::Find();
        Context::Root().SetItem("dialog.shipSale.isOn", sale ? 1 : 0);
        Context::Root().SetItem("dialog.shipSale.count", static_cast<int>(TimedSaleController::All().size()));
        m_Sale->SetPath(sale ? sale->Path() : "/");
        if (!sale) return;
        if (mWatched.Get() != sale.Get()) {
            mWatched = sale.Get();
            mQuote.OnSelected(sale->CurrentQuote());
            sale->OnPurchaseCancel.Add<&ShipSale::Refresh>(this);
        }
        mQuote.OnUpdated(sale->CurrentQuote());
        sale->Node().SetItem("canBuy", CanBuy(*sale) ? 1 : 0);
        sale->Node().SetItem("isTaking", sale->IsWaiting() ? 1 : 0);
    }

    WeakRef<TimedSaleController> mWatched;
    ShownQuote mQuote;
};
DESCRIBE(ShipSale)

// Shows the parts and the price of the ship that is for sale. Closes when the player has bought the ship, or when the
// sale is over.
class ShipPackPopupController : public DialogController {
    DESCRIBED(ShipPackPopupController, DialogController)
    DESCRIBED_END
public:
    static bool CanOpen(ShipOfferInitData& /*record*/) { return TimedSaleController::Find() != nullptr; }

    void InitDialog(ShipOfferInitData& /*record*/) {
        doors::RootView::OnBaseChanged.Add<&ShipPackPopupController::Refresh>(this);
        Refresh();
    }
private:
    // Shows the sale that is selected now, which may be another one than before.
    void Refresh() {
        const Ref<TimedSaleController> sale = TimedSaleController::Find(), old = mSale.Hold();
        if (!sale) return Close();
        if (sale.Get() == old.Get()) return;
        if (old) {
            old->OnPurchaseSuccess.Remove<&ShipPackPopupController::Close>(this);
            old->OnDisposed.Remove<&ShipPackPopupController::Close>(this);
        }
        mSale = sale.Get();
        sale->OnPurchaseSuccess.Add<&ShipPackPopupController::Close>(this);
        sale->OnDisposed.Add<&ShipPackPopupController::Close>(this);
    }

    WeakRef<TimedSaleController> mSale;
};
DESCRIBE(ShipPackPopupController)

static const RegisteredDialog SHIP_DIALOGS[] = {
    {"ShipPackPopup", 50, 4, "UIAssets/Offers/ShipPack.template",
        &RegisteredDialogs::Add<ShipPackPopupController, ShipOfferInitData>},
};
static const RegisteredDialogs SHIPS(SHIP_DIALOGS);

}  // namespace qd
