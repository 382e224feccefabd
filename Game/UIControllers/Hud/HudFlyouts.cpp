#include "Game/UIControllers/Hud/HudFlyouts.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(HudFlyoutButton)
DESCRIBE(HudFlyoutManager)

static constexpr std::string_view FLYOUT_STATE = "hud.flyoutState", NONE = "none";

void HudFlyoutButton::OnCreated() {
    if (m_ContainerTween) m_ContainerTween->OnFinished.Add<&HudFlyoutButton::ResponseOnContainerTween>(this);
    if (m_ContentsTween) m_ContentsTween->OnFinished.Add<&HudFlyoutButton::ResponseOnContentsTween>(this);
    if (m_Contents) m_Contents->SetActive(false);
}

void HudFlyoutButton::OnTargetsButtonPressed() {
    const double now = TimeManager::GetTimeSeconds();
    if (now - mLastPressTime < BUTTON_WAIT_TIME) return;
    mLastPressTime = now;
    mPressedAt = Pointer::Shared().WorldPosition();
    AudioEngine::PlayBank(mOpen ? "uislidemissionsout" : "uislidemissionsin");
    SetOpenState(!mOpen);
    SaveState();
}

// Opens what the panel is about, such as the missions. But this button may appear exactly where the player has just
// pressed to open the panel. If they press there again, they want to close the panel.
void HudFlyoutButton::OnGoldButtonPressed() {
    constexpr double SOON = 3;  // for how many seconds after the first press a second one closes the panel
    // how far the second press may be from the first
    constexpr float SLIP = 15;
    const bool isSecondPress = mOpen && TimeManager::GetTimeSeconds() < mLastPressTime + SOON
        && distance(Pointer::Shared().WorldPosition(), mPressedAt) < SLIP;
    isSecondPress ? OnTargetsButtonPressed() : Go();
}

void HudFlyoutButton::SetOpenState(bool open) {
    if (std::exchange(mOpen, open) == open) return;
    Context& root = Context::Root();
    if (open) {
        OnFlyoutOpened.Raise(*this);
        root.SetItem(FLYOUT_STATE, m_FlyoutName);
    } else if (root.GetValueOrElse(FLYOUT_STATE, "") == m_FlyoutName) root.SetItem(FLYOUT_STATE, NONE);
    const bool isEmpty = m_Contents && !m_Contents->IsActive();  // the panel was closed before its contents appeared
    if (const auto& first = open || isEmpty ? m_ContainerTween : m_ContentsTween) first->Play(open);
    if (m_MiniContainerTween) m_MiniContainerTween->Play(!open);
}

void HudFlyoutButton::ResponseOnContainerTween() {
    if (!mOpen) return;
    if (m_Contents) m_Contents->SetActive(true);
    if (m_ContentsTween) m_ContentsTween->PlayForward();
}

void HudFlyoutButton::ResponseOnContentsTween() {
    if (mOpen) return;
    if (m_Contents) m_Contents->SetActive(false);
    if (m_ContainerTween) m_ContainerTween->PlayBackward();
}

void HudFlyoutManager::OnCreated() {
    for (const auto& button : m_FlyoutButtons)
        if (button) button->OnFlyoutOpened.Add<&HudFlyoutManager::HandleOnFlyoutOpened>(this);
    if (!Context::Root().Item(FLYOUT_STATE)) Context::Root().SetItem(FLYOUT_STATE, NONE);
}

void HudFlyoutManager::OpenFlyout(std::string_view name) const {
    for (const auto& button : m_FlyoutButtons)
        if (button && button->m_FlyoutName == name) return button->SetOpenState(true);
}

void HudFlyoutManager::HandleOnFlyoutOpened(HudFlyoutButton& opened) {
    for (const auto& button : m_FlyoutButtons)
        if (button && button.Get() != &opened) button->SetOpenState(false);
}

}  // namespace qd
