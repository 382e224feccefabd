#pragma once
#include "Game/Accounts/PlatformComms.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Platform/Device/PhoneServices.h"
#include <map>
#include <optional>

namespace qd {

// The phone's services. A purchase is announced to the game's server, made in the phone's store, and consumed only
// after the server has confirmed the payment. Payments that weren't confirmed are sent to the server again when the
// store starts. Each purchase gets exactly one answer. Only the main thread may use this.
class AndroidPlatformComms : public PlatformComms {
public:
    AndroidPlatformComms();
    void Dispose() override;
    // The store needs this connection. Each session has its own.
    void SetFrameworkComms(FrameworkGatewayConnection* framework) { mFrameworkComms = framework; }

    proto::AuthPlatform PlatformType() const override { return proto::AuthPlatform::gpl; }
    void Brag(Text ident, Text body, Text title, Text image, Text reason) override;
    void CallPostTutorialPixels(bool wasTutorialSkipped) override;
    void CallPurchasePixels(Text amount, Text currency) override;

    // The games service answers only if the player has signed in with the phone's own account.
    void ShowAchievementWindow() override;
    void RequestPlatformAchievementList(AchievementCallback callback) override;
    void ReportAchievementProgress(Text id, int cur, int max, float progress, AchievementCallback callback) override;
    void ResetAchievements(AchievementCallback callback) override;
    void ResetLeaderboard(AchievementCallback callback) override;
    // Handles an answer of the games service, such as "7:post:{...}": the request's id, the kind of answer, and JSON.
    void AchievementPluginResponse(Text response) override;
    void SetLeaderboardScore(int score) override;
    void ShowLeaderboardWindow() override;

    void GotoGameInStore() override;
    std::string GetNetworkOperatorName() const override;
    bool IsWifiEnabled() const override;
    float GetBatteryLevel() const override;
    void SetSenderId() override;

    bool IsStoreReady() const override;
    void DynamicOffers(int value) override;
    void RequestSKUPricing(Text responseId, SetStatusTextDelegate setStatusText, const RequestSKUOffersList& offerList,
        PricingCallback callback) override;
    void StartPurchase(Text responseId, SetStatusTextDelegate setStatusText, Text sku, Text offerId, Text transactionId,
        PurchaseCallback callback) override;

private:
    struct Purchase;

    // ---- The store ----
    void RegisterForEvents();
    void UnregisterFromEvents();
    void BillingSupported();
    void BillingNotSupported(Text error);
    void QueryInventory(const FrameworkResponse& response);
    void ProductListReceivedEvent(const std::vector<StorePurchase>& owned, const std::vector<StoreProduct>& products);
    void ProductListRequestFailedEvent(Text error);
    void AnswerPricing(Text problem);  // `problem` is shown to the player if no prices are known
    void ShowPaymentDialog(const FrameworkResponse& response, Purchase& purchase);
    void PurchaseSuccessfulEvent(const StorePurchase& bought);
    void PurchaseFailedEvent(Text error, int code);
    void PostPayment(const StorePurchase& bought, FrameworkCallback callback);
    void FinalisePayment(const FrameworkResponse& response, Purchase& purchase);
    void FinaliseRestoredPayment(const FrameworkResponse& response);
    enum class Origin { NEW, RESTORED };
    bool Consume(const FrameworkResponse& response, Origin origin);
    Ref<Purchase> TakePendingPurchase(Text sku);

    // ---- The games service ----
    void OnAchievementDataLoaded(Ref<ZelObject> file, AchievementCallback callback);
    void OnAchievementDataFailed(Text url, AchievementCallback callback);
    std::string QueuePlatformResponseCall(AchievementCallback callback);
    void TriggerPlatformResponse(int responseId, const PlatformAchievementResult& result);
    void TranslateIds(PlatformAchievementListResponseDescr& list) const;

    WeakRef<FrameworkGatewayConnection> mFrameworkComms;
    bool mHasStore = false;
    std::optional<double> mProductsAskedAt;  // when the list of products was requested; none: no answer is expected
    std::map<std::string, StoreProduct, std::less<>> mCurrentProducts;
    std::vector<std::pair<std::string, PricingCallback>> mPricings;  // unanswered requests for prices, by their ids
    std::vector<Ref<Purchase>> mPendingPurchases;                    // purchases that the store hasn't answered yet

    using Lookup = std::map<std::string, std::string, std::less<>>;
    // Finds the service's id of an achievement by the game's id, and the other way round.
    std::optional<Lookup> mAchievementLookup;
    struct PendingPlatformResponse {
        int ResponseId;
        AchievementCallback Callback;
    };
    std::vector<PendingPlatformResponse> mPlatformResponse;
};

}  // namespace qd
