#include "Game/Controllers/Base/BaseController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/RootView.h"

namespace qd {

BaseController::BaseController(Ref<BaseGatewayConnection> baseComms)
    : mBaseComms(std::move(baseComms)), mInstancesContext(Context::Root().Get(INSTANCE_CONTEXT_PATH)) {}

int BaseController::MapId() const { return doors::RootView::HomePlanetId(); }

void BaseController::Dispose() {
    GameController::Dispose();                          // its objects still use the rest
    mInstancesContext = nullptr;
    mBaseComms = nullptr;
}

}  // namespace qd
