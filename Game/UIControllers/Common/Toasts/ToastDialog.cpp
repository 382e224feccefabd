#include "Game/UIControllers/Common/Toasts/ToastDialog.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/HudObstacle.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(ToastController)
DESCRIBE(ToastDialog)

void ToastController::StartToast() {
    Object().SetActive(true);  // this starts the animations of the template
    if (!m_Sound.empty()) AudioEngine::PlayBank(m_Sound);
}

void ToastDialog::OnCreated() {
    mWidget->SetAlpha(0);
    Pointer::Shared().OnBeforePress.Add<&ToastDialog::ResponseBeforePress>(this);
}

void ToastDialog::PlayToast(std::string_view animation) {
    if (const Template* found = Template::Find(animation)) {
        SceneObject& shown = AddChild(Object(), *found);
        shown.SetActive(false);
        mToastController = shown.Get<ToastController>();
    }
    mState = ToastState::Init;
    mTime = 0;
}

// Makes the toast react to presses or ignore them. Hit areas that are already switched off in the template, such as a
// ship's picture, stay off.
void ToastDialog::SetTakesPresses(bool takes) {
    if (std::exchange(mTakesPresses, takes) == takes) return;
    if (!takes)
        for (HitArea* area : Object().GetAllInSubtree<HitArea>(Inactive::INCLUDE))
            if (area->IsEnabled()) mDisabledAreas.emplace_back(area);
    for (const WeakRef<HitArea>& area : mDisabledAreas)
        if (area) area->SetEnabled(takes);
    if (takes) mDisabledAreas.clear();
}

// If `takes` is false, menus and markers may cover the toast.
void ToastDialog::SetTakesRoom(bool takes) {
    if (std::exchange(mTakesRoom, takes) == takes) return;
    for (HudObstacle* part : Object().GetAllInSubtree<HudObstacle>(Inactive::INCLUDE)) part->SetEnabled(takes);
}

void ToastDialog::StartToastAnimation() {
    mState = ToastState::Running;
    mTime = 0;
    mWidget->SetAlpha(1);
    if (mToastController) mToastController->StartToast();
}

void ToastDialog::OnFrame() {
    mTime += TimeManager::GetDt();
    const bool isMenuOpen = doors::Hud::IsContextMenuOpen(), wasRead = mTime >= MIN_DISPLAY_TIME;
    SetTakesPresses(mState == ToastState::Running && wasRead && !isMenuOpen && !mHasMadeWay);
    SetTakesRoom(!isMenuOpen && !mHasMadeWay);
    const bool isCovered = isMenuOpen || UIManager::IsLoadingScreenUp() || doors::RootView::IsBattleShown();
    if (mState == ToastState::Init && mTime >= START_DELAY && !isCovered) StartToastAnimation();
    else if (mState == ToastState::Running && (mTime >= mToastTime || (isMenuOpen && wasRead))) Close();
    else if (mState == ToastState::Removing) {
        mAlpha -= mAlphaDecayRate;
        mWidget->SetAlpha(std::max(mAlpha, 0.0f));
        if (mAlpha < 0.05f) Object().Destroy();
    }
}

void ToastDialog::StayFor(float seconds) {
    if (mState == ToastState::Removing) {
        mState = ToastState::Running;
        mWidget->SetAlpha(mAlpha = 1);
    }
    mToastTime = std::max(mToastTime, mTime + seconds);
}

// A press on the toast closes it, except on one of its buttons.
void ToastDialog::ResponseBeforePress() {
    const HitArea* hit = mTakesPresses && mAllowToastClose ? HitArea::FindAt({Pointer::Shared().WorldPosition(), 0})
                                                           : nullptr;
    if (!hit || &hit->Object() != &Object()) return;
    SetTakesPresses(false);
    mHasMadeWay = true;
    Close();
}

void ToastDialog::Close() {
    if (mState != ToastState::Running && mState != ToastState::Removing) return Object().Destroy();
    mState = ToastState::Removing;
}

void ToastDialog::OnZelDestroy() {
    mState = ToastState::None;
    UIManager::Inst().OnToastClose(*this);
    DisposeRootZelBehaviour::OnZelDestroy();
}

}  // namespace qd
