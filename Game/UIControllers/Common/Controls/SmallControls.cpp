#include "Game/UIControllers/Common/Controls/SmallControls.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ToggleSwitch)
DESCRIBE(TapOnBGClose)
DESCRIBE(ContextConditionalScriptTrigger)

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
    const Ref<DialogController> dialog = mDialog ? mDialog.Get() : Object().GetAbove<DialogController>();
    if (dialog && dialog->CanCloseOnBackgroundClick) dialog->Close();
}

void ContextConditionalScriptTrigger::SetupAdditionalBinds(std::string& binds) {
    AddPlaces(binds, Conditions, Default);
}

void ContextConditionalScriptTrigger::SetResult(Context& context, std::string_view result) {
    const std::string key = result.empty() ? std::string() : context.Process(result);
    if (key.empty()) return;
    ScriptTriggerController::Start(key);
    if (DisposeOnTrigger) Destroy();
}

}  // namespace qd
