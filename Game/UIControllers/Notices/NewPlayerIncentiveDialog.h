#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct NewPlayerIncentiveInitData : DialogInitProperties {};

class NewPlayerIncentiveDialogController : public DialogController {
    DESCRIBED(NewPlayerIncentiveDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Research);
    METHOD(OnResearchClick);
    DESCRIBED_END
    void OnCreated() override;
    // Opens the laboratory for a research that has a discount. If the player hasn't built this laboratory yet, shows it
    // in the list of buildings.
    void OnResearchClick();
protected:
    void OnFrame() override;
};

}  // namespace qd
