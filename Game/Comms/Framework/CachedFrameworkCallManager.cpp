/*
 * Queues framework calls and sends them one at a time. `Queue`, `OnGameReady` and each accepted
 * answer try `SendNext`, which does nothing while a call is under way, without a live connection
 * or before the base has loaded. A call leaves the queue only when its answer comes, so one that a
 * disconnect cuts off stays at the front, is sent again and can reach the server twice.
 */
#include "Game/Comms/Framework/CachedFrameworkCallManager.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Logger.h"

namespace qd {

static constexpr Logger cachedCallLog = Log::GetLoggerForClass<CachedFrameworkCallManager>();

void CachedFrameworkCallManager::Queue(PendingCall call) {
    mPendingCalls.push_back(std::move(call));
    SendNext();
}

void CachedFrameworkCallManager::OnGameReady(FrameworkGatewayConnection& connection) {
    mIsProcessing = false;
    mFrameworkConnection = &connection;
    SendNext();
}

void CachedFrameworkCallManager::OnGameDisconnected() {
    mIsProcessing = false;
    mFrameworkConnection = nullptr;
}

void CachedFrameworkCallManager::SendNext() {
    if (mIsProcessing || mPendingCalls.empty() || IsNullOrDisposed(mFrameworkConnection.Get())) return;
    if (!doors::RootView::IsInitialBaseDataLoaded()) return;
    // Set before the call goes out, since `OnFrameworkResponse` ignores answers while this is
    // false.
    mIsProcessing = true;
    cachedCallLog.Info("Sending cached call: ", mPendingCalls.front().FuncName);
    mPendingCalls.front().Send(*mFrameworkConnection,
        CallWith<const FrameworkResponse&>::Make<&CachedFrameworkCallManager::OnFrameworkResponse>(this, ++mAttempts));
}

void CachedFrameworkCallManager::OnFrameworkResponse(const FrameworkResponse& response, int attempt) {
    // If a call goes out as attempt 1 and, after a disconnect, again as attempt 2, a late answer
    // to attempt 1 must not remove it from the queue.
    if (!mIsProcessing || attempt != mAttempts) return;
    const PendingCall call = std::move(mPendingCalls.front());
    mPendingCalls.pop_front();
    mIsProcessing = false;
    // A failed answer ends the call too; only a missing answer leads to another attempt.
    if (!response.Successful)
        cachedCallLog.Remote(
            "ERROR.CachedFrameworkCallManager.OnFrameworkResponse", "Failed cached framework call: ", call.FuncName);
    cachedCallLog.Info("Finished pending call: ", call.FuncName);
    SendNext();
    if (call.Callback) call.Callback->Process(response);
}

}  // namespace qd
