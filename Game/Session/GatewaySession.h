#pragma once
#include "Game/Accounts/AndroidPlatformComms.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Session/FirstTimeMetrics.h"
#include "Game/Session/GatewayLogin.h"
#include "Game/Session/SessionLines.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class GameState;
class RootView;

// One session with the servers. It owns the connection to the gateway, and signs the player in, joins the base, and
// keeps the connections alive. Main thread.
class GatewaySession : public Disposable {
    using Text = std::string_view;
public:
    GatewaySession();
    void Dispose() override;
    void Connect();
    void JoinBase();                            // call it once the player is signed in
    void Update() { mGatewayComms->Update(); }  // call it once a frame; all events of this class are raised here
    void StartStore();                          // call it once the base is loaded
    // Call it before `Connect`. These two objects get all lines that the session doesn't handle itself.
    void SetRootView(RootView& rootView, GameState& gameState);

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
    FirstTimeMetrics& GetFirstTimeMetrics() const { return *mFirstTimeMetrics; }

    void OnGatewayAuthenticationComplete(Text playerId, bool isNew);
    // Call it once in a run of the program, when the player and the phone's push token are known.
    void RecordDeviceToken();

    Event<> OnAuthenticated;
    Event<> OnRefused;        // the start has stopped, and a message shows why the player can't play
    Event<> OnTestGroups;     // the definitions are now those of the player's test groups
    Event<> OnTutorialState;  // the server has sent the state of the tutorial, so the base may be requested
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
    void CloseBroadcasts();
    void SendKeepAliveOtherServices();
    void SendClientInfo();
    void SendChatLanguageToBaseServer();
    void OnBaseLoaded();
    void OnPushToken(Text) { RecordDeviceToken(); }
    void DispatchBase(Tokens line);

    inline static std::string sDeviceOf;
    Ref<GameServiceProvider> mGatewayComms;
    Ref<AndroidPlatformComms> mPlatformComms;
    Ref<PelorixGatewayConnection> mPelorixComms;
    Ref<FrameworkGatewayConnection> mFrameworkComms;
    Ref<BaseGatewayConnection> mBaseComms;
    Ref<SectorGatewayConnection> mSectorComms;
    Ref<AnalyticsComms> mAnalyticsComms;
    Ref<GatewayLogin> mLogin;
    Ref<SessionLines> mLines;
    Ref<FirstTimeMetrics> mFirstTimeMetrics;
    RunningTimer mPingOtherServices;
    // The player's id from before this login. `JoinBase` sends it, but the server doesn't use it.
    std::string mIdForJoining;
    // all messages in their order; a message that the server has cancelled is empty
    std::vector<std::string> mBroadcasts;
    std::vector<size_t> mUnreadBroadcasts;  // indices of the messages that are shown again with the next view
    WeakRef<RootView> mRootView;
    WeakRef<GameState> mGameState;
};

}  // namespace qd
