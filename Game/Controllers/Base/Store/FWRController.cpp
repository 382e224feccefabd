#include "Game/Controllers/Base/Store/FWRController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

const LineTable<FWRController> FWRController::EVENTS(
    {
        {decltype(EVENTS)::On<&FWRController::Dispose>("d")},
        {decltype(EVENTS)::On<&FWRController::ResponseOnOpen>("fwr")},        // the player can take gifts now
        {decltype(EVENTS)::On<&FWRController::ResponseOnTimer>("fwrt")},      // the time until the next gift
        {decltype(EVENTS)::On<&FWRController::ResponseOnDone>("fwrd")},       // there will be no more gifts
        {decltype(EVENTS)::On<&FWRController::ResponseOnCollected>("fwrc")},  // the player has taken a gift
    },
    2);

FWRController::FWRController() : mPendingOrder(New<PendingOrder>()) {}

void FWRController::Init() {
    BaseObjectController::Init();
    Context::Root().SetItem("dialog.gifts.isTaking", 0);
    mTimer.Stop();
}

void FWRController::Dispose() {
    if (IsDisposed()) return;
    mPendingOrder->Dispose();
    if (mTimer.IsRunning()) OnTimerCompleted();
    BaseObjectController::Dispose();
}

void FWRController::OnPropertySet(std::string_view name, const Value& value) {
    if (name == "focus") Node().SetItem("focusData", ">/" + FullContextStr() + ".reward." + ToText(value));
    BaseObjectController::OnPropertySet(name, value);
    // Some servers don't confirm that a gift was taken, but only send the gift's new state.
    if (name.ends_with(".state") && mPendingOrder->IsWaiting() && !IsAnyWaiting(mFirstAsked, mLastAsked))
        mPendingOrder->End();
}

FWRController::RewardState FWRController::StateOf(int day) const {
    return static_cast<RewardState>(Node().GetValueOrElse("reward." + std::to_string(day) + ".state", 1));
}

bool FWRController::IsCollectionComplete() const {
    for (int day = 0; day < Days(); ++day)
        if (StateOf(day) == RewardState::WAITING_FOR_COLLECTION || StateOf(day) == RewardState::NEXT) return false;
    return true;
}

bool FWRController::IsAnyWaiting(int first, int last) const {
    for (int day = first; day <= last; ++day)
        if (StateOf(day) == RewardState::WAITING_FOR_COLLECTION) return true;
    return false;
}

bool FWRController::Ask(int first, int last) {
    if (!mPendingOrder->Begin(Id(), Call::Make<&FWRController::OnWaited>(this))) return false;
    mFirstAsked = first;
    mLastAsked = last;
    Context::Root().SetItem("dialog.gifts.isTaking", 1);
    if (first == last) Comms()->MarkRead(Id(), ToText(first));
    else Comms()->MarkReadMinMax(Id(), ToText(first), ToText(last));
    return true;
}

void FWRController::OnWaited() {
    Context::Root().SetItem("dialog.gifts.isTaking", 0);
    const Ref<BaseController> base = IsAnyWaiting() ? Controller() : nullptr;
    if (base) base->OnFWROpen.Raise(*this, 0, false);
}

bool FWRController::CollectReward(int day) { return Ask(day, day); }

void FWRController::CollectAll() {
    std::vector<int> waiting;
    for (int day = 0; day < Days(); ++day)
        if (StateOf(day) == RewardState::WAITING_FOR_COLLECTION) waiting.push_back(day);
    if (!waiting.empty()) (void)Ask(waiting.front(), waiting.back());
}

void FWRController::ResponseOnOpen(LineSubject, float time, std::optional<std::string_view> mustCollect) {
    PendingFWRRequest = true;
    if (const Ref<BaseController> base = Controller()) base->OnFWROpen.Raise(*this, time, mustCollect == "1");
}

void FWRController::ResponseOnTimer(LineSubject, float seconds) {
    mTimer.Start(seconds, 0, Call::Make<&FWRController::OnTimerCompleted>(this));
    if (const Ref<BaseController> base = Controller()) base->OnFWRTimerUpdated.Raise(*this);
}

void FWRController::OnTimerCompleted() {
    if (const Ref<BaseController> base = Controller()) base->OnFWRTimerCompleted.Raise(*this);
}

void FWRController::ResponseOnDone() {
    mMarkForDispose = true;
    ResponseOnCollected();
}

void FWRController::ResponseOnCollected() {
    mPendingOrder->End();
    if (mMarkForDispose && IsCollectionComplete()) Dispose();
}

}  // namespace qd
