#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Engine/Components/Layout/TemplateLoader.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Holds the HUD of a battle. Each battle gets a new one, made when all that it shows is in the data tree.
class BattleDisplay : public DialogController {
    DESCRIBED(BattleDisplay, DialogController)
public:
    FIELD(TemplateRef, m_Battle);
    DESCRIBED_END
protected:
    void OnCreated() override {
        DialogController::OnCreated();
        doors::Views::OnViewTypeChanged.Add<&BattleDisplay::ShowFor>(this);
        ShowFor(doors::RootView::CurrentViewType());
    }
private:
    void ShowFor(ViewType view) {
        if (mShown) mShown->Destroy();
        Context::Root().ClearData("dialog.combathud");  // before the next one fills it: a battle may follow another one
        mShown = KindOf(view).Display == DisplayMode::BATTLE ? &AddFilling(Object(), *m_Battle.Get()) : nullptr;
    }

    WeakRef<SceneObject> mShown;
};
DESCRIBE(BattleDisplay)

}  // namespace qd
