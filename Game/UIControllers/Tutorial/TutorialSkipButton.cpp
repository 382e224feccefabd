#include "Game/UIControllers/Tutorial/TutorialSkipButton.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Anchor.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

DESCRIBE(TutorialSkipButtonController)

void TutorialSkipButtonController::OnCreated() {
    DialogController::OnCreated();
    SetSkipButtonEnabled(false);
    Place();
    if (const Ref<BaseController> base = doors::RootView::Base())
        base->OnSkipButtonStateReceived.Add<&TutorialSkipButtonController::OnSkipButtonStateReceived>(this);
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->RequestSkipButtonState();
}

void TutorialSkipButtonController::OnSkipButtonStateReceived(int state) {
    mCurrentSkipState = state;
    mSkipButtonCooldown = state != DISABLED && state != ENABLED;
    SetSkipButtonEnabled(state == ENABLED);
}

void TutorialSkipButtonController::SetClientSuspended(bool isSuspended) {
    if (mSkipButtonCooldown && isSuspended) mClientSuspendTime = TimeManager::GetGameTimeSeconds();
    if (mSkipButtonCooldown && !isSuspended) SetSkipButtonEnabled(false);
    mSuspendedOnClient = isSuspended;
}

void TutorialSkipButtonController::SetSkipButtonEnabled(bool isEnabled) {
    if (std::exchange(mIsEnabled, isEnabled) == isEnabled) return;
    if (m_SkipButtonCollider) m_SkipButtonCollider->SetEnabled(isEnabled);
    if (m_SkipTweenAlpha) m_SkipTweenAlpha->Play(isEnabled);
}

bool TutorialSkipButtonController::IsNarrow(const SceneObject& object) {
    constexpr float NARROW = 1150;
    return InterfaceRoot::Of(object)->Size().x < NARROW;
}

void TutorialSkipButtonController::Place() {
    const bool isTask = Context::Root().GetValueOrElse("dialog.tut.isTask", 0) == 1,
               isInDialog = !UIManager::Inst().GetCurrentVisibleFullscreenDialogTag().empty();
    const bool isOnMap = Context::Root().GetValueOrElse("hud.isOnMap", 0) == 1 && !isInDialog;
    Vector2 place = m_Place;
    if (Context::Root().GetValueOrElse("dialog.tut.isHere", 1) == 0) place = m_PlaceInDialog;
    else if (isOnMap) place = isTask ? m_PlaceInMapTask : m_PlaceOnMap;
    else if (doors::RootView::IsBattleShown()) place = m_PlaceInBattle;
    else if (isTask) place = isInDialog ? m_PlaceInDialog : m_PlaceInTask;
    // on a narrow screen the task's text has two lines, so the button below it is lower
    if (place == m_PlaceInMapTask && IsNarrow(Object())) place.y -= LINE;
    auto* anchor = Object().Get<Anchor>();
    if (!anchor || std::exchange(mShownAt, place) == place) return;
    anchor->SetOffset(place);
    anchor->UpdateNow();
}

void TutorialSkipButtonController::OnFrame() {
    Place();
    if (mSkipButtonCooldown && mSuspendedOnClient
        && TimeManager::GetGameTimeSeconds() > mClientSuspendTime + mCurrentSkipState)
        SetSkipButtonEnabled(true);
}

}  // namespace qd
