#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"

namespace qd {

bool doors::RootView::IsBattleShown() { return KindOf(CurrentViewType()).Display == DisplayMode::BATTLE; }

}  // namespace qd
