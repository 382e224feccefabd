#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/Doors/Views.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Leads out of a battle, whatever it is about. The fleet fights on.
class RetreatButton : public DialogController {
    DESCRIBED(RetreatButton, DialogController)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Button);
    METHOD(OnRetreatClick);
    DESCRIBED_END
    void OnRetreatClick() { doors::Views::LeaveBattle(); }
protected:
    void OnCreated() override {
        DialogController::OnCreated();
        doors::Views::OnViewTypeChanged.Add<&RetreatButton::ShowFor>(this);
        ShowFor(doors::RootView::CurrentViewType());
    }
private:
    void ShowFor(ViewType view) { m_Button->SetActive(KindOf(view).Display == DisplayMode::BATTLE); }
};
DESCRIBE(RetreatButton)

}  // namespace qd
