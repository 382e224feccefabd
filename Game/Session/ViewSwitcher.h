#pragma once
#include "Game/Doors/ViewType.h"
#include "Game/Views/CommonView.h"
#include <deque>

namespace qd {

// Shows one view at a time. A switch takes three frames: the old view goes, its memory is given back, the new one is made; the next
// switch waits for that. The base is shown once its server has answered. Main thread.
class ViewSwitcher : public Disposable {
public:
    ViewSwitcher();
    void Dispose() override;
    void DisposeView();                                 // nothing follows it
    void Update(float dt);                              // once a frame

    // `None` shows nothing. Asking again for what is on its way does nothing.
    void RequestView(ViewType view, Ref<Worker> viewSwitchWorker);
    void RequestBaseView(Ref<Worker> viewSwitchWorker);         // none: shows the player's bridge
    void RequestMetaView(int mapId, Ref<Worker> viewSwitchWorker);
    void CallInBase(Ref<Call> call);                    // once the base is shown with all that it has; a later one takes its place
    void ResponseOnBaseView();                          // the base's server agrees

    CommonView* CurrentView() const { return mCurrentView.Get(); }
    ViewType CurrentViewType() const { return mCurrentViewType; }
    ViewType RequestedViewType() const { return mRequestedViewType; }       // `None` once it is being made
    bool ChangeViewPending() const { return mChangeViewPending; }
private:
    struct Switch {
        ViewType View;
        Ref<Worker> SwitchWorker;
        float Delay;                                    // seconds: a later request takes its place
    };
    static constexpr int NO_MAP = -1;
    enum class Step { SHUT_DOWN, TIDY, MAKE };
    static constexpr Logger log = Log::GetLoggerForClass<ViewSwitcher>();
    void RequestBase(Ref<Worker> viewSwitchWorker);
    void SetCurrentView(ViewType view, Ref<Worker> viewSwitchWorker);
    void ChangeView();                                  // one step of the first one in the queue
    void ShutDownCurrentView();
    void MakeView(Switch& change);
    void OnViewLoaded();

    int CurrentMapId() const { return mCurrentMapId; }
    bool IsInBase() const;
    std::string ViewName() const { return std::string(EnumName(mCurrentViewType)); }
    void ShowSceneObjects(bool show);
    static bool IsFullscreen();
    void SetCurrentMapId(int mapId);                    // of a planet or sector, else `NO_MAP`

    ViewType mRequestedViewType = ViewType::None, mCurrentViewType = ViewType::None;
    int mCurrentMapId = NO_MAP;
    Ref<CommonView> mCurrentView;
    Ref<Worker> mPendingBaseViewWorker;                 // until the server has answered
    Ref<Call> mCallInBase;
    std::optional<Switch> mWaiting;
    std::deque<Switch> mSwitches;
    Step mStep = Step::SHUT_DOWN;
    bool mChangeViewPending = true, mLastFullscreenState = IsFullscreen();
    inline static bool sHasShownBase = false;           // in this run
};

}  // namespace qd
