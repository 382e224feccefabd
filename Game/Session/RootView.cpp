#include "Game/Session/RootView.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Data/GameState.h"

namespace qd {

RootView::RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState) { AddJobs(baseComms, gameState); }

RootView::~RootView() = default;

// Ends the jobs from the last to the first. The view switcher ends before the base, so that nobody can request a view
// meanwhile.
void RootView::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    mJobs.Dispose();
}

}  // namespace qd
