#include "Game/UIControllers/Common/Controls/SmallControls.h"
#include "Game/Doors/Popups.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Platform/Base/Console.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Slider.h"

namespace qd {

DESCRIBE(ToggleSwitch)
DESCRIBE(TapOnBGClose)
DESCRIBE(CloseButtonTimerComponent)
DESCRIBE_RECORD(ColorKey)
DESCRIBE(ColorFromSliderComponent)
DESCRIBE(MarkLevelComponent)
DESCRIBE(ContextConditionalScriptTrigger)
DESCRIBE(DebugLogLabelContentsComponent)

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

static DialogController* DialogOf(const WeakRef<DialogController>& named, const Component& part) { return named ? named.Get() : part.Object().GetAbove<DialogController>(); }

void TapOnBGClose::OnPress(bool) {
    const Ref<DialogController> dialog = DialogOf(mDialog, *this);
    if (dialog && dialog->CanCloseOnBackgroundClick) dialog->Close();
}

// ---- A late way out ----

void CloseButtonTimerComponent::OnCreated() {
    ShowButton(false);
    if (m_AutoStart) StartTimer();
}
void CloseButtonTimerComponent::StartTimer() {
    ShowButton(false);
    mCurrentTime = 0;
    mIsRunning = true;
}
void CloseButtonTimerComponent::OnFrame() {
    if (!mIsRunning) return;
    if (mCurrentTime > m_CloseTime) ShowButton(!(mIsRunning = false));
    else mCurrentTime += TimeManager::GetDt();
}
void CloseButtonTimerComponent::OnCloseButtonPressed() {
    if (!m_ButtonClickedEvent.IsEmpty()) return m_ButtonClickedEvent.Raise();
    const Ref<DialogController> dialog = DialogOf(m_DialogController, *this);
    if (!dialog) return;
    auto* place = dialog->Object().Get<ContextPathComponent>();
    const std::string path = place ? place->FullContextPath() : std::string();
    dialog->BackButtonClose();
    if (!m_PopupString.empty()) doors::Popups::Add({.Tag = m_PopupString, .ContextPath = path, .ContextString = "/dialog.messagebox." + m_PopupString});
}

// ---- Colours and marks ----

void ColorFromSliderComponent::OnCreated() {
    if (m_Slider) m_Slider->OnValueChanged.Add<&ColorFromSliderComponent::OnSliderValueChanged>(this);
    std::ranges::stable_sort(m_Keyframes, std::less(), &ColorKey::Value);
    OnSliderValueChanged();
}
void ColorFromSliderComponent::OnSliderValueChanged() {
    if (!m_Slider || !m_TargetWidget || m_Keyframes.empty()) return;
    const float value = m_Slider->GetValue();
    const auto next = std::ranges::upper_bound(m_Keyframes, value, std::less(), &ColorKey::Value);
    const ColorKey& from = next == m_Keyframes.begin() ? *next : *std::prev(next);
    if (!m_TweenColours || next == m_Keyframes.begin() || next == m_Keyframes.end()) return m_TargetWidget->SetColor(from.Colour);
    const Color first = from.Colour, second = next->Colour;
    m_TargetWidget->SetColor(first + (second - first) * ((value - from.Value) / (next->Value - from.Value)));
}

constexpr int HIGHEST_MARK = 6;

void MarkLevelComponent::OnCreated() {
    if (m_MarkLabel) {
        m_MarkLabel->SetFontSize(m_LabelSize);
        m_MarkLabel->Object().SetActive(!m_UseSprite);
    }
    for (const auto& sprite : {m_MarkSprite, m_MaxMarkSprite})
        if (sprite) sprite->Object().SetActive(m_UseSprite);
}
void MarkLevelComponent::UpdateValue(Context& context) {
    const int mark = context.GetValueOrElse("markLevel", -1);
    if (!m_UseSprite || mark < 0 || mark > HIGHEST_MARK) return;
    const std::string name = "ui_icons_hull_" + (mark == 0 ? "enhanced" : "mk" + std::to_string(mark));
    if (m_MarkSprite) m_MarkSprite->SetName(name);
    if (m_MaxMarkSprite) m_MaxMarkSprite->SetName(name + "_max");
}

// ---- Scripts and developers ----

void ContextConditionalScriptTrigger::SetupAdditionalBinds(std::string& binds) {
    for (const auto& condition : Conditions) AddPlaces(binds, condition.Value);
    AddPlaces(binds, Default);
}
void ContextConditionalScriptTrigger::SetResult(Context& context, std::string_view result) {
    const std::string key = result.empty() ? std::string() : context.Process(result);
    if (key.empty()) return;
    NOT_BUILT("ScriptTriggerSystem.Trigger", key);
    if (DisposeOnTrigger) Destroy();
}

void DebugLogLabelContentsComponent::LogContents() const {
    if (m_DisableInFinal) return;
    for (const auto& label : m_Labels) log.Trace("Game Object: ", label ? label->Object().Path() : "Null", ". Contents: ", label ? label->Text() : "");
}

}  // namespace qd
