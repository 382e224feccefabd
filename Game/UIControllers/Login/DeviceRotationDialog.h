#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Call.h"
#include "Platform/Device/Device.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// Asks the player to turn the phone on its side. When they have done so, or after a few seconds, a button to continue
// appears.
class DeviceRotationDialog : public ZelBehaviour {
    DESCRIBED(DeviceRotationDialog, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<SceneObject>, mButton);
    REQUIRED_FIELD(WeakRef<ScaleTween>, mCorrectScale);  // animates the picture with the correct orientation
    REQUIRED_FIELD(WeakRef<ScaleTween>, mIncorrectScale);
    REQUIRED_FIELD(WeakRef<Sprite>, mBackingSprite);
    REQUIRED_FIELD(WeakRef<Label>, mErrorText);
    FIELD(ThemeColor, mNegColour) = Color::WHITE;
    METHOD(OnAcceptButtonPressed);
    DESCRIBED_END
public:
    // seconds after which the button appears even if the phone wasn't turned
    static constexpr float BUTTON_OVERRIDE_TIMER = 8;
    void Init(Ref<Call> callback);  // `callback` is processed when the dialog closes
    void OnAcceptButtonPressed();
protected:
    void OnFrame() override;
private:
    bool IsPhoneLandscape();
    void DoCallback();
    Ref<Call> mCallback;
    DeviceOrientation mPreviousValidState = DeviceOrientation::UNKNOWN;
    float mButtonTime = 0;
    bool mIsInitialised = false;
};

}  // namespace qd
