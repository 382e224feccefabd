#include "Game/Controllers/Patience.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

bool Patience::Begin(std::string_view target, Ref<Call> onEnd) {
    if (IsWaiting() || IsDisposed()) return false;
    mTarget = target;
    mOnEnd = std::move(onEnd);
    mTimer = New<ScheduledCall>(Call::Make<&Patience::GiveUp>(this), SECONDS);
    Scheduler::Inst().Register(mTimer);
    doors::RootView::OnActionDenied.Add<&Patience::OnDenied>(this);
    return true;
}

void Patience::Stop() {
    doors::RootView::OnActionDenied.Remove<&Patience::OnDenied>(this);
    Scheduler::Inst().SafeUnregisterAndDispose(mTimer);
    mTimer = nullptr;
}

void Patience::End() {
    if (!IsWaiting()) return;
    Stop();
    if (const Ref<Call> onEnd = std::exchange(mOnEnd, nullptr)) onEnd->Process();
}

void Patience::OnDenied(std::string_view target, std::string_view /*reason*/) {
    const bool isNoObject = target.empty() || target == "0" || target == "-1";  // as a server names the player
    if (mTarget.empty() ? isNoObject : target == mTarget) End();
}

void Patience::GiveUp() {
    doors::Popups::Answer({.Tag = "unanswered",
        .Title = "[/s.order_silent_title]",
        .Message = "[/s.order_silent]",
        .Buttons = {popups::OK},
        .Dismissable = true});
    End();
}

void Patience::Dispose() {
    Stop();
    mOnEnd = nullptr;
    Disposable::Dispose();
}

bool Patiences::Begin(std::string_view id) {
    Ref<Patience>& order = mOrders[std::string(id)];
    if (!order) order = New<Patience>();
    return order->Begin(id);
}

void Patiences::End(std::string_view id) {
    if (const auto found = mOrders.find(id); found != mOrders.end()) found->second->End();
}

void Patiences::Dispose() {
    for (const auto& [id, order] : std::exchange(mOrders, {})) order->Dispose();
    Disposable::Dispose();
}

}  // namespace qd
