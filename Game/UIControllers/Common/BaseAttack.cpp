#include "Game/UIControllers/Common/BaseAttack.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ClosesOnBaseAttack)

bool BaseAttack::AllowsDialog(std::string_view message) {
    if (!doors::RootView::BaseInCombat()) return true;
    doors::Popups::Add({.Tag = std::string(message)});
    return false;
}

void ClosesOnBaseAttack::OnCreated() {
    doors::RootView::OnBaseCombatStateChanged.Add<&ClosesOnBaseAttack::ResponseOnCombat>(this);
}

// Closes the dialog after the base was attacked, but only when the player has touched nothing for a moment. Otherwise
// the next tap would hit a button behind the dialog.
void ClosesOnBaseAttack::OnFrame() {
    constexpr double IDLE = 0.8;  // seconds
    if (!mIsDue || !Input::Shared().Touches().empty() || InputManager::Inst().IdleTime() < IDLE) return;
    mIsDue = false;
    auto* dialog = Object().GetInAncestors<DialogController>();
    if (dialog && !dialog->IsDisposed()) dialog->CloseAll();
}

}  // namespace qd
