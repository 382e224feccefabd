#include "Game/UIControllers/Common/Controls/SmallControls.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ToggleSwitch)
DESCRIBE(TapOnBGClose)

void ToggleSwitch::Init(std::string_view label, std::string_view key, Ref<CallWith<ToggleSwitch&>> callback) {
    if (m_Label) m_Label->SetText(label);
    mKey = key;
    mClickCallback = std::move(callback);
}

void ToggleSwitch::Set(bool isOn) {
    mState = isOn;
    Show();
    if (const auto callback = mClickCallback) callback->Process(*this);
}

void TapOnBGClose::OnPress(bool) {
    const Ref<DialogController> dialog = mDialog ? mDialog.Get() : Object().GetInAncestors<DialogController>();
    if (dialog && dialog->CanCloseOnBackgroundClick) dialog->Close();
}

}  // namespace qd
