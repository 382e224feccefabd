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

// One session with the servers: the connection to the gateway, all channels in it, and who gets what they say. It signs
// the player in once it is connected, joins the base, and keeps everything alive. Main thread.
class GatewaySession : public Disposable {
    using Text = std::string_view;
public:
    GatewaySession();
    void Dispose() override;
    void Connect();
    void JoinBase();                            // once it is authenticated
    void Update() { mGatewayComms->Update(); }  // once a frame; all events come from here
    void StartStore();                          // once the base is there
    // Before the connection is made: who gets the lines that aren't for the session.
    void SetRootView(RootView& rootView, GameState& gameState);

    // Whether the gateway's answers are late.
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
    // once a run, when the player and the phone's push token are known
    void RecordDeviceToken();

    Event<> OnAuthenticated;
    Event<> OnRefused;        // the player reads why; nothing goes on by itself
    Event<> OnTestGroups;     // the definitions fit the player's test groups
    Event<> OnTutorialState;  // the base may be asked for
    Event<> OnLive;           // the base has sent all that it knows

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

    inline static std::string sDeviceOf;  // the player whose messages come to this device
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
    // the player's id from before this sign-in, which `JoinBase` sends. The server itself goes by the sign-in.
    std::string mJoinsAs;
    std::vector<std::string> mBroadcasts;   // an empty one was taken back
    std::vector<size_t> mUnreadBroadcasts;  // that come back with the next view
    WeakRef<RootView> mRootView;
    WeakRef<GameState> mGameState;
};

}  // namespace qd
