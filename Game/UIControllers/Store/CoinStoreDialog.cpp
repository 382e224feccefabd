#include "Game/UIControllers/Store/CoinStoreDialog.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/BuyCoinsController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/DialogStacking.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/BaseAttack.h"
#include "Game/UIControllers/Common/StoreFlow.h"
#include "Game/UIControllers/Common/Toasts/RewardToast.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Store/PackReceived.h"
#include "Game/Utils/Prices/PriceQuote.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Script/ScriptManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static constexpr std::string_view COIN_STORE = "Buy Coins";

static Ref<BuyCoinsController> FindCoinStore() { return FindInBase<BuyCoinsController>(); }

// The coin store, with a card for each pack of coins. The store closes when the server has given the player the coins.
// If the player closes it earlier, they still get what they have paid for.
class CoinStoreDialogController : public StoreFlowScrollingCardDialogController {
    DESCRIBED(CoinStoreDialogController, StoreFlowScrollingCardDialogController)
    METHOD(OnUserCloseButtonPressed);
    METHOD(OnVIPBenefitsButtonPress);
    METHOD(OnAgainClick);
    DESCRIBED_END
public:
    static bool CanOpen(CoinStoreInitData& record);
    void InitDialog(CoinStoreInitData& record);
    std::string_view DialogTag() const override { return COIN_STORE; }
    void StartPurchase(std::string_view offerId);
    void OnUserCloseButtonPressed();
    void OnVIPBenefitsButtonPress();
    void OnAgainClick() { ReLoadOffers(); }
    void BackButtonClose() override;
protected:
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    // how many seconds the store waits for coins that the player has paid for
    static constexpr float COMPLETED_OFFER_TIMEOUT_DURATION = 30;
    void ReLoadOffers();
    void ResponseOnOffers(std::string_view requestId, bool isGood, std::string_view problem);
    void ResponseOnPurchase(OfferResult result, std::string_view message);
    void ResponseOnOffersEnded();
    void OnErrorRead(std::string_view /*button*/) { ReLoadOffers(); }
    void ShowWaiting();
    void LogFunnel(std::string_view phase, std::string_view step) const;

    WeakRef<BuyCoinsController> mBaseController;
    WeakRef<ScriptManager> mPausedScripts;
    Ref<Disposable> mTimeoutLock;  // prevents the session from ending for lack of activity while the player pays
    std::string mRequestId, mDirectPurchase;
    // The seconds since the player has paid. It is -1 while the dialog isn't waiting for paid coins.
    float mPaidTime = -1;
};
DESCRIBE(CoinStoreDialogController)

// ---- Opening the store ----

// What the player wants to buy. It is stored until the server has created the store's object.
static CoinStoreInitData& Wanted() {
    static const Ref<CoinStoreInitData> wanted = New<CoinStoreInitData>();
    return *wanted;
}

bool CoinStoreDialogController::CanOpen(CoinStoreInitData& record) {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    const bool isOpen = UIManager::Inst().GetDialogPackageWithTag(COIN_STORE);
    if (!comms || (!isOpen && !BaseAttack::AllowsDialog("buac"))) return false;
    if (!record.ControllerId.empty()) return !isOpen;
    CloseFrontDialogs();
    if (isOpen) return false;
    comms->CoinStore();
    const Ref<BuyCoinsController> store = FindCoinStore();
    if (store) store->NoteStoreRequested();
    // Remembers what the player wants to buy until the server has created the store's object.
    Wanted().DirectPurchase = store ? std::string() : record.DirectPurchase;
    return store != nullptr;
}

static void ShowReceived(Ref<PackReceivedInitData> pack) { OpenDialog<PackReceivedInitData>(pack->Goods); }

// Shows the player what they have bought. If they have left the store, this waits until they aren't busy.
static void ShowPurchase(BuyCoinsController::PurchasedPack goods, bool isInStore) {
    static int sPacks = 0;
    if (isInStore) return void(UIManager::Inst().QueueDialog(New<PackReceivedInitData>(std::move(goods))));
    doors::DialogScheduler::Schedule({.Id = "pack." + ToText(++sPacks),
        .What = ScheduledDialog::Kind::REWARD,
        .Open = Call::Make<&ShowReceived>(nullptr, New<PackReceivedInitData>(std::move(goods))),
        .IsAnswer = true});
}

void ResponseOnCoinStoreEvent(std::string_view objectId, std::string_view code) {
    const Ref<BuyCoinsController> store = FindCoinStore();
    if (code == "bc") {
        if (store && store->TakeStoreRequest()) {
            const bool hasLeft = !UIManager::Inst().GetDialogPackageWithTag(COIN_STORE);
            return hasLeft ? store->CancelCurrentTransation() : void();
        }
        if (doors::RootView::IsBattleShown())  // the player is in a battle now, so the store doesn't open
            return store ? store->CancelCurrentTransation() : void();
        const auto record = New<CoinStoreInitData>();
        record->ControllerId = objectId;
        record->DirectPurchase = std::exchange(Wanted().DirectPurchase, {});
        UIManager::Inst().QueueDialog(record);
        return;
    }
    const bool isOpen = UIManager::Inst().GetDialogPackageWithTag(COIN_STORE);
    const bool isIdle = isOpen && store && store->CurrentPayment() == BuyCoinsController::Payment::NONE;
    // "cct" ends the player's last visit to the store, but the player has already opened the store again
    if (code == "cct" && isIdle && store->Node().GetValueOrElse("loading", 0) == 1) return;
    // The store is open, but no purchase is under way. So this message means that the offers are no longer valid, or
    // that the player has bought one on another device.
    if (code != "bcc" && isIdle) return store->OnOfferTimedOut.Raise();
    BuyCoinsController::PurchasedPack bought = store ? store->CompletedTransaction()
                                                     : BuyCoinsController::PurchasedPack();
    UIManager::Inst().CloseDialogWithTag(COIN_STORE);
    if (code != "ctc") return;  // for all other messages nothing was bought
    if (bought.Name.empty()) bought.Name = Context::Root().Process("[/s.items_received]");
    const bool hasItems = std::ranges::any_of(bought.Items, [](const auto& thing) {
        return !BaseNames::IsIn(BaseNames::RESOURCE_TYPES_MAIN, thing.Type) && thing.Type != "Coins";
    });
    if (hasItems) return ShowPurchase(std::move(bought), isOpen);
    std::vector<std::pair<std::string, int64_t>> rewards;
    for (const auto& thing : bought.Items) rewards.emplace_back(thing.Type, thing.Quantity);
    // The toast waits until no dialog is open. If it can't appear within `SHOWN_WITHIN_SECONDS`, it isn't shown at all.
    constexpr double SHOWN_WITHIN_SECONDS = 12;
    if (!rewards.empty()) ShowRewards(bought.Name, rewards, {}, SHOWN_WITHIN_SECONDS);
}

void CoinStoreDialogController::InitDialog(CoinStoreInitData& record) {
    const Ref<BuyCoinsController> store = FindCoinStore();
    if (!store) return Close();
    mBaseController = store.Get();
    mDirectPurchase = record.DirectPurchase;
    store->OnOffersReceived.Add<&CoinStoreDialogController::ResponseOnOffers>(this);
    store->OnOfferTimedOut.Add<&CoinStoreDialogController::ResponseOnOffersEnded>(this);
    store->OnPurchaseAnswered.Add<&CoinStoreDialogController::ResponseOnPurchase>(this);
    store->OnDisposed.Add<&CoinStoreDialogController::Close>(this);
    Object().Get<ContextPathComponent>()->SetPath(store->Path());
    mPausedScripts = &ScriptManager::Inst();
    mPausedScripts->Pause();
    // the player has closed the store and opened it again, and a payment may still be under way
    if (store->CurrentPayment() == BuyCoinsController::Payment::NONE) return ReLoadOffers();
    ShowWaiting();
    store->SetStatusText(store->CurrentPayment() == BuyCoinsController::Payment::PAID ? "[/s.coin_store_late]"
                                                                                      : "[/s.coin_store_paying]");
}

// ---- The list of packs ----

void CoinStoreDialogController::ShowWaiting() {
    // the packs are about to change, so this closes the popup with the details of a pack
    UIManager::Inst().CloseDialogWithInitData<PackDetailsInitData>();
    DestroyCardList();
    if (const Ref<BuyCoinsController> store = mBaseController.Hold()) store->Node().SetItem("loading", 1);
}

void CoinStoreDialogController::ReLoadOffers() {
    const Ref<BuyCoinsController> store = mBaseController.Hold();
    if (!store || store->IsDisposed()) return Close();
    ShowWaiting();
    mRequestId = store->RequestOffers();
}

void CoinStoreDialogController::ResponseOnOffers(std::string_view requestId, bool isGood, std::string_view problem) {
    const Ref<BuyCoinsController> store = mBaseController.Hold();
    if (requestId != mRequestId || !store) return;
    if (!isGood)
        doors::Popups::Add({.Tag = "CoinStorePurchaseFailedPopup",
                               .Title = "[/s.dialog_mr_title]",
                               .Message = std::string(problem.empty() ? "[/s.purchase_load_generic_fail]" : problem)},
            DialogInitLayerOverride{35, 0});
    if (const std::string wanted = std::exchange(mDirectPurchase, {}); !wanted.empty()) {
        const CoinOffer* offer = store->FindOffer(wanted);
        if (offer && offer->IsPriced) return StartPurchase(wanted);
        if (isGood) PriceQuote::ShowNothingBought("[/s.market_link_gone]");
    }
    // If there are no offers, the store stays open, since the player can go to the market from here.
    std::vector<std::string> cards;
    for (const CoinOffer& offer : store->Offers())
        if (offer.IsPriced) cards.push_back(offer.Path);
    store->Node().SetItem("loading", 0);
    store->Node().SetItem("isEmpty", isGood && cards.empty() ? 1 : 0);
    store->Node().SetItem("hasFailed", isGood ? 0 : 1);
    InitialiseCardsFromStrings(cards);
}

void CoinStoreDialogController::ResponseOnOffersEnded() {
    LogFunnel(AnalyticsFunnelPhases::PHASE_END, "purchase_timeout");
    ReLoadOffers();
}

// ---- A purchase ----

void CoinStoreDialogController::StartPurchase(std::string_view offerId) {
    const Ref<BuyCoinsController> store = mBaseController.Hold();
    if (!store || store->CurrentPayment() != BuyCoinsController::Payment::NONE) return;
    ShowWaiting();
    mTimeoutLock = doors::Session::CreateTimeoutLock();
    if (!store->RequestPurchase(offerId)) ResponseOnPurchase(OfferResult::Reload, {});
}

void CoinStoreDialogController::ResponseOnPurchase(OfferResult result, std::string_view message) {
    SafeDispose(mTimeoutLock);
    if (result == OfferResult::Success) {
        mPaidTime = 0;
        return;
    }
    const bool hasFailed = result == OfferResult::Fail;
    LogFunnel(AnalyticsFunnelPhases::PHASE_END, hasFailed ? "purchase_failed" : "purchase_cancelled");
    if (!hasFailed) return ReLoadOffers();
    mRequestId.clear();
    doors::Popups::Add({.Tag = "CoinStorePurchaseFailedPopup",
                           .Title = "[/s.dialog_mr_title]",
                           .Message = std::string(message.empty() ? "[/s.dialog_generic_error]" : message),
                           .Callback = PopupCall::Make<&CoinStoreDialogController::OnErrorRead>(this)},
        DialogInitLayerOverride{35, 0});
}

// Closes the store if the server takes too long to give the player the coins. They still get them later.
void CoinStoreDialogController::OnFrame() {
    if (mPaidTime < 0) return;
    mPaidTime += TimeManager::GetDtAwake();
    if (mPaidTime < COMPLETED_OFFER_TIMEOUT_DURATION) return;
    mPaidTime = -1;
    doors::Popups::Add(
        {.Tag = "CoinStoreLate", .Title = "[/s.coin_store_late_title]", .Message = "[/s.coin_store_late]"});
    Close();
}

// ---- Closing the store ----

void CoinStoreDialogController::OnUserCloseButtonPressed() { BackButtonClose(); }

void CoinStoreDialogController::BackButtonClose() {
    LogFunnel(AnalyticsFunnelPhases::PHASE_END, "exit_store");
    Close();
}

void CoinStoreDialogController::OnVIPBenefitsButtonPress() { OpenDialog<VIPIncentivesInitData>(); }

void CoinStoreDialogController::OnZelDestroy() {
    SafeDispose(mTimeoutLock);
    if (const Ref<BuyCoinsController> store = mBaseController.Hold(); store && !store->IsDisposed())
        store->CancelCurrentTransation();
    if (const Ref<ScriptManager> scripts = std::exchange(mPausedScripts, nullptr).Hold()) scripts->UnPause();
    StoreFlowScrollingCardDialogController::OnZelDestroy();
}

void CoinStoreDialogController::LogFunnel(std::string_view phase, std::string_view step) const {
    const Ref<BuyCoinsController> store = mBaseController.Hold();
    if (!store || store->IsDisposed() || store->ActiveTransactionId() == -1) return;
    const auto text = [&](const char* key) { return store->Node().GetNonEmptyStringOrElse(key, "None"); };
    const std::string group = store->Node().GetValueOrElse("groupId", "");
    const auto ids = New<ValueList>();
    for (const std::string_view id : Split(group, ':'))
        if (!id.empty()) ids->Items.emplace_back(id);
    const auto about = New<ValueMap>();
    about->Items = {{"offer_ids", ids}, {"reason_id", text("rid")}, {"reason_type", text("r")},
        {"transaction_id", store->ActiveTransactionId()}};
    AnalyticsService::Inst().LogFunnel("purchase_ux", phase, step, group, about);
}

// ---- One card ----

class DynamicStoreItemController : public ZelBehaviour {
    DESCRIBED(DynamicStoreItemController, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Offer);
    METHOD(OnPurchaseClick);
    METHOD(OnInfoButtonClick);
    DESCRIBED_END
public:
    void OnInfoButtonClick() {
        const auto buy = Call::Make<&DynamicStoreItemController::OnPurchaseClick>(this);
        OpenDialog<PackDetailsInitData>(m_Offer->Path(), buy);
    }

    void OnPurchaseClick() {
        auto* dialog = Object().GetInAncestors<CoinStoreDialogController>();
        const Context* offer = Context::Root().Exists(m_Offer->Path());
        if (!dialog || !offer) return;
        const std::string id = offer->GetValueOrElse("Id", "");
        StoreFlowAnalyticsManager::AnalyticsPurchaseData bought{
            .PurchaseCategory = "CoinsPurchase", .Quantity = offer->GetValueOrElse("coins", 0)};
        bought.Type->Set("offerId", id);
        bought.Cost->Set("price", offer->GetValueOrElse("price", ""));
        StoreFlowAnalyticsManager::Inst().PerformPurchaseWithinDialog(bought);
        dialog->StartPurchase(id);
    }
};
DESCRIBE(DynamicStoreItemController)

static const RegisteredDialog STORE_DIALOGS[] = {
    {COIN_STORE, 35, 10, "GameAssets/UI/Desktop/DynamicOffers/DynamicOfferDialog.template",
        &RegisteredDialogs::Add<CoinStoreDialogController, CoinStoreInitData>},
};
static const RegisteredDialogs STORE(STORE_DIALOGS);

}  // namespace qd
