#include "Game/Controllers/Base/BlitzController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static constexpr char LOOT[] = "loot.item", BLITZED[] = "blitzed.item", INTEL[] = "intel.item",
                      EVENT_DATA[] = "eventData.events";
const PropertyTable<BlitzController> BlitzController::PROPERTIES{
    {decltype(PROPERTIES)::On<&BlitzController::ResponseOnRemaining>("remaining")},
    {decltype(PROPERTIES)::On<&BlitzController::ResponseOnBattle>("battleId")},
    {decltype(PROPERTIES)::On<&BlitzController::ResponseOnCount<LOOT>>("loot.count")},
    {decltype(PROPERTIES)::On<&BlitzController::ResponseOnCount<BLITZED>>("blitzed.count")},
    {decltype(PROPERTIES)::On<&BlitzController::ResponseOnCount<INTEL>>("intel.count")},
    {decltype(PROPERTIES)::On<&BlitzController::ResponseOnCount<EVENT_DATA>>("eventData.count")},
    {decltype(PROPERTIES)::On<&BlitzController::ResponseOnHits>("hits")},
    {decltype(PROPERTIES)::On<&BlitzController::WritePrices>("cost")},
    {decltype(PROPERTIES)::On<&BlitzController::WritePrices>("repairCost")},
    {decltype(PROPERTIES)::On<&BlitzController::WritePrices>("maxCost")},
    {decltype(PROPERTIES)::On<&BlitzController::WritePrices>("multiple.count")},
};

void BlitzController::Init() {
    BaseObjectController::Init();
    doors::RootView::OnBaseChanged.Add<&BlitzController::TellResult>(this);
}

void BlitzController::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    if (!IsDisposed()) PROPERTIES.Dispatch(*this, name, value);
}

// Writes what it costs to attack the beaten enemy again. Without a price from the server, it is the cost of the fleet's
// repair, up to a limit.
void BlitzController::WritePrices() {
    const float repair = Node().GetValueOrElse("repairCost", -1.f),
                most = Node().GetValueOrElse("maxCost", std::numeric_limits<float>::max());
    const int price = Node().GetValueOrElse("cost", static_cast<int>(std::ceil(std::min(repair, most))));
    // A price below 0 isn't known yet. Dialogs would show it as a free attack.
    if (price < 0) return;
    const float saved = repair - static_cast<float>(price);
    Write({{"price", price}, {"multiple.price", price * Node().GetValueOrElse("multiple.count", 1)},
        {"repairDiscount", saved > 0 ? static_cast<int>(saved * 100 / repair) : 0}});
}

void BlitzController::ResponseOnRemaining(int seconds) {
    constexpr int DEFAULT_SECONDS = 300;
    const int duration = Node().GetValueOrElse("duration", DEFAULT_SECONDS);
    log.Info(seconds < 1 ? "Stop" : "Start", ": remaining=", seconds, ", duration=", duration);
    mCurrentTimer.End();
    if (duration < 1 || seconds < 1) {
        mServerDone = true;
        TellResult();
        OnServerCompleted.Raise();
        return Dispose();
    }
    mCurrentTimer.Start(duration, static_cast<double>(duration - seconds) / duration,
        Call::Make<&BlitzController::OnTimerComplete>(this));
    Announce(AnnounceAfter::BATTLE);
}

void BlitzController::Announce(AnnounceAfter what) {
    doors::DialogScheduler::Schedule(
        {.Id = "blitz", .What = ScheduledDialog::Kind::RESULT, .Open = Call::Make<&BlitzController::Show>(this, what)});
}

void BlitzController::Show(AnnounceAfter what) const {
    if (RemainingTime() > 0) OpenDialog<InstantVictoryInitData>(Id(), what == AnnounceAfter::EARLIER_ATTACK);
}

bool BlitzController::OnBuy(bool isMultiple) {
    if (IsDisposed() || mServerDone) return false;
    Comms()->BuyBlitz(Id(), isMultiple ? 1 : 0);
    return true;
}

// Called when a bought attack is over. `TellResult` reports the result once the items that the player has won have
// arrived.
void BlitzController::ResponseOnHits(int hits) { mHasResult |= hits >= 0; }

void BlitzController::TellResult() {
    if (!std::exchange(mHasResult, false)) return;
    OnGetBuyResult.Raise();
    const Ref<Call> tell = std::exchange(mOnLateResult, nullptr);
    if (!tell) return;
    tell->Process();
    if (mIsEnding || RemainingTime() <= 0) OnClose();
    // The dialog was closed before the result came. It opens again, since the player may want to buy another attack.
    else Announce(AnnounceAfter::EARLIER_ATTACK);
}

// The time for buying attacks is over. If the result of a bought attack hasn't come yet, this object waits for it.
void BlitzController::OnTimerComplete() {
    constexpr double ANSWER = 15;  // seconds; if the server hasn't sent the result by then, it has refused the attack
    OnTimerCompleted.Raise();
    mIsEnding = true;
    if (mOnLateResult) mCurrentTimer.Start(ANSWER, 0, Call::Make<&BlitzController::OnNoAnswer>(this));
}

void BlitzController::OnNoAnswer() {
    mOnLateResult = nullptr;
    OnClose();
}

void BlitzController::OnClose() {
    mIsEnding = true;
    if (IsDisposed() || mOnLateResult) return;
    if (!mServerDone) Comms()->ExitBlitz(Id());
    Dispose();
}

}  // namespace qd
