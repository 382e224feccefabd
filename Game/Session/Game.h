#pragma once
#include "Game/Session/StartSequence.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Platform/Math/Vector.h"

namespace qd {

class DefinitionDiscounts;
class GameState;
class GatewaySession;
class GuestUpgradePrompt;
class LoadingScreen;
class RootView;
class SessionPopups;
class Teardown;
enum class LoginResult;
enum class TutorialStateType;
struct LoginData;

// The root object of the running game, which exists until the program ends. Starts a session step by step, runs the
// work of each frame in a fixed order, and ends the session in order to start another one or to quit.
class Game : public ZelBehaviour {
    DESCRIBED(Game, ZelBehaviour)
    DESCRIBED_END
public:
    static constexpr bool RUNS_FIRST = true;
    // The scene must have an `InterfaceRoot` already.
    static Game& Start();
    static Game* Inst() { return sInst.Get(); }
    static bool HasQuit() { return sHasQuit; }

    bool IsLive() const { return mIsLive; }  // the player is in their base
    // whether no session has finished its start since the program began
    bool IsFirstLoad() const { return !mStartFinished; }
    // empty if no start is running
    std::string_view CurrentStep() const { return mStart->Current(); }
    bool IsDisconnecting() const;

    // ---- The end of a session. While one ends, further calls change nothing ----

    void ReloadGame(std::string_view reason);  // ends the session and starts another one, without a message
    // Does the same as `ReloadGame`, at the request of a server. After several requests in a row, the game stops.
    void ReloadForServer(std::string_view reason);
    // Ends the session and shows a message. The types of messages are in `SessionPopups`.
    void OnCommsDisconnection(std::string_view message, std::string_view type);
    void Disconnect(std::string_view reason, Ref<Call> afterwards);
    void Logout();
    void DelayedGameQuit();
    void CallAfterReload(Ref<Call> call) { mAfterReload.push_back(std::move(call)); }

    // ---- The player's time ----

    int GameTimeout() const;  // how many seconds without input end the session
    void ResetGameTimeout();  // counts as input of the player

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<Game>();
    // ---- The steps of a start, in their order ----
    void OpenInterface();
    void CheckServers();
    void SignIn();
    void OnUserLoggedIn(const LoginData& data, LoginResult result);
    void LoadData();
    void ConnectGateway();
    void JoinBase();
    void RequestBase();

    void BeginStart(std::string_view from, double delay = 0);
    void Finish(std::string_view step);
    void InitialiseGameCore();
    void OnDefinitionsLoaded(Ref<ZelObject> pack, MultiStageCallback* stage, GameState* gameState);
    void OnAuthenticated() { Finish("gateway"); }
    void OnRefused() { mStart->Stop(); }
    void OnTestGroups();
    void OnTutorialState();
    void OnLive();
    void OnItemFinishedLoading(float steps);
    void OnStepTimedOut(std::string_view step);
    void LoadDefinitions(std::string_view language, MultiStageCallback* stage, GameState* gameState);
    void OnDefinitionsFailed(
        std::string_view url, std::string_view language, MultiStageCallback* stage, GameState* gameState);
    void OnContentMissing() { StopWith("pre_error"); }
    void StopWith(std::string_view textKey);
    void Reconnect(double delay);

    // ---- The frames of a teardown ----
    void DisposeConnections();
    void DisposeView();
    void CleanupSingletons();
    void CleanupData();

    void OnApplicationPause(bool isPaused);
    void ProcessLaunchParams();  // opens the place in the game to which the last link leads, once that is possible
    void HandleDeepLink(std::string_view link);
    bool IsWithinResumeTimeframe() const;
    double GameTimeoutSeconds() const { return GameTimeout(); }
    void NoteMouse();
    double SecondsSinceInput() const;
    void UserInputGameTimeout();
    void GameQuit();

    inline static WeakRef<Game> sInst;
    inline static bool sHasQuit = false;
    Ref<StartSequence> mStart;
    Ref<Teardown> mTeardown;
    Ref<SessionPopups> mMessages;
    WeakRef<LoadingScreen> mLoadingScreen;
    WeakRef<SceneObject> mBackdrop;  // the background of messages while no session is running

    // The objects of one session, which are disposed when it ends.
    Ref<GatewaySession> mSession;
    Ref<RootView> mRootView;
    Ref<GameState> mGameState;
    Ref<DefinitionDiscounts> mPrices;
    Ref<GuestUpgradePrompt> mGuestPrompt;
    Ref<MultiStageCallback> mOnABDataLoaded, mOnTutorialState;
    TutorialStateType mTutorialState{};  // the last state that a server has sent, perhaps to an earlier session
    std::string mTutorialPlayer;
    std::vector<Ref<Call>> mAfterReload;  // these run when the next session shows its first view
    bool mIsLive = false;
    double mLiveSince = 0;

    bool mStartFinished = false;
    bool mHasTimedOut = false;  // a step of the start has timed out; if that happens again, a message is shown
    size_t mServerReloads = 0;  // how many times in a row servers have asked for a reload
    int mFrames = 0;
    double mLastResumeTime = 0;
    Vector2 mMouse{};
    double mMouseMovedAt = 0;  // in real time since start-up
};

}  // namespace qd
