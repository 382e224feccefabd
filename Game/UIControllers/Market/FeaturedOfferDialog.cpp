#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/MarketOffer.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/UIControllers/Common/NewMysteryBoxes.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Market/StorageLoss.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/InputGracePeriod.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static Ref<ItemMarketController> FindMarket() { return FindInBase<ItemMarketController>(); }

static std::string PlaceOf(const ItemMarketController& market) {
    const Context& node = market.Node();
    return market.FullContextStr() + ".cat." + node.GetValueOrElse("iam.item.categoryId", "") + ".itms."
        + std::to_string(node.GetValueOrElse("iam.item.index", 0));
}

// An offer of the market that opens by itself. The player can buy it, or open the market. The dialog closes when the
// offer ends. If another offer has replaced it, that one opens next.
class ItemMarketIAMDialogController : public DialogController {
    DESCRIBED(ItemMarketIAMDialogController, DialogController)
    METHOD(OnPurchaseClick);
    METHOD(OnMarketClick);
    DESCRIBED_END
public:
    static bool CanOpen(ItemMarketIAMInitData& /*record*/) {
        const Ref<ItemMarketController> market = FindMarket();
        const Context* offer = market && !market->ActiveIAMId().empty() && market->IsActiveIAMActuallyActive()
            ? Context::Root().Exists(PlaceOf(*market))
            : nullptr;
        // the player may have bought the offer in the market while this dialog was waiting to open
        return offer && offer->Exists("contents") && offer->GetValueOrElse("available", -1) != 0;
    }

    void InitDialog(ItemMarketIAMInitData& /*record*/) {
        const Ref<ItemMarketController> market = FindMarket();
        mMarket = market.Get();
        mId = market->ActiveIAMId();
        mPlace = PlaceOf(*market);
        mCategory = market->Node().GetValueOrElse("iam.item.categoryId", "");
        mQuote.OnSelected(QuoteOf(*Offer()));
        market->OnDisposed.Add<&ItemMarketIAMDialogController::Close>(this);
        market->OnSaleTimerCompleted.Add<&ItemMarketIAMDialogController::Close>(this);
        market->OnSaleNotifIdChanged.Add<&ItemMarketIAMDialogController::Refresh>(this);
        market->OnPurchaseCompleted.Add<&ItemMarketIAMDialogController::ResponseOnPurchase>(this);
        doors::RootView::OnBaseChanged.Add<&ItemMarketIAMDialogController::Refresh>(this);
        WriteLook(*Offer());
        WriteState(*Offer(), 1);
        Object().Get<ContextPathComponent>()->SetPath("/" + mPlace);
        Object().GetOrAdd<InputGracePeriod>().OnSeen.Add<&ItemMarketController::NoteIAMSeen>(market.Get());
    }

    void OnPurchaseClick() {
        const Context* offer = Offer();
        if (!IsOn() || !WhyNotBuy(*offer, 1).empty()) return Refresh();
        ConfirmStorageLoss(*mMarket, {mCategory, mQuote.Meant(), 1, offer->GetValueOrElse("name", "")},
            WantedOfferCall::Make<&ItemMarketIAMDialogController::Ask>(this));
    }

    void OnMarketClick() {
        Close();
        OpenDialog<ItemMarketInitData>(mCategory);
    }
private:
    Context* Offer() const { return Context::Root().Exists(mPlace); }

    bool IsOn() const {
        return mMarket && !mMarket->IsDisposed() && mMarket->ActiveIAMId() == mId && PlaceOf(*mMarket) == mPlace
            && Offer() && QuoteOf(*Offer()).Item == mQuote.Meant().Item;
    }

    void Refresh() {
        if (IsDisposed()) return;
        if (IsOn()) {
            mQuote.OnUpdated(QuoteOf(*Offer()));
            return WriteState(*Offer(), 1);
        }
        const bool isAnother = mMarket && !mMarket->IsDisposed() && !mMarket->ActiveIAMId().empty()
            && mMarket->ActiveIAMId() != mId;
        Close();
        if (isAnother)
            DialogScheduler::Schedule({.Id = "offer",
                .What = DialogScheduler::Kind::OFFER,
                .Open = Call::Make<&OpenDialog<ItemMarketIAMInitData>>(nullptr)});
    }

    void Ask(ItemMarketController::WantedOffer wanted) {
        const auto buy = Call::Make<&ItemMarketIAMDialogController::Buy>(this, wanted);
        const int coins = static_cast<int>(wanted.Each.Costs.at("Coins"));
        if (coins < 1) return buy->Process();
        const auto question = New<SpendConfirmInitData>(coins, buy, &Object(), "itemmarket_" + mCategory);
        if (const Context* offer = Offer()) question->For(*offer, "[amount][name]").Besides(offer->Exists("total"));
        UIManager::Inst().QueueDialog(question);
    }

    void Buy(ItemMarketController::WantedOffer wanted) {
        ConfirmStorageLoss(
            *mMarket, std::move(wanted), WantedOfferCall::Make<&ItemMarketIAMDialogController::Order>(this));
    }

    void Order(ItemMarketController::WantedOffer wanted) {
        const Context* offer = mMarket->RequestPurchase(std::move(wanted)) ? Offer() : nullptr;
        if (offer)
            NewMysteryBoxes::ExplainAmong(offer->Exists("contents"), {Context::Root().Process("[/s.box_why_bought]")});
    }

    void ResponseOnPurchase(bool isBought, std::string_view place, std::string_view) {
        if (!isBought || place != mPlace.substr(mMarket->FullContextStr().size() + 1)) return Refresh();
        AudioEngine::PlayBank("uicollect");
        Close();
    }

    WeakRef<ItemMarketController> mMarket;
    std::string mId, mPlace, mCategory;
    ShownQuote mQuote;
};
DESCRIBE(ItemMarketIAMDialogController)

static const RegisteredDialog FEATURED_DIALOGS[] = {
    {"ItemMarketIAM", 35, 10, "GameAssets/UI/Shared/OfferTemplate/OfferMarketItemTemplate-Dialog.template",
        &RegisteredDialogs::Add<ItemMarketIAMDialogController, ItemMarketIAMInitData>},
};
static const RegisteredDialogs FEATURED(FEATURED_DIALOGS);

}  // namespace qd
