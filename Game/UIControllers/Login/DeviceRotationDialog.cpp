#include "Game/UIControllers/Login/DeviceRotationDialog.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"

namespace qd {

DESCRIBE(DeviceRotationDialog)

void DeviceRotationDialog::Init(Ref<Call> callback) {
    mCallback = std::move(callback);
    mButtonTime = 0;
    mIsInitialised = true;
    mButton->SetActive(false);
}

// A phone that lies flat on a table has no orientation. Then the last known one is used.
bool DeviceRotationDialog::IsPhoneLandscape() {
    const auto isLandscape = [](DeviceOrientation orientation) {
        return orientation == DeviceOrientation::LANDSCAPE_LEFT || orientation == DeviceOrientation::LANDSCAPE_RIGHT;
    };
    const DeviceOrientation now = Device::Orientation;
    if (isLandscape(mPreviousValidState) && now != DeviceOrientation::PORTRAIT
        && now != DeviceOrientation::PORTRAIT_UPSIDE_DOWN)
        return true;
    if (now != DeviceOrientation::UNKNOWN) mPreviousValidState = now;
    return isLandscape(now);
}

void DeviceRotationDialog::OnFrame() {
    if (!mIsInitialised) return;
    if (Input::Shared().WasKeyPressed(KeyCode::ESCAPE)) return DoCallback();
    mButtonTime += TimeManager::GetDt();
    const bool isLandscape = IsPhoneLandscape();
    mCorrectScale->Play(isLandscape);
    mIncorrectScale->Play(!isLandscape);
    mBackingSprite->SetName(isLandscape ? "ui_common_bg_pattern_positive" : "ui_common_bg_pattern_negative");
    mErrorText->SetColor(isLandscape ? Color::WHITE : Color(mNegColour));
    mButton->SetActive(isLandscape || mButtonTime >= BUTTON_OVERRIDE_TIMER);
}

void DeviceRotationDialog::OnAcceptButtonPressed() {
    if (mIsInitialised && (mButtonTime >= BUTTON_OVERRIDE_TIMER || IsPhoneLandscape())) DoCallback();
}

void DeviceRotationDialog::DoCallback() {
    mIsInitialised = false;
    if (const Ref<Call> callback = std::exchange(mCallback, nullptr)) callback->Process();
    Object().Destroy();
}

}  // namespace qd
