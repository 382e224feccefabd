#include "Game/UIControllers/Common/GenericInputStringPopupController.h"
#include "Game/UIControllers/Common/GenericPopupDialogController.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"

namespace qd {

static const RegisteredDialog COMMON_DIALOGS[] = {
    {"GenericPopup_", 40, 0, "UIAssets/UI/Popups/GenericPopupDialog.template",
        &RegisteredDialogs::Add<GenericPopupDialogController, GenericPopupInitData>},
    {"ErrorPopup_", 40, 0, "UIAssets/UI/Popups/ErrorPopupDialog.template",
        &RegisteredDialogs::Add<GenericPopupDialogController, ErrorPopupInitData>},
    {"ErrorPopup_", 35, 0, "UIAssets/UI/Popups/ErrorPopupDialog.template",
        &RegisteredDialogs::Add<GenericPopupDialogController, PriorityErrorPopupInitData>},
    {"GenericInputStringPopup", 1, 10, "UIAssets/GenericComponents/GenericInputStringPopupDialog.template",
        &RegisteredDialogs::Add<GenericInputStringPopupController, GenericInputStringPopupInitData>},
    {"SpendConfirmation", 30, 5, "GameAssets/UI/Desktop/SpendConfirmationPopup/SpendConfirmationPopup.template",
        &RegisterSpendConfirmation},
};
static const RegisteredDialogs COMMON(COMMON_DIALOGS);

}  // namespace qd
