#include "Game/Controllers/Base/Store/BuyCoinsController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Json.h"

namespace qd {

static constexpr std::string_view SALE_THEME_ROOT_PATH = "dialog.coinStoreSaleTheme",
                                  SALE_THEME_DEFAULT_REDIRECT = ">!/dialog.coinStoreSaleTheme.SALE_THM_DEFAULT",
                                  DEFAULT_LOADING_TITLE = "[/s.common_dialog_loading]";
static constexpr double GET_PRICING_TIMEOUT = 30, PAYMENT_TIMEOUT = 600;  // seconds

const LineTable<BuyCoinsController> BuyCoinsController::EVENTS(
    {
        // what is for sale, as JSON, and for how many seconds
        {decltype(EVENTS)::On<&BuyCoinsController::ResponseOnOffer>("off")},
        // there is nothing for sale now
        {decltype(EVENTS)::On<&BuyCoinsController::ResponseOnFailedFlags>("ff")},
        {decltype(EVENTS)::On<&BuyCoinsController::ResponseOnStoreDisabled>("ofd")},
    },
    2);

void BuyCoinsController::Init() {
    BaseObjectController::Init();
    Write({{"loading", 0}, {"processing", 0}, {"nusTimeRem", 0.0f}, {"split", 0},
        {"saleTheme", SALE_THEME_DEFAULT_REDIRECT}, {"statusText", ""}, {"statusTitle", ""}, {"locked", 0},
        {"offerHasCloseTimer", 0}, {"iconAtlas", ""}, {"iconSprite", ""}, {"rootPath", ""}, {"nusType", ""},
        {"title", ""}, {"gpl_bonus", 0}, {"groupId", ""}, {"showsProprietor", 0}, {"isEmpty", 0}, {"hasFailed", 0}});
    mCloseTimer.Stop();
}

void BuyCoinsController::Dispose() {
    if (IsDisposed()) return;
    if (CurrentContext()) ClearOffers();
    BaseObjectController::Dispose();
}

void BuyCoinsController::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    double seconds = 0;
    if (name == "trans_id") (void)value.Read(mTransactionId);
    else if (name.find("groupTimers") != Text::npos && value.Read(seconds)) {
        const std::string place(name.substr(0, name.rfind('.')));
        std::unique_ptr<Countdown>& timer = mGroupTimers[place];
        if (!timer) timer = std::make_unique<Countdown>(*this, place);
        timer->Start(seconds, 0, Call::Make<&BuyCoinsController::OnGroupEnded>(this));
    }
}

void BuyCoinsController::SetStatusText(Text text) {
    if (CurrentContext()) Node().SetItem("statusText", text);
}

void BuyCoinsController::SetStatus(Text title, Text text) {
    if (CurrentContext()) Node().SetItem("statusTitle", title);
    SetStatusText(text);
}

// ---- Offers ----

std::string BuyCoinsController::RequestOffers() {
    ClearOffers();
    mCanPurchase = false;
    SetStatus("[/s.loadingOffer]", "[/s.purchase_load_zelmora]");
    mCurrentRequestId = std::to_string(sUniqueRequestIdCounter++);
    mPricingTimeout.Run(
        New<AnswerTimeout>(Call::Make<&BuyCoinsController::OnSkuPricingTimeout>(this), GET_PRICING_TIMEOUT));
    Comms()->GetPaymentOffers(Id(), mCurrentRequestId);
    return mCurrentRequestId;
}

const CoinOffer* BuyCoinsController::FindOffer(Text id) const {
    const auto found = std::ranges::find(mOffers, id, &CoinOffer::Id);
    return found == mOffers.end() ? nullptr : &*found;
}

void BuyCoinsController::ReadTheme(Text theme) {
    GameContextUtils::CreateRedirect(
        theme, SALE_THEME_ROOT_PATH, Node(), "saleTheme", SALE_THEME_DEFAULT_REDIRECT, true);
    if (!theme.empty()) mShowProprietorCard = Node().GetValueOrElse("saleTheme.showProprietor", 0) == 1;
    Node().SetItem("showsProprietor", mShowProprietorCard ? 1 : 0);
}

bool BuyCoinsController::ReadOffer(const std::string& id, const Json& json) {
    const std::string place = "offers." + id;
    const Ref<Context> node = Node().Get(place);
    CoinOffer offer{.Id = id, .Path = Path() + "." + place};
    node->SetPlainText("Id", id);
    node->SetItem("store", ">!/" + FullContextStr());
    const auto group = json.find("groupid");
    if (group != json.end() && group->is_string() && !group->get_ref<const std::string&>().empty()) {
        const std::string timer = "groupTimers." + group->get<std::string>();
        // the cards of offers show this value, so it must exist
        if (!Node().Item(timer + ".rem")) Node().SetItem(timer + ".rem", 0.f);
        node->SetItem("endTimer", ">/" + FullContextStr() + "." + timer);
        offer.RemTime = ToInt(node->GetValueOrElse("endTimer.rem", 0.f));
        if (offer.RemTime <= 0) offer.RemTime = -1;
    }
    if (!offer.Read(json, *node)) return false;
    mOffers.push_back(std::move(offer));
    return true;
}

void BuyCoinsController::ResponseOnOffer(LineSubject, Text requestId, float remTime, RestOfLine group) {
    if (requestId != mCurrentRequestId)
        return log.Warn(
            "Ignoring old request for data. Returned respId: ", requestId, ", Waiting for: ", mCurrentRequestId);
    // The server has sent the same list again. The player may already be paying for an offer in it.
    if (mListedRequestId == requestId) return;
    log.Info("Offer returned (RequestID:", requestId, ", RemTime: ", remTime, "): ", group.Text);
    Json json;
    std::string problem;
    if (!ParseJson(group.Text, json, &problem) || !json.is_object())
        throw BadLine("the offers can't be read: " + problem);
    ClearOffers();
    mListedRequestId = requestId;
    if (remTime > 0) {
        mCloseTimer.Start(remTime, 0, Call::Make<&BuyCoinsController::OnOfferClosed>(this));
        Node().SetItem("offerHasCloseTimer", 1);
    }
    const auto text = [&](const char* key) {
        const auto found = json.find(key);
        return found != json.end() && found->is_string() ? found->get<std::string>() : std::string();
    };
    Node().SetPlainText("groupId", text("groupid"));
    ReadTheme(text("store_theme"));
    if (const auto offers = json.find("offers"); offers != json.end() && offers->is_object())
        for (const auto& [id, offer] : offers->items())
            if (offer.is_object() && id.find('.') == id.npos) ReadOffer(id, offer);
    std::ranges::stable_sort(
        mOffers, {}, [](const CoinOffer& offer) { return std::tuple(offer.GroupOrder, offer.Order, offer.RemTime); });
    if (mOffers.empty()) {
        log.Remote("CRITICAL.BuyCoinsController.ResponseOnOffer", "Offer group contains no offers");
        return Answer(true, {});
    }
    Node().SetItem("locked", 1);
    mPricingTimeout.Run(
        New<AnswerTimeout>(Call::Make<&BuyCoinsController::OnSkuPricingTimeout>(this), GET_PRICING_TIMEOUT));
    RequestSKUOffersList wanted;
    for (const CoinOffer& offer : mOffers) wanted.offers.push_back({offer.Id, offer.Sku});
    const Ref<IPlatformComms> platform = doors::Accounts::PlatformComms();
    if (platform)
        platform->RequestSKUPricing(mCurrentRequestId, CallWith<Text>::Make<&BuyCoinsController::SetStatusText>(this),
            wanted,
            CallWith<const OfferPricingResponse&>::Make<&BuyCoinsController::ResponseOnSKUPricingReceived>(this));
}

void BuyCoinsController::ResponseOnSKUPricingReceived(const OfferPricingResponse& response) {
    if (mOffers.empty()) return;
    if (response.responseId != mCurrentRequestId)
        return log.Warn("Ignoring response to sku pricing as response id returned '", response.responseId,
            "' does not match current responseId: ", mCurrentRequestId);
    if (response.Result != OfferResult::Success) {
        log.Remote("ERROR.BuyCoinsController.ResponseOnSKUPricingReceived", "Failed to load SKU pricing");
        return Answer(false, response.ErrorMessage);
    }
    for (CoinOffer& offer : mOffers) {
        const auto find = [&](const std::string& id, std::string OfferPrice::* key) {
            const OfferPrice* price = nullptr;  // if several prices fit, the last one is used
            for (const OfferPrice& each : response.offers)
                if (!id.empty() && each.*key == id && !each.pricing.empty()) price = &each;
            return price;
        };
        const OfferPrice* price = find(offer.Id, &OfferPrice::offerid);
        if (!price) price = find(offer.Sku, &OfferPrice::sku);
        offer.IsPriced = price != nullptr;
        if (price) Node().SetItem("offers." + offer.Id + ".price", price->pricing);
        else
            log.Remote("ERROR.BuyCoinsController.ResponseOnSKUPricingRecieved",
                "Unable to find price for id or sku: ", offer.Id, ", ", offer.Sku);
    }
    if (std::ranges::none_of(mOffers, &CoinOffer::IsPriced))
        log.Remote("CRITICAL.BuyCoinsController.ResponseOnSKUPricingRecieved", "No valid offer found in payment group");
    mCanPurchase = true;
    Answer(true, {});
}

void BuyCoinsController::Answer(bool isGood, Text problem) {
    mPricingTimeout.End();
    Node().SetItem("locked", 0);
    SetStatus(DEFAULT_LOADING_TITLE, {});
    const std::string request = mCurrentRequestId;
    OnOffersReceived.Raise(request, isGood, problem);
}

void BuyCoinsController::OnSkuPricingTimeout() {
    log.Remote("WARNING.BuyCoinsController.OnSkuPricingTimeout",
        "Failed to retrieve pricing information from plugin in time.");
    const std::string request = std::exchange(mCurrentRequestId, {});  // emptied, so that a late answer is ignored
    Node().SetItem("locked", 0);
    SetStatusText({});
    OnOffersReceived.Raise(request, false, "[/s.purchase_load_generic_fail]");
}

void BuyCoinsController::ResponseOnFailedFlags(LineSubject, Text requestId) {
    log.Remote("ERROR.BuyCoinsController.ResponseOnFailedFlags", "Failed to get purchase offers from server");
    if (requestId == mCurrentRequestId) Answer(false, {});
}

void BuyCoinsController::ResponseOnStoreDisabled() {
    if (!doors::RootView::IsBattleShown()) UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    doors::Popups::ShowOutcome(
        {.Tag = "COIN_STORE_UNAVAILABLE", .Title = "[/s.dialog_mr_title]", .Message = "[/s.coin_store_unavailable]"});
}

void BuyCoinsController::OnOfferClosed() {
    Node().SetItem("offerHasCloseTimer", 0);
    if (mPayment == Payment::NONE) OnOfferTimedOut.Raise();
}

// A limited offer has ended, so the listed prices may be wrong.
void BuyCoinsController::OnGroupEnded() {
    const bool isListed = std::ranges::any_of(mOffers, [this](const CoinOffer& offer) {
        return offer.RemTime > 0 && Node().GetValueOrElse("offers." + offer.Id + ".endTimer.rem", 0.f) <= 0;
    });
    if (isListed && mPayment == Payment::NONE) OnOfferTimedOut.Raise();
}

void BuyCoinsController::ClearOffers() {
    mOffers.clear();
    mPricingTimeout.End();
    mCloseTimer.Stop();
    Node().ClearData("offers");
    Node().SetItem("offerHasCloseTimer", 0);
    Node().SetItem("locked", 0);
}

// ---- Purchases ----

static BuyCoinsController::PurchasedPack GoodsIn(const Context& offer) {
    BuyCoinsController::PurchasedPack goods;
    goods.Name = offer.GetValueOrElse("name", "");
    goods.Items.push_back({"Coins", offer.GetValueOrElse("grossCoins", 0)});
    if (const Context* bonuses = offer.Exists("bonuses"))
        for (const std::string_view key : bonuses->Keys())
            if (const Context* bonus = bonuses->Exists(key)) {
                const bool isWhole = bonus->GetValueOrElse("isWhole", 0) == 1;
                goods.Items.push_back({bonus->GetValueOrElse("type.type", ""),
                    bonus->GetValueOrElse(isWhole ? "type.pieces" : "quantity", 0),
                    bonus->GetValueOrElse("offerType", "")});
            }
    return goods;
}

bool BuyCoinsController::RequestPurchase(Text offerId) {
    const CoinOffer* offer = FindOffer(offerId);
    const Ref<IPlatformComms> platform = doors::Accounts::PlatformComms();
    if (!offer || !offer->IsPriced || !mCanPurchase || mPayment != Payment::NONE || !platform) return false;
    const CoinOffer wanted = *offer;
    mGoods = GoodsIn(*Node().Get("offers." + wanted.Id));
    mCloseTimer.End();
    mCanPurchase = false;
    mPayment = Payment::ASKED;
    mPaymentTimeout.Run(New<AnswerTimeout>(Call::Make<&BuyCoinsController::OnPaymentTimeout>(this), PAYMENT_TIMEOUT));
    platform->StartPurchase(mCurrentRequestId, CallWith<Text>::Make<&BuyCoinsController::SetStatusText>(this),
        wanted.Sku, wanted.Id, std::to_string(mTransactionId),
        CallWith<const OfferPurchaseResponse&>::Make<&BuyCoinsController::ResponseOnPurchase>(this));
    return true;
}

static void TellPaymentFailed(std::string_view message) {
    doors::Popups::ShowOutcome(
        {.Tag = "CoinStorePurchaseFailedPopup", .Title = "[/s.dialog_mr_title]", .Message = std::string(message)});
}

void BuyCoinsController::ResponseOnPurchase(const OfferPurchaseResponse& response) {
    if (mPayment != Payment::ASKED) return;  // the coins have come before this answer
    const bool isPaid = response.Result == OfferResult::Success;
    mPayment = isPaid ? Payment::PAID : Payment::NONE;
    if (!isPaid) mPaymentTimeout.End();
    // The player has bought nothing, so no message may thank them if coins arrive for another reason.
    if (response.Result == OfferResult::Reload) mGoods = {};
    // If the dialog of the coin store is closed, nothing else tells the player that the payment has failed.
    if (response.Result == OfferResult::Fail && !response.ErrorMessage.empty() && OnPurchaseAnswered.IsEmpty())
        TellPaymentFailed(response.ErrorMessage);
    OnPurchaseAnswered.Raise(response.Result, response.ErrorMessage);
}

// The platform hasn't answered in time. If the player has paid, they get the coins after the next start of the game.
void BuyCoinsController::OnPaymentTimeout() {
    mPayment = Payment::NONE;
    OnPurchaseAnswered.Raise(OfferResult::Reload, {});
}

BuyCoinsController::PurchasedPack BuyCoinsController::CompletedTransaction() {
    log.Info("Transaction completed successfully: ", mTransactionId);
    mTransactionId = -1;
    mPayment = Payment::NONE;
    mPaymentTimeout.End();
    ClearOffers();
    return std::exchange(mGoods, {});
}

bool BuyCoinsController::TakeStoreRequest() {
    // The server may answer the same request twice. The second answer comes within this number of seconds.
    constexpr double LONGEST_BETWEEN_ANSWERS = 1;
    const double now = TimeManager::GetTimeSeconds();
    if (mRequests == 0) return mAnswered >= 0 && now - mAnswered < LONGEST_BETWEEN_ANSWERS;
    --mRequests;
    mAnswered = now;
    return true;
}

void BuyCoinsController::CancelCurrentTransation() {
    const bool isOpen = mTransactionId != -1 && mPayment == Payment::NONE;
    log.Info(isOpen ? "Cancelling current transaction: " : "Not cancelling transation: ", mTransactionId);
    if (const Ref<BaseGatewayConnection> comms = isOpen ? Comms() : nullptr) {
        comms->CancelCoinPurchaseTransaction(std::exchange(mTransactionId, -1));
        Node().SetItem("trans_id", -1);
    }
    ClearOffers();
}

}  // namespace qd
