#pragma once
#include "Game/Accounts/GameLoginController.h"
#include "Platform/Widgets/Panel.h"

namespace qd {

// Lets a new player choose whether to play at once as a guest, or to sign in. The callback for the choice runs a few
// frames later, so that the window disappears first.
class PlayNowDialogController : public PlayNowWindow {
    DESCRIBED(PlayNowDialogController, DialogController)
    FIELD(WeakRef<InterfaceElement>, PlayNowPanel);
    METHOD(OnPlayNowPressed);
    METHOD(OnLoginPress);
    DESCRIBED_END
public:
    void Init(Ref<Call> playNow, Ref<Call> login) override;
    void OnPlayNowPressed() { Choose(mPlayNowCallback); }
    void OnLoginPress() { Choose(mLoginCallback); }
    void BackButtonClose() override;
protected:
    void OnFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<PlayNowDialogController>();
    static constexpr int FRAMES = 5;
    void Choose(const Ref<Call>& callback);
    Ref<Call> mPlayNowCallback, mLoginCallback, mChosen;
    int mFramesLeft = 0;  // frames until the callback runs, or 0
};

}  // namespace qd
