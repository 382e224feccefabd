#pragma once
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Slot.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/LocalizedText.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// Covers the game while it starts, with a progress bar, and later while the view changes. If this takes too long, the
// loading screen is hidden. While a script has locked the screen, only scripts can show or hide it.
class LoadingScreen : public ZelBehaviour {
    DESCRIBED(LoadingScreen, ZelBehaviour)
public:
    FIELD(float, InitialLoadMaxTime) = 300;  // seconds
    FIELD(float, MaxTimeOnScreen) = 60;
    FIELD(WeakRef<Sprite>, mLoadingBarProgress);
    FIELD(WeakRef<SceneObject>, StartupGO);
    FIELD(WeakRef<SceneObject>, TransitionGO);
    FIELD(WeakRef<LocalizedText>, LoadingText);
    DESCRIBED_END

    // Call this before a quick change of view. The screen blocks taps immediately, but its picture appears only after
    // `seconds`.
    inline static Slot<void(float seconds)> DelayPicture;

    enum class By { GAME, SCRIPT };
    void Enable(ViewType viewType, By by = By::GAME);
    void Disable(By by = By::GAME);
    // while the screen is locked, requests to show or hide it are delayed, unless they come from a script
    void LockToScriptControl(bool locked);
    void ItemFinishedLoading(float amount);  // can be called from any thread
    void NextLoadingText();
    float LoadedPart() const { return mLoaded / LOAD_TOTAL; }
    float TimeSinceLoadingScreenDisabled() const;
    bool IsActive() const { return Object().IsActiveInHierarchy(); }
    bool DisableLoadingTimer = false;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<LoadingScreen>();
    static constexpr float LOAD_TOTAL = 14;
    static constexpr int NumberOfLoadingTextOptions = 8;
    void EnableByGame(ViewType viewType) { Enable(viewType); }
    void DisableByGame() { Disable(); }
    void PauseTexts(bool isPaused) { mAreTextsPaused = isPaused; }
    void SetTimeOut(bool canTimeOut) { DisableLoadingTimer = !canTimeOut; }
    void AddLoaded(float amount);
    void ShowPictures();
    void SetUntilPicture(float seconds);

    ViewType mViewType = ViewType::None, mTargetViewType = ViewType::None;
    float mMaxTime = 0, mCounter = 0, mLoaded = 0;
    float mUntilPicture = 0;  // seconds until the picture appears
    double mDisabledTimestamp = 0;
    int mLastLoadingTextIndex = 0;
    bool mUnderScriptControl = false;
    bool mAreTextsPaused = false;  // whether the same text stays on the screen
    bool mIsStarted = false;       // whether the game has started; from then on there is no progress bar
};

}  // namespace qd
