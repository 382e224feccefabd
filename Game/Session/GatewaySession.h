#pragma once
#include "Game/Accounts/AndroidPlatformComms.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Session/FirstEvents.h"
#include "Game/Session/GatewayLogin.h"
#include "Game/Session/SessionLines.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class GameState;
class RootView;

// One session with the servers. It owns the connection to the gateway and the channels in it, and passes on what they
// receive. It signs the player in once it is connected, joins the base, and keeps the connections alive. Main thread.
class GatewaySession : public Disposable {
    using Text = std::string_view;
public:
    GatewaySession();
    void Dispose() override;
    void Connect();
    void JoinBase();                            // to be called once the player is signed in
    void Update() { mGatewayComms->Update(); }  // once a frame; raises all events of this class
    void StartStore();                          // to be called once the base is there
    // To be called before `Connect`. These objects get all lines that the session doesn't handle itself.
    void SetRootView(RootView& rootView, GameState& gameState);

    // True while the gateway answers too slowly.
    bool IsLate() const { return mGatewayComms->IsConnected() && !mGatewayComms->GatewayConnectionStable(); }
    bool SendPing() { return mGatewayComms->CanSend() && mGatewayComms->SendPing(); }
    GameState* GetGameState() const { return mGameState.Get(); }
    const Ref<BaseGatewayConnection>& BaseComms() const { return mBaseComms; }
    const Ref<SectorGatewayConnection>& SectorComms() const { return mSectorComms; }
    const Ref<FrameworkGatewayConnection>& FrameworkComms() const { return mFrameworkComms; }
    const Ref<PelorixGatewayConnection>& PelorixComms() const { return mPelorixComms; }
    const Ref<AndroidPlatformComms>& PlatformComms() const { return mPlatformComms; }
    const Ref<GatewayLogin>& Login() const { return mLogin; }
    const Ref<SessionLines>& Lines() const { return mLines; }
    FirstEvents& GetFirstEvents() const { return *mFirstEvents; }

    void OnGatewayAuthenticationComplete(Text playerId, bool isNew);
    // To be called once a run, when the player and the phone's push token are known.
    void RecordDeviceToken();

    Event<> OnAuthenticated;
    Event<> OnRefused;        // a message tells the player why they can't play, and the start has stopped
    Event<> OnTestGroups;     // the definitions now fit the player's test groups
    Event<> OnTutorialState;  // the server has told whether the tutorial runs, so the base may be requested
    Event<> OnLive;           // the server has sent the whole base

private:
    static constexpr Logger log = Log::GetLoggerForClass<GatewaySession>();
    static constexpr float PING_DURATION_GATEWAY = 25, PING_DURATION_BASE = 300;  // seconds

    void OnGatewayConnectionChanged(bool isConnected);
    void OnGatewayBroadcastMessage(int type, Text text);
    void ShowBroadcast(Text text);
    void OpenBroadcast(size_t number);
    void OnBroadcastAnswer(Text button, size_t number);
    void ShowUnreadBroadcasts();
    void TakeBackBroadcasts();
    void SendKeepAliveOtherServices();
    void SendClientInfo();
    void SendChatLanguageToBaseServer();
    void OnBaseLoaded();
    void OnPushToken(Text) { RecordDeviceToken(); }
    void DispatchBase(Tokens line);

    inline static std::string sDeviceOf;  // the player to whom this device's push messages go
    Ref<GameServiceProvider> mGatewayComms;
    Ref<AndroidPlatformComms> mPlatformComms;
    Ref<PelorixGatewayConnection> mPelorixComms;
    Ref<FrameworkGatewayConnection> mFrameworkComms;
    Ref<BaseGatewayConnection> mBaseComms;
    Ref<SectorGatewayConnection> mSectorComms;
    Ref<AnalyticsComms> mAnalyticsComms;
    Ref<GatewayLogin> mLogin;
    Ref<SessionLines> mLines;
    Ref<FirstEvents> mFirstEvents;
    RunningTimer mPingOtherServices;
    // The player's id from before this sign-in, which `JoinBase` sends. The server doesn't rely on it.
    std::string mJoinsAs;
    std::vector<std::string> mBroadcasts;   // by number; one that the server has taken back is empty
    std::vector<size_t> mUnreadBroadcasts;  // numbers of those that are shown again with the next view
    WeakRef<RootView> mRootView;
    WeakRef<GameState> mGameState;
};

}  // namespace qd
