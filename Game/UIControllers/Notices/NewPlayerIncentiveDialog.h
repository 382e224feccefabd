#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct NewPlayerIncentiveInitData : DialogInitProperties {};  // the discounts of a new player

class NewPlayerIncentiveDialogController : public DialogController {
    DESCRIBED(NewPlayerIncentiveDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Research);  // the button for `OnResearchClick`
    METHOD(OnResearchClick);
    DESCRIBED_END
    void OnCreated() override;
    void OnResearchClick();  // opens a laboratory with a discount, or its place among the buildings to build
protected:
    void OnFrame() override;
};

}  // namespace qd
