#include "Game/UIControllers/MysteryBox/NewBoxes.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

NewBoxes::NewBoxes(BaseController& base) : mBase(&base) {
    base.OnMysteryBoxReady.Add<&NewBoxes::OnNewMysteryBox>(this);
    doors::Views::OnViewSwitchComplete.Add<&NewBoxes::DisplaySoon>(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&NewBoxes::DisplaySoon>(this);
}

void NewBoxes::Dispose() {
    Scheduler::Inst().SafeUnregisterAndDispose(mAfterToasts);
    Disposable::Dispose();
}

void NewBoxes::OnNewMysteryBox(MysteryBoxController& box) {
    constexpr double REST = 1;  // seconds
    const Ref<BaseController> base = mBase.Hold();
    if (!base || !base->InitialDataLoaded() || !doors::RootView::IsInBase() || doors::RootView::BaseInCombat()
        || ItemActions::Workshop())
        return;
    // who is just pressing something else, or reads how the battle went, goes on first
    const UIManager& shown = UIManager::Inst();
    const bool isBusy = shown.HasToasts() || shown.DialogPackageWithTagExists("BattleReport")
        || InputManager::Inst().IdleTime() < REST;
    isBusy ? DisplaySoon() : ItemActions::OpenBoxes(box, 1, "market");
}

// First the player reads what they are for.
void NewBoxes::DisplaySoon() {
    Scheduler::Inst().DisposeAndSwapWithNewProcess(
        mAfterToasts, New<ScheduledCall>(Call::Make<&NewBoxes::DisplayMysteryBoxPopups>(this), 0.2));
}

void NewBoxes::DisplayMysteryBoxPopups() {
    const Ref<BaseController> base = mBase.Hold();
    if (!base) return;
    for (const Ref<MysteryBoxController>& box : base->FindAllObjectsOf<MysteryBoxController>())
        if (box->Count() > 0 && !box->Displayed) OnNewMysteryBox(*box);
}

}  // namespace qd
