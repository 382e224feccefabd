#include "Game/UIControllers/Login/PlayNowDialogController.h"
#include "Game/Doors/Session.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

DESCRIBE(PlayNowDialogController)

void PlayNowDialogController::Init(Ref<Call> playNow, Ref<Call> login) {
    mPlayNowCallback = std::move(playNow);
    mLoginCallback = std::move(login);
}

void PlayNowDialogController::Choose(const Ref<Call>& callback) {
    if (mFramesLeft > 0) return;
    if (!callback)
        return log.Remote("PlayNowDialogController Callbacks not setup", "Nobody hears what the player has chosen"),
               Close();
    mChosen = callback;
    mFramesLeft = FRAMES;
    if (PlayNowPanel) PlayNowPanel->SetAlpha(0);
}

void PlayNowDialogController::OnFrame() {
    if (mFramesLeft == 0 || --mFramesLeft > 0) return;
    if (const Ref<Call> chosen = std::exchange(mChosen, nullptr)) chosen->Process();
    Close();
}

void PlayNowDialogController::BackButtonClose() {
    if (!MisclickGuard::HasJustClosed()) doors::Session::DelayedGameQuit();
}

}  // namespace qd
