#pragma once
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

class BaseController;
class BaseGatewayConnection;
class CommonView;
class GameState;
class LineRouter;
class PlayerInfoQueryManager;
class PlayerMaps;
class TimeoutLocks;
class ViewSwitcher;
class Worker;

// What one session shows of the game: it holds the player's scopes and one object for each of its jobs. Made once the connection's
// channels are there, disposed with the session. Main thread.
class RootView : public Disposable {
public:
    RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState);
    ~RootView() override;
    void Dispose() override;

    void OnGameStateReady();                            // the definitions are there
    void OnDataReady();                                 // so is all else: the base is asked for, once the server has told of the tutorial
    void Update(float dt);                              // once a frame
    void DisposeView();                                 // the scene goes, in a frame before the rest

    // Throws `BadLine`; a line that nobody wants is dropped.
    void DispatchBase(Tokens line);
    // After the value was written into the tree.
    void OnBasePropertySet(std::string_view id, std::string_view name, const Value& value, bool isInstanceProperty);

    void RequestBaseView() { RequestBaseViewWith(nullptr); }
    void RequestBaseViewWith(Ref<Worker> viewSwitchWorker);
    void RequestMetaView(int mapId);
    TutorialStateType TutorialState() const { return mTutorialState; }
    void SetTutorialState(TutorialStateType state);     // from the server

    // "PLAYER rsp player JSON": what the social channel passes on from other servers.
    void DispatchBProxy(std::string_view text);
    PlayerInfoQueryManager& PlayerInfoManager() const { return *mPlayerInfoQueryManager; }

    bool BaseInCombat() const { return mBaseInCombat; } // somebody attacks the player's base
    void SetBaseInCombat(bool isInCombat);

    void ProcessPendingFeedCalls();                     // a view knows its objects now

    const Ref<BaseController>& Base() const { return mBaseController; }
    ViewSwitcher& Views() const { return *mViews; }
    PlayerMaps& Maps() const { return *mMaps; }

    Event<bool> OnBaseCombatStateChanged;
    Event<> OnFullBaseDataLoaded;                       // all objects of the base are there
private:
    static constexpr Logger log = Log::GetLoggerForClass<RootView>();
    void OpenDoors();
    void RequestFirstBaseView();
    void OnInitialBaseDataLoaded(bool isFullData);

    int FeatureState(int flag) const;
    bool IsFeatureEnabled(std::string_view flag) const;
    bool IsInitialBaseDataLoaded() const;
    bool IsInBase() const;
    std::string ViewName() const;
    bool IsTutorialActive() const { return mTutorialState == TutorialStateType::Active; }
    void ShowSceneObjects(bool show);

    Ref<BaseGatewayConnection> mBaseComms;
    Ref<GameState> mGameState;
    Ref<BaseController> mBaseController;
    Ref<ViewSwitcher> mViews;
    Ref<LineRouter> mLines;
    Ref<PlayerMaps> mMaps;
    Ref<TimeoutLocks> mTimeoutLocks;
    Ref<PlayerInfoQueryManager> mPlayerInfoQueryManager;
    TutorialStateType mTutorialState = TutorialStateType::Unknown;
    bool mBaseInCombat = false, mIsDataReady = false, mHasRequestedBase = false;
};

}  // namespace qd
