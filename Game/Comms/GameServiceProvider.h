#pragma once
#include "Game/Comms/ILogGenericEventComms.h"
#include "Platform/Base/Disposable.h"
#include "QDProto/Forward.h"
#include <span>
#include <string>
#include <vector>

namespace qd {

class GatewayConnection;

// Connects the game's channels with the gateway: puts their messages into envelopes, and raises an event for each
// message that arrives. Each session has one such object. Main thread.
class GameServiceProvider : public Disposable, public ILogGenericEventComms {
public:
    static constexpr int NOT_REPEATED = -1;  // the handle that is returned when a message can't be repeated

    GameServiceProvider();
    ~GameServiceProvider() override;
    void Dispose() override;

    void Connect(std::string_view hostname, std::string_view ip, std::vector<int> ports);
    void Authenticate(proto::DevicePlatform devicePlatform, proto::AuthPlatform authPlatform,
        proto::DistributionPlatform distributionPlatform, std::string_view authType, std::string_view authData,
        std::string_view clientIP);
    void Update();  // call this once a frame; it raises all events

    bool IsConnected() const;
    bool IsAuthenticated() const;
    bool CanSend() const { return IsConnected() && IsAuthenticated(); }
    bool GatewayConnectionStable() const;
    std::string ConnectionDetails() const;
    std::string ServerIP() const;
    const std::string& UserId() const { return mUserId; }  // the player of the last sign-in that succeeded
    bool UserTriggeredDisconnect() const;
    void SetUserTriggeredDisconnect(bool isTriggered);
    int64_t TimeOffsetMilli() const;  // the server's clock minus this device's clock
    int64_t TimeOffsetSeconds() const { return TimeOffsetMilli() / 1000; }

    void SendBaseMessage(std::string_view text);
    void SendSectorMessage(int mapId, std::string_view text);
    void SendPelorixMessage(std::string_view taskType, std::string_view text);
    // If `data.data()` is null, the message has no body.
    void SendFrameworkMessage(std::string_view correlationId, std::string_view endPoint,
        std::span<const std::string_view> parameters, std::string_view data);
    bool SendPing();
    void SendSamplePing();
    void SendDisconnectToGateway();

    // Sends the message again every `interval` seconds, until the returned handle is cleared.
    int SendBaseMessageRepeating(std::string_view text, float interval);
    int SendFrameworkMessageRepeating(float interval, std::string_view endPoint);
    int SendPingRepeating(float interval);  // needs no sign-in
    void ClearRepeatingMessage(int handleId);
    void ClearAllRepeatingMessages();

    bool CanLogGenericEvent() const override { return CanSend(); }
    void LogGenericEvent(std::string_view tag, std::string_view jsonBlob) override;

    Event<bool> OnConnectionChanged;  // raised with `true` once connected; a lost connection ends the session
    Event<> OnPingResponse;
    Event<const proto::AuthenticationResponse&> OnAuthenticated;  // also raised when the sign-in was refused
    // The correlation id of the request, whether it succeeded, and the answer's body. Without a body, its `data()` is
    // null.
    Event<std::string_view, bool, std::string_view> OnFrameworkMessage;
    Event<std::string_view> OnBaseMessage;
    Event<std::string_view, int> OnMetaMessage;  // the text, and the map's id
    Event<std::string_view> OnPelorixMessage;
    Event<int, std::string_view> OnBroadcastMessage;  // type and text, in the player's language
private:
    bool CanSendOrDie();
    template <class T> void Send(proto::OBActions action, const T& message);
    template <class T> int SendRepeating(float interval, proto::OBActions action, const T& message);

    void OnConnected();
    void ResponseOnAuthenticate(const proto::AuthenticationResponse& response);
    void ResponseOnPing() { OnPingResponse.Raise(); }
    void OnGatewayError(proto::ErrorCodes code, std::string_view message);
    void OnCommsDisconnection() { mIsLossKnown = true; }
    void DispatchAction(const proto::Action& action);

    Ref<GatewayConnection> mGateway;
    std::string mUserId;
    bool mIsLossKnown = false;  // whether the session already knows that its connection is lost; it is told only once
};

}  // namespace qd
