/*
 * Turns the game's store requests into JSON for the gateway and hands the answers to the callers'
 * callbacks. Prices take one round trip: `RequestSKUPricing` posts the offers and `PricingUpdate`
 * parses the answer. A purchase takes two steps: `StartPurchase` sends the order, and the
 * gateway's answer leads to `ShowPurchaseJavascript`, which waits for the message that
 * `PurchaseListener` translates into an offer result. The network in `Config`, not the platform
 * type stored here, decides which gateway call is used.
 */
#include "Game/Accounts/WebPlatformComms.h"
#include "Game/Comms/Phone/GameClientManager.h"
#include "Lib/Core/Config.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {
namespace {

using proto::AuthPlatform;
constexpr Logger webLog = Log::GetLoggerForClass<WebPlatformComms>();

struct JavascriptPurchaseResponse {
    DESCRIBED_RECORD(JavascriptPurchaseResponse)
    FIELD(std::string, status);
    DESCRIBED_END
};
DESCRIBE_RECORD(JavascriptPurchaseResponse)

struct PurchaseListener : ZelObject {
    explicit PurchaseListener(PurchaseCallback callback) : Callback(std::move(callback)) {}

    // Only the exact text "completed" counts as a success. Any other status, even an empty one,
    // gives `Reload`.
    void OnPurchaseUpdate(const JavascriptPurchaseResponse& response) {
        OfferPurchaseResponse outcome;
        outcome.Result = response.status == "completed" ? OfferResult::Success : OfferResult::Reload;
        Callback->Process(outcome);
    }

    const PurchaseCallback Callback;
};

}  // namespace

AuthPlatform WebPlatformComms::PlatformType() const {
    // `mock` is the initial value of `mPlatformType` and so means "not set" here:
    // `SetPlatformType` must have been called with another value first.
    DebugUtils::Assert(mPlatformType != AuthPlatform::mock, "Platform type not yet set");
    return mPlatformType;
}

void WebPlatformComms::SetPlatformType(AuthPlatform type) {
    webLog.Info("Setting platform type: ", type);
    mPlatformType = type;
}

void WebPlatformComms::RequestPlatformAchievementList(AchievementCallback callback) {
    webLog.Info("Ignoring request for platform achivements on web");
    PlatformComms::RequestPlatformAchievementList(std::move(callback));
}

void WebPlatformComms::RequestSKUPricing(Text responseId, SetStatusTextDelegate setStatusText,
    const RequestSKUOffersList& offerList, PricingCallback callback) {
    setStatusText->Process("[/s.pricing_starting_zelmora]");
    Json offers = Json::array();
    for (const RequestSKUOffer& offer : offerList.offers)
        offers.push_back({{"offerid", offer.offerid}, {"sku", offer.sku}});
    const std::string body = WriteJson({{"offers", offers}});
    // The response id travels with the call, so that `PricingUpdate` can put it into the answer
    // whether or not the request succeeded.
    const auto onAnswer = FrameworkCall::Make<&WebPlatformComms::PricingUpdate>(this, responseId, callback);
    switch (Config::Inst().SOCIAL_NETWORK) {
        case AuthPlatform::fbg: mFrameworkComms->PostFacebookPricing(body, onAnswer); break;
        case AuthPlatform::zmp:
        case AuthPlatform::mock: mFrameworkComms->PostZELMORAPricing(body, onAnswer); break;
        default: break;
    }
}

void WebPlatformComms::PricingUpdate(const FrameworkResponse& response, Text responseId, PricingCallback callback) {
    OfferPricingResponse prices;
    if (!response.Successful || !JSONUtils::Deserialise(response.Data, prices, "OfferPricingResponse")) {
        // Starts again from an empty answer, so that nothing a failed parse may have left behind
        // reaches the caller together with the error.
        prices = {};
        prices.Result = OfferResult::Fail;
        prices.ErrorMessage = "[/s.pricing_failed]";
    }
    prices.responseId = responseId;
    callback->Process(prices);
}

void WebPlatformComms::StartPurchase(Text responseId, SetStatusTextDelegate setStatusText, Text, Text offerId,
    Text transactionId, PurchaseCallback callback) {
    setStatusText->Process("[/s.purchase_starting_zelmora]");
    // The order names the offer by its id; the SKU, the unnamed parameter, isn't sent.
    const std::string body = WriteJson({{"offerid", offerId}, {"sessionid", Config::Inst().SESSION_ID},
        {"responseid", responseId}, {"transactionid", transactionId}});
    const auto onAnswer = FrameworkCall::Make<&WebPlatformComms::ShowPurchaseJavascript>(this, setStatusText, callback);
    // Unlike prices, a purchase isn't sent for `mock`, so such a client can ask for prices but
    // can't order.
    switch (Config::Inst().SOCIAL_NETWORK) {
        case AuthPlatform::zmp: mFrameworkComms->PutZELMORAPayment(body, onAnswer); break;
        case AuthPlatform::fbg: mFrameworkComms->PutFacebookPayment(body, onAnswer); break;
        default: break;
    }
}

void WebPlatformComms::ShowPurchaseJavascript(
    const FrameworkResponse&, SetStatusTextDelegate setStatusText, PurchaseCallback callback) {
    // Only the text depends on the network. The wait for the purchase's outcome is the same for
    // both stores.
    setStatusText->Process(Config::Inst().SOCIAL_NETWORK == AuthPlatform::fbg ? "[/s.purchase_starting_facebook]"
                                                                              : "[/s.purchase_starting_zelmoralive]");
    const auto outcome = New<PurchaseListener>(std::move(callback));
    if (GameClientManager* manager = GameClientManager::Inst())
        manager->RequestExternal<JavascriptPurchaseResponse>(
            CallWith<const JavascriptPurchaseResponse&>::Make<&PurchaseListener::OnPurchaseUpdate>(outcome.Get()));
}

}  // namespace qd
