#pragma once
#include "Game/Controllers/Base/BaseEvents.h"
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/GameController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/RootView.h"

namespace qd {

class BaseCounts;
class BaseLines;
class BaseRequests;
class BuildQueues;
class GameState;

// The player's base: one controller for each of its objects, at "instances.base". Made with the session's root view,
// and gets the server's lines that the root view doesn't handle. `BaseKinds` says which class mirrors what, `BaseLines`
// what the server may say. Main thread; any event may dispose it. Half the game includes this header, so it only names
// its helpers: whoever wants one includes that one's own.
class BaseController : public GameController, public BaseEvents {
    using Text = std::string_view;
public:
    static constexpr Text INSTANCE_CONTEXT_PATH = "instances.base",
                          EDIT_HULL_REQUEST_CONTEXT = "instances.base.edithullinstance";
    enum class BaseState { Normal, Repairing, Damaged, Under_attack };

    explicit BaseController(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState = nullptr);
    ~BaseController() override;
    Text ControllerTypeName() const override { return "BaseController"; }
    int MapId() const override;
    void Dispose() override;

    // ---- For the root view ----

    void OnDataReady();              // the definitions are there
    void RefreshInstancesContext();  // after the data tree was replaced
    void ReloadBase();               // asks for all of it again
    void Update(float dt);           // once a frame; seconds
    bool Dispatch(Tokens line) override;
    void NoteChange() { mHasChanged = true; }  // told once a frame: `doors::RootView::OnBaseChanged`

    // ---- Its objects ----

    // One of `MAIN_BASE_OBJECTS`, or null: `GetMainBaseObject<OutpostController>(BaseNames::TAG_OUTPOST)`.
    template <class T = BaseObjectController> T* GetMainBaseObject(Text tag) const {
        return dynamic_cast<T*>(FindMainBaseObject(tag));
    }
    void AddInstance(const NewInstance& line) override;  // and tells of it, or confirms an announced one
    void OnAllDataSent();

    // ---- Its jobs ----

    const Ref<BaseGatewayConnection>& BaseComms() const { return mBaseComms; }  // empty once it is disposed
    BuildQueues& Queues() { return *mQueues; }
    BaseCounts& Counts() { return *mCounts; }
    BaseRequests& Requests() { return *mRequests; }

    // ---- What is known of it ----

    // The value of a `GameFeatureController::Flag`; 0 until the server has told it.
    int FeatureState(int flag) const;
    bool InitialDataLoaded() const { return mInitialDataLoaded; }
    bool DataRequested = false;                           // the next request is only for what has changed
    int PowerDistance() const { return mPowerDistance; }  // how many cells power reaches from a building
    void SetPowerDistance(int distance);
    // seconds until the server is asked again; 0 for never
    float QueryTimeRemaining() const { return mTimeToRequestedRefresh; }
    void SetTimeToRequestedRefresh(float seconds) { mTimeToRequestedRefresh = mLastTimeToRequestedRefresh = seconds; }
    BaseState CurrentBaseState = BaseState::Normal;
    bool ShouldBlockNotifications = false;  // no notices of what a battle brought
    bool ReadyForBattleCompleteSplash() const { return mReadyForBattleCompleteSplash; }
    void SetReadyForBattleCompleteSplash(bool isReady) { mReadyForBattleCompleteSplash = isReady; }

private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseController>();
    BaseObjectController* FindMainBaseObject(Text tag) const;
    void RegisterTypes();
    void OnDefinitionSet(Text type, Text name) override;
    void CreateStaticLink(BaseObjectController& object, Text type);
    void CountDownRefresh(float dt);

    Ref<BaseGatewayConnection> mBaseComms;
    std::array<WeakRef<BaseObjectController>, std::size(BaseNames::MAIN_BASE_OBJECTS)> mMainBaseObjects;
    const std::unique_ptr<BaseLines> mLines;
    const std::unique_ptr<BuildQueues> mQueues;
    const std::unique_ptr<BaseCounts> mCounts;
    const std::unique_ptr<BaseRequests> mRequests;
    bool mHasChanged = false;
    bool mInitialDataLoaded = false, mReadyForBattleCompleteSplash = false;
    int mPowerDistance = 2;
    float mTimeToRequestedRefresh = 0, mLastTimeToRequestedRefresh = 0;
};

// An object of the player's base: by its id, by what fits, or the first of its kind. Null also while there is no base.
template <class T = ObjectController, class... Which> T* FindInBase(const Which&... which) {
    const Ref<BaseController> base = doors::RootView::Base();
    if constexpr (sizeof...(Which) == 0) return base ? base->FindFirstObj<T>() : nullptr;
    else return base ? base->FindObj<T>(which...) : nullptr;
}
template <class T> std::vector<Ref<T>> AllInBase() {
    const Ref<BaseController> base = doors::RootView::Base();
    return base ? base->FindAllObjectsOf<T>() : std::vector<Ref<T>>();
}
// one of `MAIN_BASE_OBJECTS`
template <class T = BaseObjectController> T* MainInBase(std::string_view tag) {
    const Ref<BaseController> base = doors::RootView::Base();
    return base ? base->GetMainBaseObject<T>(tag) : nullptr;
}

}  // namespace qd
