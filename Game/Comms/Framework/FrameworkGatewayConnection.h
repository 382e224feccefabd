#pragma once
#include "Game/Comms/GameServiceProvider.h"
#include "Platform/Base/Call.h"

namespace qd {

struct FrameworkResponse {
    bool Successful = false;
    // The answer's body, in most cases JSON, which is valid during the call. If there is no body, `data()` is null.
    std::string_view Data;
};
using FrameworkCall = CallWith<const FrameworkResponse&>;
using FrameworkCallback = Ref<FrameworkCall>;

// No number is used twice while the program runs, so an old answer never reaches a request of a later session.
struct CorrelationIdManager {
    static std::string GetUnique();
};

// Sends requests to the services behind the accounts, for example about settings, friends and purchases. Each request
// names an end point, returns its id, and passes the answer to its callback. The callback is never called if the
// session ends first. Main thread.
class FrameworkGatewayConnection : public Disposable {
    using Text = std::string_view;
    using Callback = FrameworkCallback;
    using Parameters = std::vector<Text>;
public:
    explicit FrameworkGatewayConnection(GameServiceProvider& gatewayComms);
    void Dispose() override;
    void Disconnect() { Dispose(); }

    // Sends a request and returns its id, which is empty once this object is disposed.
    std::string Out(Text endPoint, const Parameters& parameters, Text data, Callback callback);
    std::string Out(Text endPoint, const Parameters& parameters, Callback callback) {
        return Out(endPoint, parameters, {}, callback);
    }
    std::string Out(Text endPoint, Callback callback) { return Out(endPoint, {}, {}, callback); }
    // Sends the request every `interval` seconds, and ignores the answers. Returns `NOT_REPEATED` if that isn't
    // possible.
    int OutRepeating(float interval, Text endPoint);
    void CancelRequest(Text correlationId);  // ignores the answer to this request

    std::string GetActiveLinks(Callback callback) { return Out("get_activelinks", callback); }
    std::string GetValidLinks(Callback callback) { return Out("get_validlinks", callback); }
    std::string GetAccountLink(Text platform, Text auth_type, Text auth_data, Text device_platform, Callback callback) {
        return Out("get_accountlink", {platform, auth_type, auth_data, device_platform}, callback);
    }
    std::string PutAccountLink(Text jsonData, Callback callback) { return Put("put_accountlink", jsonData, callback); }
    std::string GetSettings(Callback callback) { return Out("get_settings", callback); }
    std::string SetSettings(Text jsonData, Callback callback) { return Put("set_settings", jsonData, callback); }
    std::string SetLanguage(Text jsonData, Callback callback) { return Put("set_language", jsonData, callback); }
    std::string PostFriendsData(Text jsonData, Callback callback) { return Put("post_friends", jsonData, callback); }
    std::string GetFriendsData(Callback callback) { return OutForPlayer("get_friends", callback); }
    std::string GetPlayerAvatar(Callback callback) { return OutForPlayer("get_playeravatar", callback); }
    std::string GetPlayerAvatarURL(Text playerID, Callback callback);
    std::string SetPlayerAvatar(Text base64EncodedPng, Callback callback) {
        return Put("set_playeravatar", base64EncodedPng, callback);
    }
    std::string SetPush(Text pushJSON) { return Put("set_push", pushJSON, nullptr); }
    std::string GetKeepAlive() { return Out("get_keepalive", nullptr); }
    int KeepAliveRepeating(float interval) { return OutRepeating(interval, "get_keepalive"); }
    std::string PutAuthorisationCode(Text authorisationData, Callback callback) {
        return Put("put_authorisationcode", authorisationData, callback);
    }
    std::string GetInviteCode(Callback callback) { return Out("get_invites", callback); }
    std::string PutInviteCode(Text payload, Callback callback) { return Put("put_invites", payload, callback); }
    std::string CheckInviteCode(Text inviteCode, Callback callback) {
        return Out("get_invitesstatus", {inviteCode}, callback);
    }
    void GetHelpshiftConfig(Callback callback) { Put("post_helpshiftconfig", R"({"platform":"android"})", callback); }
    void PostHelpshiftSupportExperienceWeb(Text configJSON, Callback callback) {
        Put("post_helpshiftsupportexperienceweb", configJSON, callback);
    }

    std::string GetGoogleSKUs(Callback callback) { return Out("get_googleskus", callback); }
    std::string PutGooglePayment(Text paymentJSON, Callback callback) {
        return Put("put_googlepayment", paymentJSON, callback);
    }
    std::string PostGooglePayment(Text receiptJSON, Callback callback) {
        return Put("post_googlepayment", receiptJSON, callback);
    }
    std::string PutIOSPayment(Text paymentJSON, Callback callback) {
        return Put("put_iospayment", paymentJSON, callback);
    }
    std::string PostIOSPayment(Text receiptJSON, Callback callback) {
        return Put("post_iospayment", receiptJSON, callback);
    }
    std::string PutSteamPayment(Text paymentJSON, Callback callback) {
        return Put("put_steampayment", paymentJSON, callback);
    }
    std::string PostSteamPayment(Text receiptJSON, Callback callback) {
        return Put("post_steampayment", receiptJSON, callback);
    }
    std::string PostSteamPricing(Text pricingJSON, Callback callback) {
        return Put("post_steampricing", pricingJSON, callback);
    }
    std::string PutFacebookPayment(Text paymentJSON, Callback callback) {
        return Put("put_facebookpayment", paymentJSON, callback);
    }
    std::string PostFacebookPricing(Text pricingJSON, Callback callback) {
        return Put("post_facebookpricing", pricingJSON, callback);
    }
    std::string PutZELMORAPayment(Text paymentJSON, Callback callback) {
        return Put("put_zelmorapayment", paymentJSON, callback);
    }
    std::string PostZELMORAPricing(Text pricingJSON, Callback callback) {
        return Put("post_zelmorapricing", pricingJSON, callback);
    }
    std::string PutMockPayment(Text paymentJSON, Callback callback) {
        return Put("put_mockpayment", paymentJSON, callback);
    }
    std::string PostMockPayment(Text receiptJSON, Callback callback) {
        return Put("post_mockpayment", receiptJSON, callback);
    }
    std::string PostMockPricing(Text pricingJSON, Callback callback) {
        return Put("post_mockpricing", pricingJSON, callback);
    }
    std::string DebugCommand(Text endpoint, const Parameters& data, Callback callback) {
        return Out(endpoint, data, callback);
    }

private:
    struct IdToCallback {
        std::string CorrelationId;
        FrameworkCallback Callback;
    };

    std::string Put(Text endPoint, Text data, Callback callback) { return Out(endPoint, {}, data, callback); }
    // Sends a request about the player's own account, together with the player's credential.
    std::string OutForPlayer(Text endPoint, Callback callback);
    bool WaitsForGoogleLogin(Ref<Call> then);
    void OnGoogleLoginRefreshed(Text endPoint, Callback callback);
    void SendGetPlayerAvatarURL(Text playerID, Callback callback) { Out("get_playeravatarurl", {playerID}, callback); }
    void OnFrameworkMessage(Text correlationId, bool successful, Text data);

    Ref<GameServiceProvider> mGatewayProvider;
    std::vector<IdToCallback> mPendingRequests;
};

}  // namespace qd
