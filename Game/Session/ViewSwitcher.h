#pragma once
#include "Game/Views/CommonView.h"
#include "Game/Views/ViewRequest.h"
#include "Game/Visual/ViewPassage.h"

namespace qd {

// Shows one view at a time: the one that was asked for last. A switch takes three frames: the old view goes, its memory
// is given back, the new one is made. A new request waits for that. The base is shown once its server has answered; the
// player hears of it if that takes too long. Main thread.
class ViewSwitcher : public Disposable {
public:
    ViewSwitcher();
    void Dispose() override;
    void DisposeView();     // nothing follows it
    void Update(float dt);  // once a frame

    void RequestView(ViewRequest request);
    void RequestBaseView(Ref<Worker> viewSwitchWorker);  // none: shows the player's bridge
    void RequestMetaView(int mapId, Ref<Worker> viewSwitchWorker);
    void ResponseOnBaseView();  // the base's server agrees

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
    void ChangeView();  // one step of the switch
    void ShutDownCurrentView();
    void MakeView(ViewRequest request);
    void OnViewLoaded();

    int CurrentMapId() const { return mCurrentMapId; }
    bool IsInBase() const;
    std::string ViewName() const { return std::string(EnumName(mCurrentViewType)); }
    void ShowSceneObjects(bool show);
    static bool IsFullscreen();
    void SetCurrentMapId(int mapId);  // `NO_MAP` while none is shown

    ViewType mCurrentViewType = ViewType::None;
    int mCurrentMapId = ViewRequest::NO_MAP;
    Ref<CommonView> mCurrentView;
    const Ref<ViewPassage> mPassage = New<ViewPassage>();
    std::optional<ViewRequest> mWish;    // the last one, until its switch begins
    bool mWaitsForServer = false;        // to agree with it
    float mWaited = 0;                   // seconds
    float mDelay = 0;                    // seconds until it begins
    std::optional<ViewRequest> mSwitch;  // the one under way
    std::optional<ViewRequest> mSilent;  // to the base, whose server took too long: the player reads of it
    Step mStep = Step::SHUT_DOWN;
    bool mChangeViewPending = true, mLastFullscreenState = IsFullscreen();
    inline static bool sHasShownBase = false;  // in this run
};

}  // namespace qd
