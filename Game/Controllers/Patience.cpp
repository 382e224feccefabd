#include "Game/Controllers/Patience.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"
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

// ---- Orders that are answered by what they change ----

bool Patience::Order(std::string_view changes, const std::function<void()>& send, Ref<Call> onEnd) {
    static std::map<std::string, WeakRef<Patience>, std::less<>> sLast;  // by what they change
    WeakRef<Patience>& last = sLast[std::string(changes)];
    if (last && last->IsWaiting()) {
        constexpr double HASTE = 1;  // seconds: a second tap means the same
        if (TimeManager::GetTimeSeconds() > last->mBegun + HASTE)
            doors::Popups::Answer({.Tag = "underway",
                .Title = "[/s.order_underway_title]",
                .Message = "[/s.order_underway]",
                .Buttons = {popups::OK},
                .Dismissable = true});
        return false;
    }
    send();  // first, as the client may change some of it itself
    const auto order = New<Patience>();
    last = order;
    order->mBegun = TimeManager::GetTimeSeconds();
    order->mChanges = changes;
    for (const std::string_view resource : BaseNames::RESOURCE_TYPES_ALL)
        order->mChanges += fmt::format("[/instances.base.{}.cur]", resource);
    order->mBefore = Context::Root().Process(order->mChanges);
    (void)order->Begin(ANYTHING, std::move(onEnd));
    doors::RootView::OnOrderAnswered.Add<&Patience::End>(order.Get());
    order->RecreateBinds();
    return true;
}

void Patience::UpdateBind() {
    if (IsWaiting() && Context::Root().Process(mChanges) != mBefore) End();
}

void Patience::RecreateBinds() {
    if (IsWaiting()) Context::SetContextBinds(mBinds, *this, &Context::Root(), "", mChanges);
    UpdateBind();
}

// ---- Its end ----

void Patience::Stop() {
    Context::RemoveContextBinds(mBinds, *this);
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
    if (mTarget == ANYTHING || (mTarget.empty() ? isNoObject : target == mTarget)) End();
}

// It may still arrive, so nobody is to order it again before they have looked.
void Patience::TellSilence() {
    doors::Popups::Answer({.Tag = "unanswered",
        .Title = "[/s.order_silent_title]",
        .Message = "[/s.order_silent]",
        .Buttons = {popups::OK},
        .Dismissable = true});
}

void Patience::GiveUp() {
    TellSilence();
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

bool Patiences::IsWaiting(std::string_view id) const {
    const auto found = mOrders.find(id);
    return found != mOrders.end() && found->second->IsWaiting();
}

void Patiences::End(std::string_view id) {
    if (const auto found = mOrders.find(id); found != mOrders.end()) found->second->End();
}

void Patiences::Dispose() {
    for (const auto& [id, order] : std::exchange(mOrders, {})) order->Dispose();
    Disposable::Dispose();
}

}  // namespace qd
