#include "Game/UIControllers/MysteryBox/NewBoxes.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/ItemActions.h"

namespace qd {

NewBoxes::NewBoxes(BaseController& base) : mBase(&base) {
    base.OnMysteryBoxReady.Add<&NewBoxes::OnNewMysteryBox>(this);
    doors::Views::OnViewSwitchComplete.Add<&NewBoxes::DisplayMysteryBoxPopups>(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&NewBoxes::DisplayMysteryBoxPopups>(this);
}
void NewBoxes::OnNewMysteryBox(MysteryBoxController& box) const {
    const Ref<BaseController> base = mBase.Hold();
    if (base && base->InitialDataLoaded() && doors::RootView::IsInBase() && !doors::RootView::BaseInCombat() && !ItemActions::Workshop()) ItemActions::OpenBoxes(box, 1, "market");
}
void NewBoxes::DisplayMysteryBoxPopups() const {
    const Ref<BaseController> base = mBase.Hold();
    if (!base) return;
    for (const Ref<MysteryBoxController>& box : base->FindAllObjectsOf<MysteryBoxController>())
        if (box->Count() > 0 && !box->Displayed) OnNewMysteryBox(*box);
}

}  // namespace qd
