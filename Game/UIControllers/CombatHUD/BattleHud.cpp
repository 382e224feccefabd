#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Engine/Components/Layout/TemplateLoader.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// The heads-up display of a battle. Its widgets are created anew for each battle, once the values that they show are in
// the data tree.
class BattleHud : public DialogController {
    DESCRIBED(BattleHud, DialogController)
public:
    FIELD(TemplateRef, m_Battle);
    DESCRIBED_END
protected:
    void OnCreated() override {
        DialogController::OnCreated();
        doors::Views::OnViewTypeChanged.Add<&BattleHud::ShowFor>(this);
        ShowFor(doors::RootView::CurrentViewType());
    }
private:
    void ShowFor(ViewType view) {
        if (mShown) mShown->Destroy();
        // cleared now, since the next battle may write its values right after this
        Context::Root().ClearData("dialog.combathud");
        mShown = KindOf(view).Display == DisplayMode::BATTLE ? &AddStretched(Object(), *m_Battle.Get()) : nullptr;
    }

    WeakRef<SceneObject> mShown;
};
DESCRIBE(BattleHud)

}  // namespace qd
