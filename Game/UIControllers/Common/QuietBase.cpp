#include "Game/UIControllers/Common/QuietBase.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ClosesWithAttack)

bool QuietBase::LetsOpen(std::string_view message) {
    if (!doors::RootView::BaseInCombat()) return true;
    doors::Popups::Add({.Tag = std::string(message), .ContextString = "/dialog.messagebox." + std::string(message)});
    return false;
}

void ClosesWithAttack::OnCreated() {
    doors::RootView::OnBaseCombatStateChanged.Add<&ClosesWithAttack::ResponseOnCombat>(this);
}

void ClosesWithAttack::ResponseOnCombat(bool isInCombat) {
    auto* dialog = isInCombat ? Object().GetAbove<DialogController>() : nullptr;
    if (dialog && !dialog->IsDisposed()) dialog->CloseAll();
}

}  // namespace qd
