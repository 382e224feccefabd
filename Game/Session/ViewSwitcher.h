#pragma once
#include "Game/Views/CommonView.h"
#include "Game/Views/ViewRequest.h"
#include "Game/Visual/ViewPassage.h"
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

    // Asking again for a kind that is on its way does nothing.
    void RequestView(ViewRequest request);
    void RequestBaseView(Ref<Worker> viewSwitchWorker);         // none: shows the player's bridge
    void RequestMetaView(int mapId, Ref<Worker> viewSwitchWorker);
    void CallInBase(Ref<Call> call);                    // once the base is shown with all that it has; a later one takes its place
    void ResponseOnBaseView();                          // the base's server agrees

    CommonView* CurrentView() const { return mCurrentView.Get(); }
    ViewType CurrentViewType() const { return mCurrentViewType; }
    ViewType RequestedViewType() const { return mRequestedViewType; }       // `None` once it is being made
    bool ChangeViewPending() const { return mChangeViewPending; }
private:
    enum class Step { SHUT_DOWN, TIDY, MAKE };
    static constexpr Logger log = Log::GetLoggerForClass<ViewSwitcher>();
    void AskForBase(ViewRequest request);
    void SetCurrentView(ViewRequest request);
    void ChangeView();                                  // one step of the first one in the queue
    void ShutDownCurrentView();
    void MakeView(ViewRequest request);
    void OnViewLoaded();
    void BeginPassage(ViewType to);

    int CurrentMapId() const { return mCurrentMapId; }
    bool IsInBase() const;
    std::string ViewName() const { return std::string(EnumName(mCurrentViewType)); }
    void ShowSceneObjects(bool show);
    static bool IsFullscreen();
    void SetCurrentMapId(int mapId);                    // `NO_MAP` while none is shown

    ViewType mRequestedViewType = ViewType::None, mCurrentViewType = ViewType::None;
    int mCurrentMapId = ViewRequest::NO_MAP;
    Ref<CommonView> mCurrentView;
    const Ref<ViewPassage> mPassage = New<ViewPassage>();
    Ref<Call> mCallInBase;
    std::optional<ViewRequest> mPendingBase;            // until the server has answered
    std::optional<ViewRequest> mWaiting;                // for a moment: a later one takes its place
    float mDelay = 0;                                   // seconds of that
    std::deque<ViewRequest> mSwitches;                  // those that will be shown, one after another
    Step mStep = Step::SHUT_DOWN;
    bool mChangeViewPending = true, mLastFullscreenState = IsFullscreen();
    inline static bool sHasShownBase = false;           // in this run
};

}  // namespace qd
