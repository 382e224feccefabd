#include "Game/Session/RootView.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Data/GameState.h"

namespace qd {

RootView::RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState) { AddJobs(baseComms, gameState); }

RootView::~RootView() = default;

// Ends the subsystems in reverse order. The view switcher ends before the base, so no view can open while the base
// ends.
void RootView::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    mSubsystems.Dispose();
}

}  // namespace qd
