#pragma once
#include "Game/Views/CommonView.h"
#include "Game/Views/ViewRequest.h"
#include "Game/Visual/ViewTransition.h"

namespace qd {

// Shows one view at a time, which is the one that was requested last. A switch takes three frames: the old view is
// disposed, its memory is freed, and the new view is created. The base is shown once its server has answered. Main
// thread.
class ViewSwitcher : public Disposable {
public:
    ViewSwitcher();
    void Dispose() override;
    void DisposeView();
    void Update(float dt);

    void RequestView(ViewRequest request);
    void RequestBaseView(Ref<Worker> viewSwitchWorker);  // without a worker, the camera shows the main building
    void RequestMetaView(int mapId, Ref<Worker> viewSwitchWorker);
    void ResponseOnBaseView();  // call it when the base's server has answered

    CommonView* CurrentView() const { return mCurrentView.Get(); }
    ViewType CurrentViewType() const { return mCurrentViewType; }
    bool ChangeViewPending() const { return mNextRequest || mChangeViewPending; }
private:
    enum class Step { SHUT_DOWN, TIDY, MAKE };
    static constexpr Logger log = Log::GetLoggerForClass<ViewSwitcher>();
    bool AskForBase();
    void StopWaitingForBase();
    void OnBaseTimeoutAnswer(std::string_view button);
    void CoverChange(ViewType to);
    void ChangeView();  // does one of the three steps of a switch
    void ShutDownCurrentView();
    void MakeView(ViewRequest request);
    void OnViewLoaded();

    int CurrentMapId() const { return mCurrentMapId; }
    bool IsInBase() const;
    std::string ViewName() const { return std::string(EnumName(mCurrentViewType)); }
    void ShowSceneObjects(bool show);
    static bool IsFullscreen();
    void SetCurrentMapId(int mapId);  // `NO_MAP` if no map is shown

    ViewType mCurrentViewType = ViewType::None;
    int mCurrentMapId = ViewRequest::NO_MAP;
    Ref<CommonView> mCurrentView;
    const Ref<ViewTransition> mTransition = New<ViewTransition>();
    std::optional<ViewRequest> mNextRequest;  // the last request; empty once its switch has begun
    bool mWaitsForServer = false;  // whether `mNextRequest` is for the base, and the base's server hasn't answered yet
    float mWaited = 0;             // for how many seconds the base's server hasn't answered
    float mDelay = 0;              // seconds until the switch begins
    std::optional<ViewRequest> mCurrentRequest;
    // The server hasn't answered this request for the base in time, and a message asks the player whether to try again.
    std::optional<ViewRequest> mTimedOut;
    Step mStep = Step::SHUT_DOWN;
    bool mChangeViewPending = true, mLastFullscreenState = IsFullscreen();
    inline static bool sHasShownBase = false;  // since the program was started
};

}  // namespace qd
