#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Call.h"
#include "Platform/Device/Device.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// Asks the player to turn the phone on its side. They can go on once it is, after a few seconds in any case.
class DeviceRotationDialog : public ZelBehaviour {
    DESCRIBED(DeviceRotationDialog, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<SceneObject>, mButton);
    REQUIRED_FIELD(WeakRef<ScaleTween>, mCorrectScale);  // animates the picture that shows the right way
    REQUIRED_FIELD(WeakRef<ScaleTween>, mIncorrectScale);
    REQUIRED_FIELD(WeakRef<Sprite>, mBackingSprite);
    REQUIRED_FIELD(WeakRef<Label>, mErrorText);
    FIELD(ThemeColor, mNegColour) = Color::WHITE;
    METHOD(OnAcceptButtonPressed);
    DESCRIBED_END
public:
    static constexpr float BUTTON_OVERRIDE_TIMER = 8;  // seconds
    void Init(Ref<Call> callback);                     // processed once, when the dialog goes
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
