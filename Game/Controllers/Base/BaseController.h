#pragma once
#include "Game/Controllers/Base/BaseEvents.h"
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/GameController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/RootView.h"

namespace qd {

class BaseCounts;
class BaseLineHandler;
class BaseRequests;
class BuildQueues;
class GameState;

// The player's base, with one controller for each of its objects. The root view makes this object for each session, and
// passes on the lines from the server that it doesn't handle itself. Main thread; any event may dispose the base. Half
// the game includes this header, so it only declares its helper classes: include a helper's own header to use it.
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

    // ---- Called by the root view ----

    void OnDataReady();              // call it once the game's definitions are loaded
    void RefreshInstancesContext();  // call it after the data tree was replaced
    void ReloadBase();
    void Update(float dt);
    bool Dispatch(Tokens line) override;
    void NoteChange() { mHasChanged = true; }  // `doors::RootView::OnBaseChanged` is raised at the end of the frame

    // ---- Objects ----

    // Returns the base's main object of a kind in `MAIN_BASE_OBJECTS`, such as the outpost for
    // `BaseNames::TAG_OUTPOST`. Returns null if there is none, or if its class isn't `T`.
    template <class T = BaseObjectController> T* GetMainBaseObject(Text tag) const {
        return dynamic_cast<T*>(FindMainBaseObject(tag));
    }
    void AddInstance(const NewObject& line) override;
    void OnAllDataSent();

    // ---- Helper classes ----

    const Ref<BaseGatewayConnection>& BaseComms() const { return mBaseComms; }  // null once the base is disposed
    BuildQueues& Queues() { return *mQueues; }
    BaseCounts& Counts() { return *mCounts; }
    BaseRequests& Requests() { return *mRequests; }

    // ---- The base's state ----

    // The value of a `GameFeatureController::Flag`; 0 until the server has sent it.
    int FeatureState(int flag) const;
    bool InitialDataLoaded() const { return mInitialDataLoaded; }
    bool DataRequested = false;  // true: the next request to the server asks only for what has changed
    int PowerDistance() const { return mPowerDistance; }  // how many cells power reaches from a building
    void SetPowerDistance(int distance);
    // Seconds until the client asks the server for changes; 0: it doesn't ask.
    float QueryTimeRemaining() const { return mTimeToRequestedRefresh; }
    void SetTimeToRequestedRefresh(float seconds) { mTimeToRequestedRefresh = mLastTimeToRequestedRefresh = seconds; }
    BaseState CurrentBaseState = BaseState::Normal;
    bool ShouldBlockNotifications = false;  // true: the player gets no notices of items won in battle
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
    const std::unique_ptr<BaseLineHandler> mLines;
    const std::unique_ptr<BuildQueues> mQueues;
    const std::unique_ptr<BaseCounts> mCounts;
    const std::unique_ptr<BaseRequests> mRequests;
    bool mHasChanged = false;
    bool mInitialDataLoaded = false, mReadyForBattleCompleteSplash = false;
    int mPowerDistance = 2;
    float mTimeToRequestedRefresh = 0, mLastTimeToRequestedRefresh = 0;
};

// Finds an object in the player's base: `FindInBase<T>(id)` by its id, `FindInBase<T>(function)` the first for which
// the function returns true, and `FindInBase<T>()` the first of the class. Returns null if there is none, or no base.
template <class T = ObjectController, class... Which> T* FindInBase(const Which&... which) {
    const Ref<BaseController> base = doors::RootView::Base();
    if constexpr (sizeof...(Which) == 0) return base ? base->FindFirstObj<T>() : nullptr;
    else return base ? base->FindObj<T>(which...) : nullptr;
}
template <class T> std::vector<Ref<T>> AllInBase() {
    const Ref<BaseController> base = doors::RootView::Base();
    return base ? base->FindAllObjectsOf<T>() : std::vector<Ref<T>>();
}
// Finds a main object of the player's base, such as the outpost, by its tag.
template <class T = BaseObjectController> T* MainInBase(std::string_view tag) {
    const Ref<BaseController> base = doors::RootView::Base();
    return base ? base->GetMainBaseObject<T>(tag) : nullptr;
}

}  // namespace qd
