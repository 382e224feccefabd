#pragma once
#include "Lib/Engine/Comms/GameConnection.h"
#include "QDProto/Codec.h"
#include "QDProto/Gateway.h"

namespace qd {

// The connection to the gateway, which passes messages on to all other servers. Only the combat server has a connection
// of its own. There is one `GatewayConnection` at a time, and it is always encrypted.
class GatewayConnection : public GameConnection {
public:
    GatewayConnection() : GameConnection(GATEWAY_LIMITS, true) {}

    // raised for each answer to a sign-in, also if it was refused
    Event<const proto::AuthenticationResponse&> OnAuthenticated;
    Event<proto::ErrorCodes, std::string_view> OnErrorResponse;
    Event<bool, std::string_view> OnGenericResponse;
    // Raised for each message that isn't for the gateway itself. The message exists only during the call. Read its
    // content with `DecodeMessage(*action.payload, Packing::FLAGGED, GATEWAY_LIMITS, message)`.
    Event<const proto::Action&> OnActionEvent;

    void Update() override;
    void Authenticate(proto::DevicePlatform devicePlatform, proto::AuthPlatform authPlatform,
        proto::DistributionPlatform distributionPlatform, std::string_view authType, std::string_view authData,
        std::string_view clientIP);
    bool IsAuthenticated() const { return mIsAuthenticated; }

    // `actionId` is a value of `Actions`, or of `OBActions` if `handler` is the game's own service.
    void SendMessage(proto::ActionHandler handler, int actionId) { SendPayload(handler, actionId, {}); }
    template <wire::Message T> void SendMessageWithPayload(
        proto::ActionHandler handler, int actionId, const T& message) {
        if (Encode(message)) SendPayload(handler, actionId, mPayload);
    }
    // Sends the message every `interval` seconds. To end this, pass the result to `ClearRepeatingMessage`. The result
    // is -1 if the message can't be sent.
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

    // how far the server's clock is ahead of this device's clock
    int64_t TimeOffsetMilli() const { return mTimeOffset; }
    int64_t TimeOffsetSeconds() const { return mTimeOffset / 1000; }

    // The servers run on several machines, called nodes. This is the id of the node to which the client was assigned,
    // or "". It is stored for the next run.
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
    bool AwaitsAnswer() const override { return mAwaitsLogin || GameConnection::AwaitsAnswer(); }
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

    proto::Action mOutgoing, mIncoming;  // used again for each message, which avoids allocating memory
    std::string mPayload, mFrame;
    int64_t mTimeOffset = 0;
    bool mIsAuthenticated = false, mIsPlayerAway = false;
    bool mAwaitsLogin = false, mHasAnsweredLogin = false;
};

}  // namespace qd
