#include "Game/Session/RootView.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Data/GameState.h"

namespace qd {

RootView::RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState) { AddJobs(baseComms, gameState); }

RootView::~RootView() = default;

// Ends the subsystems in reverse order. So the view switcher ends before the base, and no view can be requested
// meanwhile.
void RootView::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    mSubsystems.Dispose();
}

}  // namespace qd
