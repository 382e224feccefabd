#pragma once
#include "Game/Accounts/PlatformComms.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"

namespace qd {

// The platform of a client that runs in a web page. The game's server sets the prices and sells; the page shows the
// purchase.
class WebPlatformComms : public PlatformComms {
public:
    explicit WebPlatformComms(FrameworkGatewayConnection& framework) : mFrameworkComms(&framework) {}
    proto::AuthPlatform PlatformType() const override;
    void SetPlatformType(proto::AuthPlatform type);
    void RequestPlatformAchievementList(AchievementCallback callback) override;
    std::string GetNetworkOperatorName() const override { return "NetworkOperator not supported in Webplayer"; }
    bool IsWifiEnabled() const override { return true; }
    // If the platform has no store, the callbacks are never processed.
    void RequestSKUPricing(Text responseId, SetStatusTextDelegate setStatusText, const RequestSKUOffersList& offerList,
        PricingCallback callback) override;
    void StartPurchase(Text responseId, SetStatusTextDelegate setStatusText, Text sku, Text offerId, Text transactionId,
        PurchaseCallback callback) override;
private:
    void PricingUpdate(const FrameworkResponse& response, Text responseId, PricingCallback callback);
    void ShowPurchaseJavascript(
        const FrameworkResponse& response, SetStatusTextDelegate setStatusText, PurchaseCallback callback);
    Ref<FrameworkGatewayConnection> mFrameworkComms;
    proto::AuthPlatform mPlatformType = proto::AuthPlatform::mock;
};

}  // namespace qd
