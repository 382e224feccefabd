#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct NewPlayerIncentiveInitData : DialogInitProperties {};  // opens the list of a new player's discounts

class NewPlayerIncentiveDialogController : public DialogController {
    DESCRIBED(NewPlayerIncentiveDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Research);  // the button for `OnResearchClick`
    METHOD(OnResearchClick);
    DESCRIBED_END
    void OnCreated() override;
    void OnResearchClick();  // opens a laboratory with a discount; if there is none, shows it in the list of buildings
protected:
    void OnFrame() override;
};

}  // namespace qd
