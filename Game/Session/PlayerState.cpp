#include "Game/Session/PlayerState.h"
#include "Game/Accounts/AvatarLoader.h"
#include "Game/Comms/Phone/DeviceInformation.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

PlayerState::PlayerState() {
    doors::RootView::TutorialState.Set<&PlayerState::TutorialState>(this);
    doors::RootView::BaseInCombat.Set<&PlayerState::BaseInCombat>(this);
    doors::RootView::IsRaidAnnounced.Set<&PlayerState::IsRaidAnnounced>(this);
    ProgressProcess::IsTutorialActive.Set<&PlayerState::IsTutorialActive>(this);
    ClientSettingsManager::IsFeatureEnabled.Set<&PlayerState::IsFeatureEnabled>(this);
}

void PlayerState::SetTutorialState(TutorialStateType state) {
    log.Info("ResponseOnIsTutorial. isTutorial: ", state == TutorialStateType::Active);
    const bool isOver = mTutorialState == TutorialStateType::Active && state == TutorialStateType::Inactive;
    mTutorialState = state;
    Context::Root().SetItem("dialog.tutorialState", EnumName(state));
    // Reports the device to the analytics service. This happens once for each player, as the tutorial runs only once.
    if (state == TutorialStateType::Active) DeviceInformation::Inst().LogTrackingInformation();
    if (isOver) AvatarLoader::Inst().GetNativeDeviceAccountImage(AvatarLoader::AskedBy::GAME);
    doors::RootView::OnTutorialState.Raise();
}

void PlayerState::SetAttack(Attack attack) {
    const bool wasInCombat = BaseInCombat(), isInCombat = attack == Attack::BEGUN;
    mAttack = attack;
    Context::Root().SetItem("dialog.isRaided", attack != Attack::NONE ? 1 : 0);
    // as long as the attack is only announced, nothing changes in the base
    if (attack == Attack::ANNOUNCED && !wasInCombat) return;
    Context::Root().SetItem("dialog.baseInCombat", isInCombat ? 1 : 0);
    log.Info("BASECOMBAT: mBaseInCombat:", isInCombat);
    doors::RootView::OnBaseCombatStateChanged.Raise(isInCombat);
}

bool PlayerState::IsFeatureEnabled(std::string_view flag) const {
    return doors::RootView::FeatureState(GameFeatureController::GetFeatureFlag(flag)) != 0;
}

}  // namespace qd
