#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Game/UIControllers/Login/LoginUsernamePasswordDialogController.h"

namespace qd {

static const DialogRow LOGIN_DIALOGS[] = {
    {"LoginUsernamePassword", 1, 10, "GameAssets/UI/Templates/Shared/Accounts/ChinaLoginDialog.template", &DialogList::Add<LoginUsernamePasswordDialogController, LoginUsernamePasswordDialogInitData>},
};
static const DialogList LOGIN(LOGIN_DIALOGS);

}  // namespace qd
