#include "Game/Accounts/GameLoginController.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Game/UIControllers/Login/LoginUsernamePasswordDialogController.h"

namespace qd {

static const DialogRow LOGIN_DIALOGS[] = {
    {"LOGIN_WINDOW", 50, 10, "UIAssets/Android-LoginWindow.template",
        &DialogList::Add<LoginWindow, LoginWindowInitData>},
    {"LoginUsernamePassword", 1, 10, "GameAssets/UI/Shared/Accounts/ChinaLoginDialog.template",
        &DialogList::Add<LoginUsernamePasswordDialogController, LoginUsernamePasswordDialogInitData>},
};
static const DialogList LOGIN(LOGIN_DIALOGS);

}  // namespace qd
