#include "Game/Doors/Visitors.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

bool TellOnceThere(std::string id, Ref<Call> open, OrderedFrom place) {
    const bool isAwaited = place == OrderedFrom::ANYWHERE && UIManager::Inst().IsFullScreenDialogOpen(),
               isInBattle = doors::RootView::IsBattleShown();
    if ((!isInBattle || isAwaited) && !doors::Hud::IsLoadingScreenActive()) return false;
    doors::Visitors::Announce(
        {.Id = std::move(id), .What = Visit::Kind::RESULT, .Open = std::move(open), .IsAnswer = true});
    return true;
}

}  // namespace qd
