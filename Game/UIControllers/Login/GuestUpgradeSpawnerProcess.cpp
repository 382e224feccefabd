#include "Game/UIControllers/Login/GuestUpgradeSpawnerProcess.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"

namespace qd {

GuestUpgradeSpawnerProcess::GuestUpgradeSpawnerProcess(Ref<Call> onComplete) : mOnComplete(std::move(onComplete)) {
    DebugUtils::Assert(mOnComplete.Get() != nullptr, "Guest Upgrade Process Callback is null");
}
bool GuestUpgradeSpawnerProcess::OnUpdate(float) {
    if (IsDisposed()) return true;
    if (doors::RootView::RanScriptWithin(POST_SCRIPT_DELAY) || doors::RootView::FoughtWithin(POST_BATTLE_DELAY) || !doors::RootView::IsInBase()
        || doors::Hud::IsLoadingScreenActive() || doors::Hud::TimeSinceLoadingScreenDisabled() < POST_LOADING_SCREEN_DELAY) return false;
    log.Info("A quiet moment");
    if (const Ref<Call> call = std::exchange(mOnComplete, nullptr)) call->Process();
    return true;
}
void GuestUpgradeSpawnerProcess::Dispose() {
    mOnComplete = nullptr;
    Disposable::Dispose();
}

}  // namespace qd
