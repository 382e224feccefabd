#pragma once
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Slot.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/LocalizedText.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// Covers everything while the game starts, with a bar that fills in steps, and later while views change. It hides
// itself when that takes too long. A script of the server may hold it; then only scripts show and hide it.
class LoadingScreen : public ZelBehaviour {
    DESCRIBED(LoadingScreen, ZelBehaviour)
public:
    FIELD(float, InitialLoadMaxTime) = 300;  // seconds
    FIELD(float, MaxTimeOnScreen) = 60;
    FIELD(WeakRef<Sprite>, mLoadingBarProgress);
    FIELD(WeakRef<SceneObject>, StartupGO);     // the picture at the start of the game
    FIELD(WeakRef<SceneObject>, TransitionGO);  // the picture between views
    FIELD(WeakRef<LocalizedText>, LoadingText);
    DESCRIBED_END

    // The screen keeps taps away at once, but covers the game only after so many seconds: a quick change of view needs
    // no picture.
    inline static Slot<void(float seconds)> DelayPicture;

    enum class By { GAME, SCRIPT };
    void Enable(ViewType viewType, By by = By::GAME);
    void Disable(By by = By::GAME);
    void LockToScriptControl(bool locked);   // what the game asks for meanwhile happens when the lock ends
    void ItemFinishedLoading(float amount);  // any thread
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
    void PauseTexts(bool isPaused) { mArePaused = isPaused; }
    void SetTimeOut(bool canTimeOut) { DisableLoadingTimer = !canTimeOut; }
    void AddLoaded(float amount);
    void ShowPictures();
    void SetUntilPicture(float seconds);

    ViewType mViewType = ViewType::None, mTargetViewType = ViewType::None;
    float mMaxTime = 0, mCounter = 0, mLoaded = 0;
    float mUntilPicture = 0;  // seconds until the screen covers the game
    double mDisabledTimestamp = 0;
    int mLastLoadingTextIndex = 0;
    bool mUnderScriptControl = false;
    bool mArePaused = false;  // the loading texts don't change
    bool mIsStarted = false;  // the start is over: no bar any more
};

}  // namespace qd
