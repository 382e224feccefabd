#include "Game/UIControllers/MysteryBox/NewBoxes.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/Visitors.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

NewBoxes::NewBoxes(BaseController& base) : mBase(&base) {
    base.OnMysteryBoxReady.Add<&NewBoxes::OnNewMysteryBox>(this);
    doors::Views::OnViewSwitchComplete.Add<&NewBoxes::DisplayMysteryBoxPopups>(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&NewBoxes::DisplayMysteryBoxPopups>(this);
}

static bool IsToBeShown(const MysteryBoxController& box) {
    return !box.IsDisposed() && box.Count() > 0 && !box.Displayed && !ItemActions::Workshop();
}

static void ShowNewBox(MysteryBoxController& box) {
    if (IsToBeShown(box)) ItemActions::OpenBoxes(box, 1, "market");
}

void NewBoxes::OnNewMysteryBox(MysteryBoxController& box) {
    const Ref<BaseController> base = mBase.Hold();
    if (!base || !base->InitialDataLoaded() || !IsToBeShown(box)) return;
    // what the player has just bought is opened there
    if (UIManager::Inst().CurrentOpenDialog() == "MarketItem") ShowNewBox(box);
    else
        Visitors::Announce({.Id = "box." + std::string(box.Id()),
            .What = Visitors::Kind::REWARD,
            .Open = Call::Make<&ShowNewBox>(nullptr, &box)});
}

void NewBoxes::DisplayMysteryBoxPopups() {
    const Ref<BaseController> base = mBase.Hold();
    if (!base) return;
    for (const Ref<MysteryBoxController>& box : base->FindAllObjectsOf<MysteryBoxController>()) OnNewMysteryBox(*box);
}

}  // namespace qd
