#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// Belongs to the root of a toast's template. Makes the toast visible and plays a sound.
class ToastController : public ZelBehaviour {
    DESCRIBED(ToastController, ZelBehaviour)
    FIELD(std::string, m_Sound);
    DESCRIBED_END
public:
    void StartToast();
};

// A short message over the game that needs no answer. It fades out after some time, or when the player taps on it. Taps
// beside it reach the game. It doesn't appear while a context menu or a battle is open. `UIManager::QueueSimpleToast`
// shows one toast after the other.
class ToastDialog : public DisposeRootZelBehaviour, public IToastDialog {
    DESCRIBED(ToastDialog, DisposeRootZelBehaviour)
    REQUIRED_FIELD(WeakRef<Widget>, mWidget);
    FIELD(bool, mAllowToastClose) = true;
    DESCRIBED_END
public:
    void SetToastTime(float seconds) override { mToastTime = seconds; }
    void SetAlphaDecayRate(float rate) override { mAlphaDecayRate = rate; }
    void PlayToast(std::string_view animation) override;
    bool WasSeen() const override { return mState != ToastState::Init && mState != ToastState::None; }
    void Close() override;
protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnZelDestroy() override;
    virtual void StartToastAnimation();
    bool IsRunning() const { return mState == ToastState::Running; }
    // the toast stays for at least `seconds` from now; if it is already fading out, it becomes fully visible again
    void StayFor(float seconds);
private:
    void SetTakesPresses(bool takes);
    void SetTakesRoom(bool takes);
    void ResponseBeforePress();
    enum class ToastState { Init, Running, Removing, None };
    static constexpr float START_DELAY = 0.5f, MIN_DISPLAY_TIME = 0.5f;  // seconds
    WeakRef<ToastController> mToastController;
    std::vector<WeakRef<HitArea>> mDisabledAreas;  // hit areas that `SetTakesPresses` has switched off
    bool mTakesPresses = true, mTakesRoom = true, mHasMadeWay = false;
    ToastState mState = ToastState::None;
    // in seconds: how long the toast is shown, and the time since `mState` has changed
    float mToastTime = 20, mTime = 0;
    float mAlphaDecayRate = 0.1f, mAlpha = 1;
};

}  // namespace qd
