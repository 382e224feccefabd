#include "Game/Controllers/PendingOrder.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static void ForgetOldSession(std::vector<WeakRef<PendingOrder>>& orders) {
    static WeakRef<BaseGatewayConnection> session;
    const Ref<BaseGatewayConnection> current = doors::RootView::BaseComms();
    if (session.Hold().Get() == current.Get()) return;
    orders.clear();
    session = current.Get();
}

bool PendingOrder::Begin(std::string_view target, Ref<Call> onEnd) {
    if (IsWaiting() || IsDisposed()) return false;
    mTarget = target;
    mOnEnd = std::move(onEnd);
    mName.clear();
    mAlsoChanges.clear();
    mAckNumber = 0;
    mMapAckNumber = 0;
    mIsAnswered = mIsNoAnswerShown = mEndsWithAck = false;
    ForgetOldSession(sUnderWay);
    sUnderWay.emplace_back(this);
    StartTimer(TIMEOUT);
    doors::RootView::OnActionDenied.Add<&PendingOrder::OnDenied>(this);
    doors::RootView::OnFullBaseDataLoaded.Add<&PendingOrder::End>(this);  // a new session has sent the whole base
    OnBegun.Raise(*this);
    return true;
}

void PendingOrder::StartTimer(double seconds) {
    mTimer = New<AnswerTimeout>(Call::Make<&PendingOrder::OnTimeout>(this), seconds);
    Scheduler::Inst().Register(mTimer);
}

bool PendingOrder::BeginWithAck(std::string_view target, Ref<Call> onEnd) {
    if (!doors::RootView::BaseComms() || !Begin(target, std::move(onEnd))) return false;
    mEndsWithAck = true;
    WaitForAck();
    return true;
}

// ---- Orders without a special answer ----

static std::string ResourceAmounts() {
    std::string amounts;
    for (const std::string_view resource : BaseNames::RESOURCE_TYPES_ALL)
        amounts += fmt::format("[/instances.base.{}.cur]", resource);
    return amounts;
}

bool PendingOrder::Send(std::string_view changes, const std::function<void()>& send, Ref<Call> onEnd, IfLost ifLost) {
    // The last order for each value of `changes`.
    static std::map<std::string, WeakRef<PendingOrder>, std::less<>> sLast;
    WeakRef<PendingOrder>& last = sLast[std::string(changes)];
    if (last && last->IsWaiting()) {
        // seconds; a second tap within this time is an accident, so no popup is shown
        constexpr double DOUBLE_TAP = 1;
        if (TimeManager::GetTimeSeconds() > last->mBegun + DOUBLE_TAP)
            doors::Popups::Show(
                {.Tag = "underway", .Title = "[/s.order_underway_title]", .Message = "[/s.order_underway]"});
        return false;
    }
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    const Ref<SectorGatewayConnection> maps = doors::RootView::SectorComms();
    const int sent = comms ? comms->CountSent() : 0, sentToMaps = maps ? maps->CountSent() : 0;
    send();  // `send` may change some of the values itself, so `mBefore` is read only after this call
    const bool isForMap = maps && maps->CountSent() != sentToMaps;
    if (!comms || (comms->CountSent() == sent && !isForMap)) return false;
    const auto order = New<PendingOrder>();
    last = order;
    (void)order->Begin(ANYTHING, std::move(onEnd));
    order->mBegun = TimeManager::GetTimeSeconds();
    if (isForMap) {
        order->mMap = maps->LastMap();
        order->mMapAckNumber = maps->RequestAck(order->mMap);
        maps->OnAck.Add<&PendingOrder::CheckAnswer>(order.Get());
    }
    order->mIfLost = ifLost;
    order->mOwnChanges = changes;
    order->mChanges = order->mOwnChanges + ResourceAmounts();
    order->mBefore = Context::Root().Process(order->mChanges);
    order->WaitForAck();
    doors::RootView::OnOrderAnswered.Add<&PendingOrder::OnServerAnswered>(order.Get());
    return true;
}

void PendingOrder::WaitForAck() {
    // Set only here, not in `Begin`: each waiting order would otherwise keep the connection of an old session alive.
    mComms = doors::RootView::BaseComms();
    mAckNumber = mComms->RequestTutorialVersion();
    mComms->OnAck.Add<&PendingOrder::OnAck>(this);
    doors::RootView::OnBaseChanged.Add<&PendingOrder::CheckAnswer>(this);
}

void PendingOrder::NoteSent() {
    if (mAckNumber) mAckNumber = mComms->RequestTutorialVersion();
}

// The server has acknowledged this order or an earlier one. An earlier order may have caused the changes until now, so
// they don't count as the answer to this order.
void PendingOrder::OnAck() {
    if (mComms->HasAck(mAckNumber)) return CheckAnswer();
    mIsAnswered = false;
    mBefore = Context::Root().Process(mChanges);
}

void PendingOrder::OnServerAnswered() {
    mIsAnswered = true;
    CheckAnswer();
}

// An order to a map also needs the map's acknowledgement, as the base server doesn't get the order.
bool PendingOrder::HasArrived() const {
    const Ref<SectorGatewayConnection> maps = doors::RootView::SectorComms();
    return mComms->HasAck(mAckNumber) && (mMapAckNumber == 0 || !maps || maps->HasAck(mMap, mMapAckNumber));
}

void PendingOrder::CheckAnswer() {
    if (!IsWaiting() || !mComms->HasAck(mAckNumber)) return;
    if (mIsAnswered || mEndsWithAck || Context::Root().Process(mChanges) != mBefore) End();
    else if (mIsNoAnswerShown && HasArrived()) Finish();  // the order has had no effect
}

// ---- The end of an order ----

static constexpr std::string_view NO_ANSWER = "unanswered";

bool PendingOrder::IsAnyUnderWay(std::string_view objectId) {
    ForgetOldSession(sUnderWay);
    std::erase_if(sUnderWay, [](const WeakRef<PendingOrder>& order) { return !order || !order->IsWaiting(); });
    const std::string changes = fmt::format("[/instances.base.{}.", objectId);
    return std::ranges::any_of(sUnderWay, [&](const WeakRef<PendingOrder>& order) {
        return order->mTarget == objectId || order->mChanges.starts_with(changes);
    });
}

void PendingOrder::DisposeOnceAnswered(Disposable& object, std::string_view objectId) {
    sToDispose.emplace_back(&object, objectId);
    DisposeAnswered();
}

void PendingOrder::DisposeAnswered() {
    for (const auto& [object, id] : std::exchange(sToDispose, {})) {
        const Ref<Disposable> ending = object.Hold();
        if (!ending || ending->IsDisposed()) continue;
        if (IsAnyUnderWay(id)) sToDispose.emplace_back(object, id);
        else ending->Dispose();
    }
}

void PendingOrder::StopWaiting() {
    if (mComms) mComms->OnAck.Remove<&PendingOrder::OnAck>(this);
    mComms = nullptr;
    doors::RootView::OnBaseChanged.Remove<&PendingOrder::CheckAnswer>(this);
    doors::RootView::OnFullBaseDataLoaded.Remove<&PendingOrder::End>(this);
    doors::RootView::OnActionDenied.Remove<&PendingOrder::OnDenied>(this);
    doors::RootView::OnOrderAnswered.Remove<&PendingOrder::OnServerAnswered>(this);
    SafeDispose(mTimer);
}

// The server has answered, so the popup about a missing answer closes.
void PendingOrder::End() {
    // the popup may still be open, even if this order no longer waits
    const bool wasShown = std::exchange(mIsNoAnswerShown, false);
    Finish();
    if (wasShown) HideNoAnswer();
}

void PendingOrder::HideNoAnswer() {
    const auto isUnanswered = [](const WeakRef<PendingOrder>& order) {
        return order && order->IsWaiting() && order->mIsNoAnswerShown;
    };
    if (std::ranges::none_of(sUnderWay, isUnanswered)) doors::Popups::HideOutcome(NO_ANSWER);
}

void PendingOrder::Finish() {
    if (!IsWaiting()) return;
    StopWaiting();
    if (const Ref<Call> onEnd = std::exchange(mOnEnd, nullptr)) onEnd->Process();
    DisposeAnswered();
}

void PendingOrder::OnDenied(std::string_view target, std::string_view /*reason*/) {
    // with these ids, the server means the player
    const bool isPlayer = target.empty() || target == "0" || target == "-1";
    if (mTarget == ANYTHING) OnServerAnswered();
    else if (mTarget.empty() ? isPlayer : target == mTarget) End();
}

void PendingOrder::ShowNoAnswer(From from) {
    doors::Popups::ShowOutcome({.Tag = std::string(NO_ANSWER),
        .Title = "[/s.order_silent_title]",
        .Message = from == From::BUTTON ? "[/s.order_silent_rests]" : "[/s.order_silent]"});
}

void PendingOrder::OnTimeout() {
    // Waits until the battle or the loading screen is over, as the change of views would close the popup before the
    // player has read it.
    if (!mIsNoAnswerShown && (doors::RootView::IsBattleShown() || doors::Hud::IsLoadingScreenActive()))
        return StartTimer(1);
    // If the dialog that gave the order was closed, nothing will call `End`. So this order ends as soon as the server
    // acknowledges it.
    if (!mAckNumber && mOnEnd && mOnEnd->IsCallbackTargetDisposed() && doors::RootView::BaseComms()) {
        mEndsWithAck = true;
        WaitForAck();
        return StartTimer(TIMEOUT);
    }
    if (!mIsNoAnswerShown) {
        ShowNoAnswer(mFrom);
        return WaitForAckOnly();
    }
    // Waits for the acknowledgement, or until another session begins. Some servers acknowledge an order very late.
    if (mAckNumber && !mMapAckNumber && !mComms->HasAck(mAckNumber)) StartTimer(MAX_WAIT);
    else Finish();
}

void PendingOrder::HideNoAnswerPopups() {
    for (const WeakRef<PendingOrder>& each : std::vector(sUnderWay))
        if (const Ref<PendingOrder> order = each.Hold(); order && order->IsWaiting() && !order->mIsNoAnswerShown
            && !(order->mAckNumber && order->mComms->HasAck(order->mAckNumber)))
            order->WaitForAckOnly();
}

// The player knows that the answer is late, so this order now only waits for the acknowledgement.
void PendingOrder::WaitForAckOnly() {
    mIsNoAnswerShown = true;
    if (!doors::RootView::BaseComms()) return Finish();
    if (!mAckNumber) WaitForAck();
    if (HasArrived()) return Finish();
    SafeDispose(mTimer);
    StartTimer(MAX_WAIT - TIMEOUT);
}

// ---- Orders that are lost with their session ----

// The name of the object that an order changes. For "[/instances.base.34.stateTag]", this is the name of the object 34.
static std::string NameOfChanged(std::string_view changes) {
    const size_t end = std::min(changes.find(']'), changes.size());
    std::string place(changes.substr(std::min<size_t>(1, end), end - std::min<size_t>(1, end)));
    for (size_t dot = place.rfind('.'); dot != place.npos; dot = place.rfind('.')) {
        place.resize(dot);
        const Context* thing = Context::Root().Exists(place);
        for (const char* name : {"[name:X]", "[type.name:X]"})
            if (std::string text = thing ? thing->Process(name) : "";
                // for an object without a name, the text is its type
                !Trimmed(text).empty() && text != thing->GetValueOrElse("type.type", ""))
                return text;
    }
    return {};
}

// Returns the order's name, and a text that changes once the order has had an effect. If this text is empty, the player
// isn't told that the order is lost.
PendingOrder::Lost PendingOrder::DescribeLoss() const {
    if (mOwnChanges.starts_with('[')) return {NameOfChanged(mOwnChanges), mChanges};
    const bool costs = !mName.empty() || (mTarget == ANYTHING && mOwnChanges.empty());
    return {mName, costs ? ResourceAmounts() + mAlsoChanges : ""};
}

// Returns a text that changes once the order has had an effect. Besides the values in `Changes`, it contains the number
// of buildings, since a new building appears before the player pays for it. It also contains the health of what can be
// repaired, since a short repair costs nothing.
std::string PendingOrder::Lost::CurrentState() const {
    int count = 0;
    float health = 0;
    if (const Context* base = Context::Root().Exists("instances.base"))
        for (const std::string_view id : base->Keys())
            if (const Context* thing = base->Exists(id); thing && thing->Exists("type")) {
                count += thing->GetValueOrElse("type.gridSize", "").empty() ? 0 : 1;
                if (thing->GetDataNode("metaRepairCost")) health += thing->GetValueOrElse("health", 1.f);
            }
    return fmt::format("{} {:.2f} {}", count, health, Context::Root().Process(Changes));
}

// The names of orders that were lost with the last session, with their notices. If the connection is lost again before
// the player has read the notices, they are repeated.
static std::vector<std::pair<std::string, WeakRef<HUDNotificationItem>>> sLostNotices;

void PendingOrder::NoteSessionEnds() {
    doors::Popups::HideOutcome(NO_ANSWER);  // instead, the next session shows notices about lost orders
    if (!doors::RootView::Base()) return;   // the session had hardly begun, so there were no orders
    sLost.clear();
    for (const auto& [name, notice] : std::exchange(sLostNotices, {}))
        if (notice && notice->IsQueued() && sLostPlayerId == Config::Inst().USER_ID) {
            sLost.push_back({name, {}});
            sLost.back().Before = sLost.back().CurrentState();
        }
    sLostPlayerId = Config::Inst().USER_ID;
    for (const WeakRef<PendingOrder>& each : std::exchange(sUnderWay, {})) {
        const Ref<PendingOrder> order = each.Hold();
        if (!order || !order->IsWaiting() || order->mIfLost == IfLost::IS_REPEATED) continue;
        Lost lost = order->DescribeLoss();
        lost.Before = lost.CurrentState();
        if (!lost.Changes.empty()) sLost.push_back(std::move(lost));
    }
}

static void ExplainLoss() {
    doors::Popups::Show({.Tag = "orderlost", .Title = "[/s.order_lost_title]", .Message = "[/s.order_lost]"});
}

void PendingOrder::ShowLostOrders() {
    const std::vector<Lost> lost = std::exchange(sLost, {});
    if (sLostPlayerId != Config::Inst().USER_ID) return;
    for (const Lost& order : lost)
        if (order.CurrentState() == order.Before)
            sLostNotices.emplace_back(order.Name,
                HUDNotificationManager::Notify({.NoteType = "OrderLost",
                    .Message = Context::Root().Process("[/s.order_lost_title]"),
                    .MessageTarget = order.Name.empty() ? Context::Root().Process("[/s.order_lost_last]") : order.Name,
                    .Priority = 0,  // shown before the notices of events and messages
                    .OnClick = Call::Make<&ExplainLoss>(nullptr),
                    .AutoDismiss = false,
                    .AlwaysShows = true}));
}

void PendingOrder::Dispose() {
    StopWaiting();
    mOnEnd = nullptr;
    Disposable::Dispose();
    DisposeAnswered();
}

bool PendingOrders::Begin(std::string_view id) {
    Ref<PendingOrder>& order = mOrders[std::string(id)];
    if (!order) order = New<PendingOrder>();
    return order->Begin(id);
}

bool PendingOrders::IsWaiting(std::string_view id) const {
    const auto found = mOrders.find(id);
    return found != mOrders.end() && found->second->IsWaiting();
}

void PendingOrders::End(std::string_view id) {
    if (const auto found = mOrders.find(id); found != mOrders.end()) found->second->End();
}

void PendingOrders::Dispose() {
    for (const auto& [id, order] : std::exchange(mOrders, {})) order->Dispose();
    Disposable::Dispose();
}

}  // namespace qd
