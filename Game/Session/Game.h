#pragma once
#include "Game/Session/StartSequence.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Process/MultiStageCallback.h"

namespace qd {

class DefinitionPrices;
class GameState;
class GatewaySession;
class GuestUpgradePrompt;
class LoadingScreen;
class RootView;
class SessionMessages;
class Teardown;
enum class LoginResult;
enum class TutorialStateType;
struct LoginData;

// The root of the running game, in the scene from its start to its end. It brings a session up step by step, runs
// everything that works once a frame in a fixed order, and ends the session, to begin anew or to quit.
class Game : public ZelBehaviour {
    DESCRIBED(Game, ZelBehaviour)
    DESCRIBED_END
public:
    static constexpr bool RUNS_FIRST = true;
    // puts it into the scene, below which there must be an interface
    static Game& Start();
    static Game* Inst() { return sInst.Get(); }
    static bool HasQuit() { return sHasQuit; }

    bool IsLive() const { return mIsLive; }                             // the player is in their base
    bool IsFirstLoad() const { return !mStartFinished; }                // no session of this run has come so far yet
    std::string_view CurrentStep() const { return mStart->Current(); }  // of a start; empty when none is under way
    bool IsDisconnecting() const;

    // ---- The end of a session. All may be called at any time; while one ends, the others change nothing ----

    void ReloadGame(std::string_view reason);       // begins anew, without a message
    void ReloadForServer(std::string_view reason);  // the same, but after several in a row the game stops
    // Tells the player first; see `SessionMessages` for the types.
    void OnCommsDisconnection(std::string_view message, std::string_view type);
    void Disconnect(std::string_view reason, Ref<Call> afterwards);  // the call runs when the session is gone
    void Logout();                                                   // the player then chooses how to sign in
    void DelayedGameQuit();                                          // in half a second
    void CallAfterReload(Ref<Call> call) { mAfterReload.push_back(std::move(call)); }

    // ---- The player's time ----

    int GameTimeout() const;  // seconds without input until the session ends
    void ResetGameTimeout();  // as if the player had just done something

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
    void ProcessLaunchParams();  // what can't be opened yet waits
    void HandleDeepLink(std::string_view link);
    bool IsWithinResumeTimeframe() const;
    double GameTimeoutSeconds() const { return GameTimeout(); }
    double SecondsSinceInput() const;
    void UserInputGameTimeout();
    void GameQuit();

    inline static WeakRef<Game> sInst;
    inline static bool sHasQuit = false;
    Ref<StartSequence> mStart;
    Ref<Teardown> mTeardown;
    Ref<SessionMessages> mMessages;
    WeakRef<LoadingScreen> mLoadingScreen;
    WeakRef<SceneObject> mBackdrop;  // behind messages, while there is nothing else

    // What one session owns; the teardown ends it all.
    Ref<GatewaySession> mSession;
    Ref<RootView> mRootView;
    Ref<GameState> mGameState;
    Ref<DefinitionPrices> mPrices;
    Ref<GuestUpgradePrompt> mGuestPrompt;
    Ref<MultiStageCallback> mOnABDataLoaded, mOnTutorialState;
    TutorialStateType mTutorialState{};   // the last one that a server told, maybe to an earlier session
    std::string mTutorialPlayer;          // whose state that is
    std::vector<Ref<Call>> mAfterReload;  // once the next session shows its first view
    bool mIsLive = false;
    double mLiveSince = 0;

    bool mStartFinished = false;
    bool mHasTimedOut = false;  // a step of the start has; the next time a message says so
    size_t mServerReloads = 0;  // in a row: no session between them was live for long
    int mFrames = 0;
    double mLastResumeTime = 0;
};

}  // namespace qd
