#pragma once
#include "Game/Views/CommonView.h"
#include "Game/Views/ViewRequest.h"
#include "Game/Visual/ViewPassage.h"

namespace qd {

// Shows one view at a time: the one that was requested last. A switch takes three frames: the old view ends, its memory
// is freed, the new view is made. Requests that come meanwhile wait. The base is shown once its server has answered,
// and a message asks the player what to do if that takes too long. Main thread.
class ViewSwitcher : public Disposable {
public:
    ViewSwitcher();
    void Dispose() override;
    void DisposeView();     // without showing another one
    void Update(float dt);  // once a frame

    void RequestView(ViewRequest request);
    void RequestBaseView(Ref<Worker> viewSwitchWorker);  // without a worker, the camera shows the player's bridge
    void RequestMetaView(int mapId, Ref<Worker> viewSwitchWorker);
    void ResponseOnBaseView();  // to be called when the base's server has answered

    CommonView* CurrentView() const { return mCurrentView.Get(); }
    ViewType CurrentViewType() const { return mCurrentViewType; }
    bool ChangeViewPending() const { return mWish || mChangeViewPending; }
private:
    enum class Step { SHUT_DOWN, TIDY, MAKE };
    static constexpr Logger log = Log::GetLoggerForClass<ViewSwitcher>();
    bool AskForBase();
    void GiveUpBase();
    void OnSilentBaseAnswer(std::string_view button);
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
    const Ref<ViewPassage> mPassage = New<ViewPassage>();
    std::optional<ViewRequest> mWish;    // the last request, until its switch begins
    bool mWaitsForServer = false;        // `mWish` is the base, whose server hasn't answered yet
    float mWaited = 0;                   // seconds for which the server hasn't answered
    float mDelay = 0;                    // seconds until the switch begins
    std::optional<ViewRequest> mSwitch;  // the request whose switch is under way
    // the request for a base whose server took too long, while a message tells the player
    std::optional<ViewRequest> mSilent;
    Step mStep = Step::SHUT_DOWN;
    bool mChangeViewPending = true, mLastFullscreenState = IsFullscreen();
    inline static bool sHasShownBase = false;  // since the program was started
};

}  // namespace qd
