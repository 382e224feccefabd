#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

DESCRIBE_RECORD(MultiStateVisual)
DESCRIBE_RECORD(StateObject)
DESCRIBE(MultiStateButton)

void MultiStateButton::OnCreated() {
    for (StateObject& look : StateObjects) {
        std::string lower;
        AppendLower(lower, look.State);
        look.State = lower;
    }
    if (StateObjects.empty()) UseThemeFrames();
    if (StateObjects.empty())
        log.Remote("CRITICAL.MultiStateButton.ProcessData",
            "Multi State Button has no states. At least 1 'Normal' state is required. ", Object().Path());
    if (!mButtonHitArea) mButtonHitArea = Object().Get<HitArea>();
    mIsCreated = true;
    RefreshButtonState();
}

// Finds the theme's frames for this button. Besides the frame for the normal state, such as "button.blue", the theme
// can have one for each other state, such as "button.blue.hover". `ENDINGS` has the order of `ButtonState`.
void MultiStateButton::UseThemeFrames() {
    auto* sprite = Object().GetInSubtree<Sprite>(Inactive::INCLUDE);
    if (!sprite || sprite->Name().empty()) return;
    StateObject& look = StateObjects.emplace_back();
    constexpr std::string_view ENDINGS[] = {"", ".hover", ".down", ".selected", ".disabled", ".selected.disabled"};
    for (size_t i = 0; i < std::size(ENDINGS); ++i)
        if (const std::string name = sprite->Name() + std::string(ENDINGS[i]);
            i == 0 || Theme::Current().FindFrame(name))
            VisualsOf(look, static_cast<ButtonState>(i)).push_back({.SpriteName = name, .SpriteObject = sprite});
}

std::vector<MultiStateVisual>& MultiStateButton::VisualsOf(StateObject& look, ButtonState state) {
    std::vector<MultiStateVisual>* const lists[] = {
        &look.Normal, &look.Hover, &look.Down, &look.Selected, &look.Disabled, &look.SelectedDisabled};
    return *lists[static_cast<int>(state)];
}

StateObject* MultiStateButton::Find(std::string_view look) {
    const auto found = std::ranges::find(StateObjects, look, &StateObject::State);
    return found == StateObjects.end() ? nullptr : &*found;
}

bool MultiStateButton::HasState(std::string_view look) const { return const_cast<MultiStateButton*>(this)->Find(look); }

// ---- Looks ----

void MultiStateButton::SetState(std::string_view name) {
    std::string look;
    AppendLower(look, name);
    if (look == mCurrentState) return;
    if (mIsCreated && !Find(look))
        return log.Remote("ERROR.MultiStateButton.SetState", "Button ", Object().Path(), " is missing state : ", look);
    mCurrentState = look;
    Refresh();
}

void MultiStateButton::Show(ButtonState state) {
    static const Curve SPRING{{{0, 0, 0, 4}, {0.5f, 1.5f, 0, 0}, {1, 1, 0, 0}}};
    if (state == ButtonState::PRESSED)
        Motion::Play(Object(), {.Scale = 0.96f, .Light = 0.8f}, 0.06f, Curve::Named("linear"));
    else if (mButtonState == ButtonState::PRESSED) Motion::Play(Object(), {}, 0.16f, SPRING);
    mButtonState = state;
    Refresh();
}

void MultiStateButton::Refresh() {
    if (!mIsCreated || IsDisposed() || StateObjects.empty()) return;
    StateObject* look = Find(mCurrentState);
    DebugUtils::Assert(look, "Button ", Object().Path(), " is missing state : ", mCurrentState);
    if (!look) return;
    constexpr float PALE = 0.4f;
    if (mIcon)
        mIcon->SetAlpha(
            mButtonState == ButtonState::DISABLED || mButtonState == ButtonState::SELECT_DISABLED ? PALE : 1);
    const std::vector<MultiStateVisual>& own = VisualsOf(*look, mButtonState);
    for (const MultiStateVisual& visual : own.empty() ? look->Normal : own) {
        if (!visual.SpriteObject || visual.SpriteName.empty()) {
            log.Error("Missing Sprite Object On '", Object().Path(), "'.  SpriteName is '", visual.SpriteName, "'");
            continue;
        }
        const bool isBlank = EqualIgnoringCase(visual.SpriteName, "BLANK");
        visual.SpriteObject->SetEnabled(!isBlank);
        if (isBlank) continue;
        visual.SpriteObject->SetName(visual.SpriteName);
        if (const FrameStyle* frame = mLabel ? Theme::Current().FindFrame(visual.SpriteName) : nullptr;
            frame && !frame->Text.empty())
            mLabel->SetStyle(frame->Text);
        if (visual.UseSpriteColor) visual.SpriteObject->SetColor(visual.SpriteColor);
    }
}

void MultiStateButton::ChangeSpriteStates(
    std::string_view name, ButtonState state, const Sprite& sprite, std::string_view newName) {
    StateObject* look = Find(name);
    if (!look) return;
    for (MultiStateVisual& visual : VisualsOf(*look, state))
        if (visual.SpriteObject.Get() == &sprite) return void(visual.SpriteName = newName);
}

void MultiStateButton::SetFrame(std::string_view name) {
    auto* sprite = Object().GetInSubtree<Sprite>(Inactive::INCLUDE);
    if (!sprite) return;
    sprite->SetName(name);
    if (!mIsCreated) return;  // `OnCreated` will do the rest
    StateObjects.clear();
    UseThemeFrames();
    Refresh();
}

void MultiStateButton::SetText(std::string_view text) {
    if (mLabel) mLabel->SetText(text);
}

// ---- States and clicks ----

void MultiStateButton::RefreshButtonState() {
    if (mButtonHitArea) mButtonHitArea->SetEnabled(IsInteractable());
    if (mButtonState == ButtonState::PRESSED) Show(ButtonState::NORMAL);  // ends the animation of the press
    if (IsInteractable()) mButtonState = RestState();
    else if (isSelected && EnableSelectedDisabale) mButtonState = ButtonState::SELECT_DISABLED;
    else mButtonState = ButtonState::DISABLED;
    OnActiveStateChanged.Raise();
    Refresh();
}

void MultiStateButton::OnDisabled() {
    if (IsDisposed()) return;
    if (mButtonHitArea) mButtonHitArea->NoteHidden();
    RefreshButtonState();  // ends a press, since the player can't hold a hidden button
}

void MultiStateButton::SetButtonEnabled(bool enabled) {
    if (std::exchange(isEnabled, enabled) != enabled) RefreshButtonState();
}

void MultiStateButton::SetSelected(bool selected) {
    if (std::exchange(isSelected, selected) != selected) OnSelectedChanged.Raise();
    if (mButtonState == ButtonState::DISABLED && !EnableSelectedDisabale) return;
    if (!selected || !isSwitch) Show(ButtonState::NORMAL);
    else Show(mButtonState == ButtonState::DISABLED ? ButtonState::SELECT_DISABLED : ButtonState::SELECTED);
}

float MultiStateButton::SpamProtectionTimeRem() const {
    return static_cast<float>(mSpamProtectionUnlockTime.value_or(-1) - TimeManager::GetGameTimeSeconds());
}

void MultiStateButton::ResetSpamProtectionUnlockTIme() {
    if (mSpamProtectionUnlockTime) mSpamProtectionUnlockTime = TimeManager::GetGameTimeSeconds();
}

void MultiStateButton::OnHover(bool isOver) {
    if (mButtonState == ButtonState::DISABLED) return;
    Show(isOver && RestState() == ButtonState::NORMAL ? ButtonState::HOVER : RestState());
}

void MultiStateButton::OnPress(bool isDown) {
    if (mButtonState == ButtonState::DISABLED) return;
    mPressedDownUpdateTime = PressedUpdateInterval;
    Show(isDown ? ButtonState::PRESSED : RestState());
    if (!isDown) m_ButtonPressedEvent.Raise(false);
}

void MultiStateButton::OnClick() {
    if (mButtonState == ButtonState::DISABLED) return;
    const bool wasSelected = isSelected;
    if (isSwitch && isToggle) SetSelected(!wasSelected);
    Show(RestState());
    if (SpamProtection && (!isSwitch || isToggle || !wasSelected)) {
        mSpamProtectionUnlockTime = TimeManager::GetGameTimeSeconds() + m_SpamProtectionTime;
        RefreshButtonState();
    } else if (DisableOnPressed && !isSwitch) {
        SetButtonEnabled(false);
    }
    OnClicked.Raise();
    m_ButtonClickedEvent.Raise();
    Button::ReportClick(Object());
}

void MultiStateButton::OnFrame() {
    if (IsDisabledBySpamProtection() && SpamProtectionTimeRem() <= 0) {
        mSpamProtectionUnlockTime.reset();
        RefreshButtonState();
    }
    if (!isEnabled || PressedUpdateInterval <= 0 || mButtonState != ButtonState::PRESSED) return;
    mPressedDownUpdateTime -= TimeManager::GetDt();
    if (mPressedDownUpdateTime > 0) return;
    mPressedDownUpdateTime = PressedUpdateInterval;
    if (m_ButtonPressedEvent.IsEmpty()) return;
    Pointer::Shared().CancelClick(Object());  // after a long press, releasing the button isn't a click
    m_ButtonPressedEvent.Raise(true);
    Button::ReportClick(Object());
}

}  // namespace qd
