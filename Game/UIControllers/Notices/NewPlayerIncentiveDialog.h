#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct NewPlayerIncentiveInitData : DialogInitProperties {};  // what a new player gets sooner

class NewPlayerIncentiveDialogController : public DialogController {
    DESCRIBED(NewPlayerIncentiveDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Research);  // the button
    METHOD(OnResearchClick);
    DESCRIBED_END
    void OnCreated() override;
    void OnResearchClick();  // to the laboratory that needs less time, or to its plan
protected:
    void OnFrame() override;
};

}  // namespace qd
