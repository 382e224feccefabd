#include "Game/Session/RootView.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"

namespace qd {

RootView::RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState)
    : mBaseComms(std::move(baseComms)), mGameState(std::move(gameState)), mBaseController(New<BaseController>(mBaseComms, mGameState)) {
    doors::RootView::FreeTimeSeconds.Set<&GameState::FreeTimeSeconds>(mGameState.Get());
    doors::RootView::CalculateInstantCost.Set<static_cast<int (GameState::*)(float, float)>(&GameState::CalculateInstantCost)>(mGameState.Get());
}

void RootView::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    SafeDispose(mBaseController);
}
void RootView::OnGameStateReady() { NOT_BUILT("TextFormatter's time units, RootView.IVRA_NAME"); }
void RootView::OnDataReady() { NOT_BUILT("BaseController.OnDataReady"); }
void RootView::Update(float dt) { NOT_BUILT("BaseController.Update", dt); }
void RootView::DisposeView() { NOT_BUILT("CommonView.DestroySelf"); }
void RootView::DispatchBase(Tokens line) { NOT_BUILT("BaseController.DispatchBase", line); }
void RootView::OnBasePropertySet(std::string_view id, std::string_view name, const Value& value, bool isInstanceProperty) {
    NOT_BUILT("BaseController.OnBasePropertySet", id, name, value, isInstanceProperty);
}

}  // namespace qd
