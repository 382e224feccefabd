#pragma once
#include "Game/Accounts/AndroidPlatformComms.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Lib/Core/Logger.h"

namespace qd {

class GameState;
class RootView;

// One session with the servers: the connection to the gateway, all channels in it, and who gets what they say. Keeps the
// connection alive. Main thread.
class GatewaySession : public Disposable, public IBaseMessenger, public ISectorMessenger, public IPelorixMessenger {
public:
    GatewaySession();
    void Dispose() override;
    void Connect();
    void JoinBase();                                    // once it is authenticated
    void RequestBase() { mBaseComms->ViewBase(true); }
    void Update() { mGatewayComms->Update(); }          // once a frame; all events come from here
    // Before the base is joined: who gets the lines that aren't for the session.
    void SetRootView(RootView& rootView, GameState& gameState);

    bool SendPing() { return mGatewayComms->CanSend() && mGatewayComms->SendPing(); }
    const Ref<BaseGatewayConnection>& BaseComms() const { return mBaseComms; }
    const Ref<SectorGatewayConnection>& SectorComms() const { return mSectorComms; }
    const Ref<FrameworkGatewayConnection>& FrameworkComms() const { return mFrameworkComms; }
    const Ref<PelorixGatewayConnection>& PelorixComms() const { return mPelorixComms; }
    const Ref<AndroidPlatformComms>& PlatformComms() const { return mPlatformComms; }

    Event<> OnAuthenticated;
    Event<std::string_view> OnRefused;                  // with the text that tells why
    Event<> OnTestGroups;                               // the definitions are as this player gets them
    Event<> OnTutorialState;                            // the base may be asked for
    Event<> OnLive;                                     // the base has sent all that it knows

private:
    static constexpr Logger log = Log::GetLoggerForClass<GatewaySession>();
    static constexpr float PING_DURATION_GATEWAY = 25, PING_DURATION_BASE = 300;       // seconds
    struct LoginCode;
    static const LoginCode LOGIN_CODES[];

    void OnGatewayConnectionChanged(bool isConnected);
    void OnGatewayAuthenticated(const proto::AuthenticationResponse& response);
    void OnGatewayBroadcastMessage(int type, std::string_view text);

    using Text = std::string_view;
    void DispatchBase(std::span<const Text> line) override;
    void DispatchMeta(Text line, std::span<const Text> tokens, int mapId) override;
    void DispatchPrivateMessaging(Text text) override;
    void DispatchSocialFriends(Text text) override;
    void DispatchChat(Text text) override;
    void DispatchBProxy(Text text) override;
    void DispatchAlliance(Text text) override;
    void DispatchGameInfo(Text text) override;
    void DispatchOnlineStatus(Text text) override;

    Ref<GameServiceProvider> mGatewayComms;
    Ref<AndroidPlatformComms> mPlatformComms;
    Ref<PelorixGatewayConnection> mPelorixComms;
    Ref<FrameworkGatewayConnection> mFrameworkComms;
    Ref<BaseGatewayConnection> mBaseComms;
    Ref<SectorGatewayConnection> mSectorComms;
    WeakRef<RootView> mRootView;
    WeakRef<GameState> mGameState;
};

}  // namespace qd
