#include "Game/Session/RootView.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Data/GameState.h"

namespace qd {

RootView::RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState) { AddJobs(baseComms, gameState); }

RootView::~RootView() = default;

// The last one first: whoever asks for a view while the base ends is ignored.
void RootView::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    mJobs.Dispose();
}

}  // namespace qd
