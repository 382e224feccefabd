#include "Game/UIControllers/Common/QuietMomentProcess.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

QuietMomentProcess::QuietMomentProcess(Ref<Call> onComplete) : mOnComplete(std::move(onComplete)) {
    DebugUtils::Assert(mOnComplete.Get() != nullptr, "Nobody waits for the quiet moment");
}

bool QuietMomentProcess::OnUpdate(float) {
    if (IsDisposed()) return true;
    if (doors::RootView::RanScriptWithin(POST_SCRIPT_DELAY) || doors::RootView::FoughtWithin(POST_BATTLE_DELAY)
        || !doors::RootView::IsInBase() || doors::Hud::IsLoadingScreenActive()
        || doors::Hud::TimeSinceLoadingScreenDisabled() < POST_LOADING_SCREEN_DELAY || UIManager::Inst().IsGameCovered()
        || InputManager::Inst().IdleTime() < POST_PRESS_DELAY)
        return false;
    log.Info("A quiet moment");
    if (const Ref<Call> call = std::exchange(mOnComplete, nullptr)) call->Process();
    return true;
}

void QuietMomentProcess::Dispose() {
    mOnComplete = nullptr;
    Disposable::Dispose();
}

}  // namespace qd
