#include "Game/Accounts/AndroidPlatformComms.h"
#include "Game/Comms/Phone/FBAppEvents.h"
#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Game/Comms/Phone/GameClientManager.h"
#include "Game/Comms/Phone/QDAndroidBridge.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Popups.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Utils/JSONUtils.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Phone.h"
#include <fmt/format.h>

namespace qd {
namespace {

constexpr Logger storeLog = Log::GetLoggerForClass<AndroidPlatformComms>();
constexpr std::string_view NOT_SUPPORTED = "[/s.purchase_not_supported]";

// ---- Answers of the game's server ----

struct SKUItem {
    DESCRIBED_RECORD(SKUItem)
    FIELD(std::string, sku);
    DESCRIBED_END
};

struct SKUList {
    DESCRIBED_RECORD(SKUList)
    FIELD(std::vector<SKUItem>, skus);
    DESCRIBED_END
};

struct StartMobilePurchaseResponse {
    DESCRIBED_RECORD(StartMobilePurchaseResponse)
    FIELD(std::string, sku);
    DESCRIBED_END
};

struct PurchaseFinalisedResponse {
    DESCRIBED_RECORD(PurchaseFinalisedResponse)
    FIELD(std::string, productid);
    FIELD(std::string, price);  // in US dollars
    FIELD(bool, logPurchase) = false;
    DESCRIBED_END
};
DESCRIBE_RECORD(SKUItem)
DESCRIBE_RECORD(SKUList)
DESCRIBE_RECORD(StartMobilePurchaseResponse)
DESCRIBE_RECORD(PurchaseFinalisedResponse)

// Runs `use`, which calls the phone's store. If the call throws, logs the exception and returns false.
template <class Use> bool WrapGoogleIABCall(std::string_view caller, std::string_view description, Use use) {
    try {
        use(*Phone::Store);
        return true;
    } catch (const std::exception& error) {
        storeLog.Remote("ERROR.AndroidPlatformComms.GoogleIAB." + std::string(caller),
            "Google IAB exception thrown while ", description, ": ", error.what());
        return false;
    }
}

bool HasGamesService() { return doors::Accounts::PrimaryLoginType() == proto::AuthPlatform::gpl; }

bool HasLeaderboard() { return HasGamesService() && !Config::Inst().GPL_LEADERBOARD_ID.empty(); }

}  // namespace

struct AndroidPlatformComms::Purchase : ZelObject {
    Purchase(Text responseId, SetStatusTextDelegate showStatus, PurchaseCallback callback)
        : ResponseId(responseId), ShowStatus(std::move(showStatus)), Callback(std::move(callback)) {}

    void Show(Text status) const {
        if (ShowStatus) ShowStatus->Process(status);
    }

    void Answer(OfferResult result, Text error = {}) {
        if (const auto callback = std::exchange(Callback, nullptr))
            callback->Process({ResponseId, result, std::string(error)});
    }

    void GiveUp() {
        if (!IsStarted) Answer(OfferResult::Fail, "[/s.purchase_start_fail_zelmora]");
    }

    const std::string ResponseId;
    const SetStatusTextDelegate ShowStatus;
    PurchaseCallback Callback;  // null once the purchase is answered
    std::string Sku;
    bool IsStarted = false;  // the server has answered that the purchase may begin
};

AndroidPlatformComms::AndroidPlatformComms() {
    GameClientManager::On("AchievementResponse").Set<&AndroidPlatformComms::AchievementPluginResponse>(this);
}

void AndroidPlatformComms::Dispose() {
    PlatformComms::Dispose();
    UnregisterFromEvents();
}

// ---- The store: products and prices ----

void AndroidPlatformComms::RegisterForEvents() {
    WrapGoogleIABCall("RegisterForEvents", "registering to event callbacks", [this](Store& store) {
        store.OnSupported.Add<&AndroidPlatformComms::BillingSupported>(this);
        store.OnNotSupported.Add<&AndroidPlatformComms::BillingNotSupported>(this);
        store.OnInventory.Add<&AndroidPlatformComms::ProductListReceivedEvent>(this);
        store.OnInventoryFailed.Add<&AndroidPlatformComms::ProductListRequestFailedEvent>(this);
        store.OnPurchased.Add<&AndroidPlatformComms::PurchaseSuccessfulEvent>(this);
        store.OnPurchaseFailed.Add<&AndroidPlatformComms::PurchaseFailedEvent>(this);
    });
}

void AndroidPlatformComms::UnregisterFromEvents() {
    WrapGoogleIABCall("UnregisterFromEvents", "unregistering from event callbacks", [this](Store& store) {
        store.OnSupported.RemoveAll(this);
        store.OnNotSupported.RemoveAll(this);
        store.OnInventory.RemoveAll(this);
        store.OnInventoryFailed.RemoveAll(this);
        store.OnPurchased.RemoveAll(this);
        store.OnPurchaseFailed.RemoveAll(this);
    });
}

void AndroidPlatformComms::DynamicOffers(int value) {
    if (value != 1) return UnregisterFromEvents();
    RegisterForEvents();
    mHasStore = WrapGoogleIABCall(
        "DynamicOffers", "initialising", [](Store& store) { store.Start(Config::Inst().GOOGLE_STORE_KEY); });
    mProductsAskedAt = Clock::Seconds();
}

void AndroidPlatformComms::BillingNotSupported(Text error) {
    storeLog.Error("Billing not supported for Google, error: ", error);
    mHasStore = false;
    AnswerPricing(NOT_SUPPORTED);
}

void AndroidPlatformComms::BillingSupported() {
    storeLog.Info("Got billing supported event, requesting SKUs");
    mProductsAskedAt = Clock::Seconds();
    if (!mFrameworkComms) return ProductListRequestFailedEvent("the server is out of reach");
    mFrameworkComms->GetGoogleSKUs(FrameworkCall::Make<&AndroidPlatformComms::QueryInventory>(this));
}

void AndroidPlatformComms::QueryInventory(const FrameworkResponse& response) {
    SKUList list;
    if (!response.Successful || !JSONUtils::Deserialise(response.Data, list, "SKUList"))
        return ProductListRequestFailedEvent("the server doesn't say what there is");
    std::vector<std::string> ids;
    for (const SKUItem& item : list.skus) ids.push_back(item.sku);
    if (!WrapGoogleIABCall("QueryInventory", "querying inventory", [&](Store& store) { store.Query(ids); }))
        ProductListRequestFailedEvent("the store can't be asked");
}

void AndroidPlatformComms::ProductListRequestFailedEvent(Text error) {
    storeLog.Info("Product list failed: ", error);
    mProductsAskedAt.reset();
    AnswerPricing("[/s.pricing_failed]");
}

void AndroidPlatformComms::ProductListReceivedEvent(
    const std::vector<StorePurchase>& owned, const std::vector<StoreProduct>& products) {
    storeLog.Trace("productListReceivedEvent product count: ", products.size(), " purchases count: ", owned.size());
    for (const StorePurchase& bought : owned)
        PostPayment(bought, FrameworkCall::Make<&AndroidPlatformComms::FinaliseRestoredPayment>(this));
    for (const StoreProduct& product : products) mCurrentProducts[product.Id] = product;
    mProductsAskedAt.reset();
    AnswerPricing(NOT_SUPPORTED);
}

bool AndroidPlatformComms::IsStoreReady() const {
    storeLog.Info("StoreReady CurrentProducts.Count: ", mCurrentProducts.size());
    return !mCurrentProducts.empty();
}

// The prices are known once the store has sent its products. This requests the products again if the store hasn't
// answered.
void AndroidPlatformComms::RequestSKUPricing(
    Text responseId, SetStatusTextDelegate, const RequestSKUOffersList&, PricingCallback callback) {
    constexpr double MAX_WAIT = 30;  // seconds
    mPricings.emplace_back(responseId, std::move(callback));
    if (!mHasStore || !mCurrentProducts.empty()) return AnswerPricing(NOT_SUPPORTED);
    if (!mProductsAskedAt || Clock::Seconds() - *mProductsAskedAt > MAX_WAIT) BillingSupported();
}

void AndroidPlatformComms::AnswerPricing(Text problem) {
    OfferPricingResponse response;
    for (const auto& [id, product] : mCurrentProducts)
        response.offers.push_back(
            {{}, id, product.Currency.empty() ? product.Price : product.Price + " " + product.Currency});
    if (response.offers.empty()) {
        response.Result = OfferResult::Fail;
        response.ErrorMessage = problem;
    }
    for (const auto& [responseId, callback] : std::exchange(mPricings, {})) {
        response.responseId = responseId;
        callback->Process(response);
    }
}

// ---- The store: a purchase ----

void AndroidPlatformComms::StartPurchase(Text responseId, SetStatusTextDelegate setStatusText, Text sku, Text offerId,
    Text transactionId, PurchaseCallback callback) {
    const auto purchase = New<Purchase>(responseId, std::move(setStatusText), std::move(callback));
    Json payment{{"offerid", offerId}, {"sku", sku}, {"sessionid", Config::Inst().SESSION_ID},
        {"responseid", responseId}, {"transactionid", transactionId}};
    if (const auto product = mCurrentProducts.find(sku); product != mCurrentProducts.end()) {
        payment["price"] = fmt::format("{:.2f}", static_cast<double>(product->second.Micros) / 1'000'000);
        payment["currency"] = product->second.Currency;
    }
    purchase->Show("[/s.purchase_starting_zelmora]");
    if (!mFrameworkComms) return purchase->Answer(OfferResult::Fail, "[/s.purchase_start_fail_zelmora]");
    constexpr double MAX_WAIT = 30;  // seconds
    Scheduler::Inst().Register(New<AnswerTimeout>(Call::Make<&Purchase::GiveUp>(purchase.Get()), MAX_WAIT));
    mFrameworkComms->PutGooglePayment(
        WriteJson(payment), FrameworkCall::Make<&AndroidPlatformComms::ShowPaymentDialog>(this, purchase));
}

void AndroidPlatformComms::ShowPaymentDialog(const FrameworkResponse& response, Purchase& purchase) {
    storeLog.Info("Got payment start response: ", response.Successful);
    if (!purchase.Callback) return;  // the purchase has timed out, and the player was told that it failed
    purchase.IsStarted = true;
    StartMobilePurchaseResponse start;
    if (!response.Successful || !JSONUtils::Deserialise(response.Data, start, "StartMobilePurchaseResponse"))
        return purchase.Answer(OfferResult::Fail, "[/s.purchase_start_fail_zelmora]");
    purchase.Show("[/s.purchase_starting_google]");
    purchase.Sku = start.sku;
    if (!WrapGoogleIABCall("ShowPaymentDialog", "starting purchase", [&](Store& store) { store.Purchase(start.sku); }))
        return purchase.Answer(OfferResult::Reload);
    mPendingPurchases.push_back(&purchase);
}

// Returns the purchase that the store has answered, and removes it from `mPendingPurchases`. The store names only the
// product. After a failure, `sku` is empty, and the oldest purchase is taken.
Ref<AndroidPlatformComms::Purchase> AndroidPlatformComms::TakePendingPurchase(Text sku) {
    const auto found = std::ranges::find_if(
        mPendingPurchases, [&](const auto& purchase) { return sku.empty() || purchase->Sku == sku; });
    if (found == mPendingPurchases.end()) return nullptr;
    const auto purchase = *found;
    mPendingPurchases.erase(found);
    return purchase;
}

void AndroidPlatformComms::PurchaseFailedEvent(Text error, int code) {
    storeLog.Info("Purchase failed, probably cancel: ", error, " code: ", code);
    if (const auto purchase = TakePendingPurchase({})) purchase->Answer(OfferResult::Reload);
}

void AndroidPlatformComms::PurchaseSuccessfulEvent(const StorePurchase& bought) {
    storeLog.Info("Got a successful purchase, need to validate: ", bought.OrderId, " ", bought.ProductId);
    const auto purchase = TakePendingPurchase(bought.ProductId);
    // If no purchase is pending, the product was paid for in an earlier session.
    if (!purchase)
        return PostPayment(bought, FrameworkCall::Make<&AndroidPlatformComms::FinaliseRestoredPayment>(this));
    purchase->Show("[/s.purchase_google_complete]");
    PostPayment(bought, FrameworkCall::Make<&AndroidPlatformComms::FinalisePayment>(this, purchase));
}

void AndroidPlatformComms::PostPayment(const StorePurchase& bought, FrameworkCallback callback) {
    const std::string receipt = WriteJson({{"receipt", bought.Json}, {"signature", bought.Signature}});
    if (mFrameworkComms) mFrameworkComms->PostGooglePayment(receipt, std::move(callback));
    else callback->Process({});
}

// If the server has confirmed the payment, tells the phone's store that the player has got the product. Returns false
// if the server hasn't confirmed the payment.
bool AndroidPlatformComms::Consume(const FrameworkResponse& response, Origin origin) {
    const bool isRestored = origin == Origin::RESTORED;
    PurchaseFinalisedResponse done;
    if (!response.Successful || !JSONUtils::Deserialise(response.Data, done, "PurchaseFinalisedResponse")) return false;
    if (isRestored && done.price.empty()) {
        storeLog.Remote("Error.AndroidPlatformComms.finaliseRestoredPayment Invalid Data",
            "Could not parse framework response -> PurchaseFinalisedResponse");
        return false;
    }
    WrapGoogleIABCall(isRestored ? "finaliseRestoredPayment" : "FinalisePayment",
        isRestored ? "consuming restored product" : "consuming product",
        [&](Store& store) { store.Consume(done.productid); });
    if (done.logPurchase) CallPurchasePixels(done.price, "USD");
    return true;
}

void AndroidPlatformComms::FinalisePayment(const FrameworkResponse& response, Purchase& purchase) {
    storeLog.Info("Got payment completed response from server: ", response.Successful);
    if (Consume(response, Origin::NEW)) purchase.Answer(OfferResult::Success);
    else purchase.Answer(OfferResult::Fail, "[/s.purchase_payment_failed]");
}

static void ShowRestored() {
    doors::Popups::ShowOutcome(
        {.Tag = "purchaserestored", .Title = "[/s.purchase_restored_title]", .Message = "[/s.purchase_restored]"});
}

// Handles the server's answer about a purchase of an earlier session. The player gets a message, as they might
// otherwise pay again.
void AndroidPlatformComms::FinaliseRestoredPayment(const FrameworkResponse& response) {
    storeLog.Info("Got payment completed response from server for restored transaction: ", response.Successful);
    if (!Consume(response, Origin::RESTORED)) return;  // the store reports the purchase again at the next start
    ShowRestored();
}

// ---- The games service ----

static void RefuseAchievements() { storeLog.Error("Achievements currently not supported in this configuration"); }

std::string AndroidPlatformComms::QueuePlatformResponseCall(AchievementCallback callback) {
    static int sUniquePlatformResponseId = 0;
    mPlatformResponse.push_back({sUniquePlatformResponseId, std::move(callback)});
    return ToText(sUniquePlatformResponseId++);
}

void AndroidPlatformComms::TriggerPlatformResponse(int responseId, const PlatformAchievementResult& result) {
    for (size_t i = 0; i < mPlatformResponse.size();) {
        if (mPlatformResponse[i].ResponseId != responseId) {
            ++i;
            continue;
        }
        const AchievementCallback callback = mPlatformResponse[i].Callback;
        // Erased first, as the callback may change the list.
        mPlatformResponse.erase(mPlatformResponse.begin() + static_cast<ptrdiff_t>(i));
        try {
            callback->Process(result);
        } catch (const std::exception& error) {
            storeLog.Remote("CRITICAL.MobilePlatformComms.TriggerPlatformResponse",
                "Exception thrown processing platform response: ", error.what());
        }
    }
}

void AndroidPlatformComms::AchievementPluginResponse(Text response) {
    const size_t first = response.find(':'), second = response.find(':', first + 1);
    int id = 0;
    if (first == response.npos || second == response.npos || !FromText(response.substr(0, first), id))
        return storeLog.Error("The achievement plugin's answer has no id and kind: ", response);
    const Text code = response.substr(first + 1, second - first - 1), json = response.substr(second + 1);

    auto read = [&]<class T>(T result) -> PlatformAchievementResult {
        if (JSONUtils::Deserialise(json, result, "achievement plugin response")) return result;
        storeLog.Error("Failed to parse achievement plugin response JSON: ", json);
        return PlatformAchievementUnsupported();
    };
    PlatformAchievementResult result;  // its default value is "unsupported"
    if (code.empty() || json.empty() || EqualIgnoringCase(code, QDAndroidBridge::UNSUPPORTED_ERROR)
        || EqualIgnoringCase(json, QDAndroidBridge::UNSUPPORTED_ERROR)) {
    } else if (code == "list") result = read(PlatformAchievementListResponseDescr());
    else if (code == "post") result = read(PlatformAchievementPostResultDescr());
    else if (code == "reset") result = read(PlatformAchievementOKDescr());
    else storeLog.Error("Unknown platform response code: ", code);
    if (auto* list = std::get_if<PlatformAchievementListResponseDescr>(&result)) TranslateIds(*list);
    TriggerPlatformResponse(id, result);
}

void AndroidPlatformComms::TranslateIds(PlatformAchievementListResponseDescr& list) const {
    if (!mAchievementLookup) return storeLog.Error("PreProcessResponse called but have not loaded achievement lookup");
    for (auto& achievement : list.achievements) {
        const auto found = mAchievementLookup->find(achievement.id);
        if (found != mAchievementLookup->end()) achievement.id = found->second;
        else storeLog.Error("Unable to find achievement ID for: ", achievement.id);
    }
}

void AndroidPlatformComms::RequestPlatformAchievementList(AchievementCallback callback) {
    if (!HasGamesService()) return callback->Process(PlatformAchievementUnsupported());
    if (mAchievementLookup) return QDAndroidBridge::GetAchievements(QueuePlatformResponseCall(std::move(callback)));
    DataManager::Inst().Load("uimobile/achievements/play_" + Config::Inst().BUILD_ENV + ".txt",
        DataManager::LoadedCall::Make<&AndroidPlatformComms::OnAchievementDataLoaded>(this, callback),
        DataManager::ErrorCall::Make<&AndroidPlatformComms::OnAchievementDataFailed>(this, callback));
}

void AndroidPlatformComms::OnAchievementDataFailed(Text, AchievementCallback callback) {
    callback->Process(PlatformAchievementUnsupported());
}

void AndroidPlatformComms::OnAchievementDataLoaded(Ref<ZelObject> file, AchievementCallback callback) {
    const auto* bytes = dynamic_cast<const BytesAsset*>(file.Get());
    Json json;
    if (!bytes || !ParseJson(bytes->Bytes, json) || !json.is_object()) {
        storeLog.Error("The list of achievements is no JSON object");
        return callback->Process(PlatformAchievementUnsupported());
    }
    Lookup lookup;
    for (const auto& [name, id] : json.items()) {
        const std::string gameId = "qd_" + Config::Inst().BUILD_ENV + "_" + name;
        if (!id.is_string()) continue;
        lookup[gameId] = id;
        lookup[id] = gameId;
    }
    mAchievementLookup = std::move(lookup);
    RequestPlatformAchievementList(std::move(callback));
}

void AndroidPlatformComms::ReportAchievementProgress(Text id, int cur, int max, float, AchievementCallback callback) {
    DebugUtils::Assert(!id.empty(), "Achievement id should not be null or empty");
    if (!mAchievementLookup || !HasGamesService()) return RefuseAchievements();
    const auto found = mAchievementLookup->find(id);
    if (found != mAchievementLookup->end())
        return QDAndroidBridge::ReportAchievementProgress(
            QueuePlatformResponseCall(std::move(callback)), found->second, cur, max);
    PlatformAchievementPostResultDescr refusal;
    refusal.error = "Unable to find real id for achievement: " + std::string(id);
    callback->Process(refusal);
}

void AndroidPlatformComms::ResetAchievements(AchievementCallback callback) {
    if (!mAchievementLookup || !HasGamesService()) return RefuseAchievements();
    QDAndroidBridge::ResetAchievements(QueuePlatformResponseCall(std::move(callback)));
}

void AndroidPlatformComms::ShowAchievementWindow() {
    if (HasGamesService()) QDAndroidBridge::ShowAchievementWindow();
    else PlatformComms::ShowAchievementWindow();
}

void AndroidPlatformComms::ResetLeaderboard(AchievementCallback callback) {
    if (!HasLeaderboard()) return storeLog.Error("Leaderboard is not available in this configuration");
    QDAndroidBridge::ResetLeaderboards(
        QueuePlatformResponseCall(std::move(callback)), Config::Inst().GPL_LEADERBOARD_ID);
}

void AndroidPlatformComms::ShowLeaderboardWindow() {
    if (HasLeaderboard()) QDAndroidBridge::ShowLeaderboardWindow(Config::Inst().GPL_LEADERBOARD_ID);
    else storeLog.Error("Leaderboard window is not available in this configuration");
}

void AndroidPlatformComms::SetLeaderboardScore(int score) {
    if (HasLeaderboard()) QDAndroidBridge::SetLeaderboardScore(Config::Inst().GPL_LEADERBOARD_ID, score);
    else storeLog.Info("Leaderboard currently not supported in this configuration");
}

// ---- The device, and analytics ----

void AndroidPlatformComms::GotoGameInStore() {
    const std::string& id = Config::Inst().HOCKEY_APP_BUNDLEID;
    if (id.empty()) storeLog.Info("Unable to open store");
    else QDAndroidBridge::GoToGameInStore(id);
}

std::string AndroidPlatformComms::GetNetworkOperatorName() const { return QDAndroidBridge::GetNetworkOperatorName(); }

bool AndroidPlatformComms::IsWifiEnabled() const { return QDAndroidBridge::IsWifiEnabled(); }

float AndroidPlatformComms::GetBatteryLevel() const { return QDAndroidBridge::GetBatteryLevel(); }

void AndroidPlatformComms::SetSenderId() {
    storeLog.Info("SetSenderId");
    QDAndroidBridge::SetSenderId();
}

void AndroidPlatformComms::Brag(Text, Text, Text, Text, Text) {
    storeLog.Error(
        "Ignoring request to brag as it is not enabled on this account type: ", doors::Accounts::PrimaryLoginType());
}

void AndroidPlatformComms::CallPostTutorialPixels(bool wasTutorialSkipped) {
    FBAppEvents::LogTutorialComplete(Config::Inst().USER_ID, wasTutorialSkipped);
    FireBaseEvents::LogTutorialCompleted(wasTutorialSkipped);
}

void AndroidPlatformComms::CallPurchasePixels(Text amount, Text currency) {
    FBAppEvents::LogPayment(Config::Inst().USER_ID, amount, currency);
}

}  // namespace qd
