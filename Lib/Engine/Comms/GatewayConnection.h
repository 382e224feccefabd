#pragma once
#include "Lib/Engine/Comms/GameConnection.h"
#include "QDProto/Codec.h"
#include "QDProto/Gateway.h"

namespace qd {

// The connection for everything except battles. There is only one at a time. It handles the gateway's own messages and
// passes all others on. Always encrypted. Sending reports no errors to the caller: a message that can't be sent is
// logged and dropped.
class GatewayConnection : public GameConnection {
public:
    GatewayConnection() : GameConnection(GATEWAY_LIMITS, true) {}

    Event<const proto::AuthenticationResponse&> OnAuthenticated;  // an answer to the login, also a refusal
    Event<proto::ErrorCodes, std::string_view> OnErrorResponse;
    Event<bool, std::string_view> OnGenericResponse;
    // Raised for each envelope that isn't for the gateway itself. It is valid during the call. The payload is unchanged
    // and begins with its flag byte: `DecodeMessage(*action.payload, Packing::FLAGGED, GATEWAY_LIMITS, message)`.
    Event<const proto::Action&> OnActionEvent;

    void Update() override;
    void Authenticate(proto::DevicePlatform devicePlatform, proto::AuthPlatform authPlatform,
        proto::DistributionPlatform distributionPlatform, std::string_view authType, std::string_view authData,
        std::string_view clientIP);
    bool IsAuthenticated() const { return mIsAuthenticated; }

    // The id is one of `Actions` or, for the game's service, of `OBActions`.
    void SendMessage(proto::ActionHandler handler, int actionId) { SendPayload(handler, actionId, {}); }
    template <wire::Message T> void SendMessageWithPayload(
        proto::ActionHandler handler, int actionId, const T& message) {
        if (Encode(message)) SendPayload(handler, actionId, mPayload);
    }
    // Sends the message every `interval` seconds. Returns an id that ends this when given to `ClearRepeatingMessage`,
    // or -1 when the message can't be sent.
    int SendMessageRepeating(float interval, proto::ActionHandler handler, int actionId) {
        return SendPayloadRepeating(interval, handler, actionId, {});
    }
    template <wire::Message T> int SendMessageWithPayloadRepeating(
        float interval, proto::ActionHandler handler, int actionId, const T& message) {
        return Encode(message) ? SendPayloadRepeating(interval, handler, actionId, mPayload)
                               : RepeatingSendHandle::Empty.mId;
    }
    void ClearRepeatingMessage(int handleId);
    void ClearAllRepeatingMessages();

    int64_t TimeOffsetMilli() const { return mTimeOffset; }  // the server's clock less ours
    int64_t TimeOffsetSeconds() const { return mTimeOffset / 1000; }

    // The node that a server has assigned to this client; kept between runs. Empty when there is none.
    static void SetGatewayNodeId(std::string_view id);
    static std::string GetGatewayNodeId();
    static void ClearGatewayNodeId();

protected:
    std::string_view ConnectionType() const override { return "[GatewayConnection]"; }
    void Connect() override;
    void PingServerInternal() override;
    bool HandleMessage(std::string_view bytes) override;
    void OnBadMessage() override;
    void HandlePong() override;
    void HandleConnectionFailed() override;
    void OnConnectionError(std::string_view problem) override;
    void OnDisconnect() override;

private:
    template <class T> bool Encode(const T& message) {
        std::string problem;
        mPayload.clear();
        return qd::Encode(message, mPayload, &problem) || (WarnOfUnsent(problem), false);
    }
    static void WarnOfUnsent(std::string_view problem);
    bool BuildFrame(proto::ActionHandler handler, int actionId, std::string_view payload);
    void SendPayload(proto::ActionHandler handler, int actionId, std::string_view payload);
    int SendPayloadRepeating(float interval, proto::ActionHandler handler, int actionId, std::string_view payload);
    void HandleGatewayAction(const proto::Action& action);
    void ReportLoss(std::string_view message);

    proto::Action mOutgoing, mIncoming;  // reused for each message, to save memory allocations
    std::string mPayload, mFrame;
    int64_t mTimeOffset = 0;
    bool mIsAuthenticated = false, mIsPlayerAway = false;
    bool mHasAnsweredLogin = false;  // if so, the stored node works and is kept
};

}  // namespace qd
