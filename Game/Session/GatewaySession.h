#pragma once
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Lib/Core/Logger.h"

namespace qd {

class RootView;

// One sign-in at the gateway and the way to the base behind it. Keeps the connection alive. Main thread.
class GatewaySession : public Disposable, public IBaseMessenger {
public:
    GatewaySession();
    void Dispose() override;
    void Connect();
    void JoinBase();                                    // once it is authenticated
    void RequestBase() { mBaseComms->ViewBase(true); }
    void Update() { mGatewayComms->Update(); }          // once a frame; all events come from here
    bool SendPing() { return mGatewayComms->CanSend() && mGatewayComms->SendPing(); }
    const Ref<BaseGatewayConnection>& BaseComms() const { return mBaseComms; }

    Event<> OnAuthenticated;
    Event<std::string_view> OnRefused;                  // with the text that tells why
    Event<> OnTestGroups;                               // which variants of the definitions the player gets
    Event<> OnTutorialState;                            // the base may be asked for
    Event<> OnLive;                                     // the base has sent all that it knows

    WeakRef<RootView> View;                             // gets the lines that the session doesn't take
private:
    static constexpr Logger log = Log::GetLoggerForClass<GatewaySession>();
    static constexpr float PING_DURATION_GATEWAY = 25, PING_DURATION_BASE = 300;       // seconds
    struct LoginCode;
    static const LoginCode LOGIN_CODES[];

    void OnGatewayConnectionChanged(bool isConnected);
    void OnGatewayAuthenticated(const proto::AuthenticationResponse& response);
    void OnGatewayBroadcastMessage(int type, std::string_view text);

    void DispatchBase(std::span<const std::string_view> tokens) override;
    void DispatchPrivateMessaging(std::string_view line) override;
    void DispatchSocialFriends(std::string_view line) override;

    Ref<GameServiceProvider> mGatewayComms;
    Ref<BaseGatewayConnection> mBaseComms;
};

}  // namespace qd
