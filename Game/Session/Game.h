#pragma once
#include "Game/Session/GatewaySession.h"
#include "Game/Session/StartSequence.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Process/MultiStageCallback.h"

namespace qd {

class GameState;
struct LoginData;
enum class LoginResult;
class RootView;

// The root of the running game, in the scene from its start to its end. It brings the game up step by step, runs everything that
// works once a frame in a fixed order, and ends it.
class Game : public ZelBehaviour {
    DESCRIBED(Game, ZelBehaviour)
    DESCRIBED_END
public:
    static constexpr bool RUNS_FIRST = true;
    static Game& Start();                               // puts it into the scene, below which there must be an interface
    static Game* Inst() { return sInst.Get(); }
    bool IsLive() const { return mIsLive; }             // the player is in their base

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

    void Finish(std::string_view step);
    void OnDefinitionsLoaded(Ref<ZelObject> pack, MultiStageCallback* stage);
    void OnAuthenticated() { Finish("gateway"); }
    void OnRefused(std::string_view textKey);
    void OnLive();
    void OnItemFinishedLoading(float steps);
    void OnStepTimedOut(std::string_view step);
    void OnManifestDownloadFailed(std::string_view) { StopWith("pre_error"); }
    void OnCommsDisconnection(std::string_view message, std::string_view code);
    void StopWith(std::string_view textKey);
    void Quit();

    inline static WeakRef<Game> sInst;
    Ref<StartSequence> mStart;
    Ref<GameState> mGameState;
    Ref<GatewaySession> mSession;
    Ref<RootView> mRootView;
    int mFrames = 0;
    bool mIsLive = false;
};

}  // namespace qd
