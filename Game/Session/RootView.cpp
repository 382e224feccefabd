#include "Game/Session/RootView.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Data/GameState.h"

namespace qd {

RootView::RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState) { AddJobs(baseComms, gameState); }

RootView::~RootView() = default;

// The last job ends first: the view switcher before the base, so that requests for a view are ignored meanwhile.
void RootView::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    mJobs.Dispose();
}

}  // namespace qd
