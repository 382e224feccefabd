#include "Game/UIControllers/System/LoadingScreen.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Core/Process/ThreadManager.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceElement.h"

namespace qd {

DESCRIBE(LoadingScreen)

constexpr double LOADING_TEXT_UPDATE_INTERVAL = 5;  // seconds
constexpr std::string_view SILENT = "loadingsilent";

void LoadingScreen::OnCreated() {
    mMaxTime = InitialLoadMaxTime;
    mDisabledTimestamp = TimeManager::GetTimeSeconds();
    doors::Hud::EnableLoadingScreen.Set<&LoadingScreen::EnableByGame>(this);
    doors::Hud::DisableLoadingScreen.Set<&LoadingScreen::DisableByGame>(this);
    DelayPicture.Set<&LoadingScreen::SetUntilPicture>(this);
    doors::Hud::ItemFinishedLoading.Set<&LoadingScreen::ItemFinishedLoading>(this);
    doors::Hud::IsLoadingScreenActive.Set<&LoadingScreen::IsActive>(this);
    doors::Hud::TimeSinceLoadingScreenDisabled.Set<&LoadingScreen::TimeSinceLoadingScreenDisabled>(this);
    doors::Hud::PauseLoadingTexts.Set<&LoadingScreen::PauseTexts>(this);
    doors::Hud::SetLoadingScreenTimeOut.Set<&LoadingScreen::SetTimeOut>(this);
    if (mLoadingBarProgress) mLoadingBarProgress->SetFillAmount(0);
    ShowPictures();
    NextLoadingText();
}

void LoadingScreen::ShowPictures() {
    if (StartupGO) StartupGO->SetActive(!mIsStarted);
    if (TransitionGO) TransitionGO->SetActive(mIsStarted);
}

void LoadingScreen::Enable(ViewType viewType, By by) {
    if (by == By::GAME) mTargetViewType = viewType;
    if (by == By::GAME && mUnderScriptControl) return;
    log.Info("Loading screen is being enabled. ViewType: ", static_cast<int>(viewType));
    mCounter = 0;
    mViewType = viewType;
    SetUntilPicture(0);
    Object().SetActive(true);
    ShowPictures();
}

void LoadingScreen::Disable(By by) {
    if (by == By::GAME) mTargetViewType = ViewType::None;
    mMaxTime = MaxTimeOnScreen;
    if (by == By::GAME && mUnderScriptControl) return;
    log.Info("Loading screen is being disabled.");
    // closes the message that says that the view can't be loaded
    UIManager::Inst().CloseDialogWithTag(doors::Popups::GetGenericPopupTag(SILENT));
    mCounter = 0;
    mIsStarted = true;
    SafeDispose(StartupGO);
    mLoaded = 0;
    Object().SetActive(false);
    // frames behind the loading screen don't count for the view's frame rate
    PerformanceManager::Inst().ResetBuckets();
}

void LoadingScreen::LockToScriptControl(bool locked) {
    if (std::exchange(mUnderScriptControl, locked) == locked || locked) return;
    if (mTargetViewType == ViewType::None) Disable();
    else if (mTargetViewType != mViewType || !IsActive()) Enable(mTargetViewType);
}

void LoadingScreen::ItemFinishedLoading(float amount) {
    ThreadManager::RunInMainThread([self = WeakRef(this), amount] {
        if (self) self->AddLoaded(amount);
    });
}

void LoadingScreen::AddLoaded(float amount) {
    if (mIsStarted) return;
    mLoaded = std::min(mLoaded + std::max(amount, 0.0f), LOAD_TOTAL);  // the progress bar never moves back
    if (mLoadingBarProgress) mLoadingBarProgress->SetFillAmount(LoadedPart());
}

void LoadingScreen::SetUntilPicture(float seconds) {
    mUntilPicture = seconds;
    if (auto* element = Object().Get<InterfaceElement>()) element->SetAlpha(seconds > 0 ? 0.f : 1.f);
}

void LoadingScreen::OnFrame() {
    const float dt = TimeManager::GetDtAwake();
    if (mUntilPicture > 0 && (mUntilPicture -= dt) <= 0) SetUntilPicture(0);
    if (DisableLoadingTimer || mUnderScriptControl || mMaxTime <= 0 || mViewType == ViewType::CombatReplayPending)
        return;
    mCounter += dt;
    if (mCounter < mMaxTime) return;
    mCounter = 0;
    Object().SetActive(false);
    DataManager::Inst().LogPendingRequests();
    MultiStageCallback::LogDebugInfo();
    log.Remote("ERROR.LoadingScreen.Timeout", "Loading screen has timed out");
    // Tells the player why the map is empty. While the game starts, other messages do this.
    if (!mIsStarted) return;
    doors::Popups::Add(
        {.Tag = std::string(SILENT), .Title = "[/s.order_silent_title]", .Message = "[/s.waiting_silent]"});
}

void LoadingScreen::OnDisabled() {
    mDisabledTimestamp = TimeManager::GetTimeSeconds();
    // the player has seen this text, so the next screen shows another one
    if (mUntilPicture <= 0 && !mAreTextsPaused) NextLoadingText();
    UIManager::Inst().PlayNextToast();  // toasts wait until the loading screen is hidden
}

void LoadingScreen::OnEnabled() {
    RunSteps([this, isFirst = true]() mutable {
        if (!std::exchange(isFirst, false) && !mAreTextsPaused) NextLoadingText();
        return mIsStarted ? Wait::Done() : Wait::Seconds(LOADING_TEXT_UPDATE_INTERVAL);
    });
}

float LoadingScreen::TimeSinceLoadingScreenDisabled() const {
    return IsActive() ? 0 : static_cast<float>(TimeManager::GetTimeSeconds() - mDisabledTimestamp);
}

void LoadingScreen::NextLoadingText() {
    if (!LoadingText) return log.Error("Loading Text is null");
    // The number of texts isn't a multiple of this step, so all texts are shown before the first one is repeated.
    constexpr int STEP = 3;
    if (mLastLoadingTextIndex == 0) mLastLoadingTextIndex = Random::Shared().Range(1, NumberOfLoadingTextOptions + 1);
    mLastLoadingTextIndex = (mLastLoadingTextIndex - 1 + STEP) % NumberOfLoadingTextOptions + 1;
    LoadingText->SetKey("pre_loading_text_0" + std::to_string(mLastLoadingTextIndex));
}

}  // namespace qd
