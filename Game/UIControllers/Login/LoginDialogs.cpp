#include "Game/Accounts/GameLoginController.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Login/LoginUsernamePasswordDialogController.h"

namespace qd {

static const RegisteredDialog LOGIN_DIALOGS[] = {
    {"LOGIN_WINDOW", 50, 10, "UIAssets/Android-LoginWindow.template",
        &RegisteredDialogs::Add<LoginWindow, LoginWindowInitData>},
    {"LoginUsernamePassword", 1, 10, "GameAssets/UI/Shared/Accounts/ChinaLoginDialog.template",
        &RegisteredDialogs::Add<LoginUsernamePasswordDialogController, LoginUsernamePasswordDialogInitData>},
};
static const RegisteredDialogs LOGIN(LOGIN_DIALOGS);

}  // namespace qd
