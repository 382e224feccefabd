// The services of the platform that the game runs on: its store, its games service, and facts about the device.
#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Describe.h"
#include "Platform/Base/Disposable.h"
#include "QDProto/Enumerations.h"
#include <variant>

namespace qd {

// ---- Offers ----

struct RequestSKUOffer {
    std::string offerid, sku;
};  // `offerid` is the server's id, `sku` the store's
struct RequestSKUOffersList {
    std::vector<RequestSKUOffer> offers;
};

enum class OfferResult {
    Success,
    Fail,    // the player must be told why it failed
    Reload,  // nothing was bought, as when the player cancels
};
struct OfferPrice {
    DESCRIBED_RECORD(OfferPrice)
    FIELD(std::string, offerid);
    FIELD(std::string, sku);
    FIELD(std::string, pricing);  // the price as the player reads it
    DESCRIBED_END
};
struct OfferPricingResponse {
    DESCRIBED_RECORD(OfferPricingResponse)
    FIELD(std::string, responseId);  // the id that the caller gave to the request
    FIELD(OfferResult, Result) = OfferResult::Success;
    // the reason for a failure, a text such as "[/s.pricing_failed]"; empty if there was none
    FIELD(std::string, ErrorMessage);
    FIELD(std::vector<OfferPrice>, offers);
    DESCRIBED_END
};
struct OfferPurchaseResponse {
    std::string responseId;
    OfferResult Result = OfferResult::Success;
    std::string ErrorMessage;
};
using SetStatusTextDelegate = Ref<CallWith<std::string_view>>;  // shows the player how far a purchase is
using PricingCallback = Ref<CallWith<const OfferPricingResponse&>>;
using PurchaseCallback = Ref<CallWith<const OfferPurchaseResponse&>>;

// ---- Achievements ----

struct PlatformAchievementDescr {
    DESCRIBED_RECORD(PlatformAchievementDescr)
    FIELD(std::string, id);
    FIELD(float, percentComplete) = 0;
    FIELD(int, cur) = 0;
    FIELD(int, max) = 0;
    DESCRIBED_END
};
struct PlatformAchievementListResponseDescr {
    DESCRIBED_RECORD(PlatformAchievementListResponseDescr)
    FIELD(bool, needsRetry) = false;
    FIELD(std::string, platform);
    FIELD(std::string, error);
    FIELD(std::vector<PlatformAchievementDescr>, achievements);
    DESCRIBED_END
};
struct PlatformAchievementPostResultDescr {
    DESCRIBED_RECORD(PlatformAchievementPostResultDescr)
    FIELD(std::string, error);
    FIELD(bool, needsRetry) = false;
    DESCRIBED_END
};
struct PlatformAchievementOKDescr {
    DESCRIBED_RECORD(PlatformAchievementOKDescr)
    FIELD(bool, success) = false;
    FIELD(std::string, error);
    DESCRIBED_END
};
struct PlatformAchievementUnsupported {};
using PlatformAchievementResult = std::variant<PlatformAchievementUnsupported, PlatformAchievementListResponseDescr,
    PlatformAchievementPostResultDescr, PlatformAchievementOKDescr>;
using AchievementCallback = Ref<CallWith<const PlatformAchievementResult&>>;

// ---- The interface ----

// The base class of all platforms. It has no services itself: most of its methods do nothing, and they only call their
// callback if a comment says so. In subclasses, an answer may come late or never. Only the main thread may use this.
class PlatformComms : public Disposable {
protected:
    using Text = std::string_view;
public:
    PlatformComms();  // makes `doors::Accounts::PlatformType` return the type of this platform
    virtual bool IsStoreReady() const { return true; }  // the store knows its prices and can sell
    virtual bool CanBrag() const { return false; }
    // Whether the ids of achievements begin with the names of the game and of the servers' environment.
    virtual bool AppendGameAndEnvToAchievements() const { return true; }
    virtual proto::AuthPlatform PlatformType() const { return proto::AuthPlatform::no_auth; }
    virtual void Brag(Text /*ident*/, Text /*body*/, Text /*title*/, Text /*image*/, Text /*reason*/) {}
    virtual void OnDisconnect() {}
    virtual void SetPlayerId(Text) {}

    // These three send events to analytics services outside the game.
    virtual void CallInstallPixels(Text /*userId*/) {}
    virtual void CallPostTutorialPixels(bool /*wasTutorialSkipped*/) {}
    virtual void CallPurchasePixels(Text /*amount*/, Text /*currency*/) {}

    virtual void ShowAchievementWindow();
    virtual void RequestPlatformAchievementList(AchievementCallback callback);  // always calls `callback`
    virtual void ReportAchievementProgress(Text id, int cur, int max, float progress, AchievementCallback callback);
    virtual void ResetAchievements(AchievementCallback callback);
    virtual void ResetLeaderboard(AchievementCallback) {}
    virtual void AchievementPluginResponse(Text response);
    virtual void SetLeaderboardScore(int) {}
    virtual void ShowLeaderboardWindow() {}

    virtual void GotoGameInStore() {}
    virtual std::string GetNetworkOperatorName() const { return "NetworkOperator not supported in NullPlatformComms"; }
    virtual bool IsWifiEnabled() const { return false; }
    virtual float GetBatteryLevel() const { return 1; }
    virtual void SetSenderId() {}  // registers the device for push messages

    // 1 starts the store. With other values the game ignores the store's messages.
    virtual void DynamicOffers(int /*value*/) {}
    virtual void RequestSKUPricing(
        Text /*responseId*/, SetStatusTextDelegate, const RequestSKUOffersList&, PricingCallback) {}
    virtual void StartPurchase(Text /*responseId*/, SetStatusTextDelegate, Text /*sku*/, Text /*offerId*/,
        Text /*transactionId*/, PurchaseCallback) {}
};
using IPlatformComms = PlatformComms;

struct NullPlatformComms : PlatformComms {
    NullPlatformComms();
};
struct MockPlatformComms : PlatformComms {
    proto::AuthPlatform PlatformType() const override { return proto::AuthPlatform::mock; }
    std::string GetNetworkOperatorName() const override { return "NetworkOperator not supported in MockPlatformComms"; }
};

}  // namespace qd
