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

// Writes the price of a further attack. That is the price that the server has sent, or else the price of the fleet's
// repair, up to a limit.
void BlitzController::WritePrices() {
    const float repair = Node().GetValueOrElse("repairCost", -1.f),
                most = Node().GetValueOrElse("maxCost", std::numeric_limits<float>::max());
    const int price = Node().GetValueOrElse("cost", static_cast<int>(std::ceil(std::min(repair, most))));
    if (price < 0) return;  // neither value has come yet, and a price of 0 would look as if the attack were free
    const float saved = repair - static_cast<float>(price);
    Write({{"price", price}, {"multiple.price", price * Node().GetValueOrElse("multiple.count", 1)},
        {"repairDiscount", saved > 0 ? static_cast<int>(saved * 100 / repair) : 0}});
}

void BlitzController::ResponseOnRemaining(int seconds) {
    constexpr int USUAL = 300;
    const int duration = Node().GetValueOrElse("duration", USUAL);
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
    Announce(Follows::A_BATTLE);
}

void BlitzController::Announce(Follows what) {
    doors::DialogScheduler::Schedule(
        {.Id = "blitz", .What = ScheduledDialog::Kind::RESULT, .Open = Call::Make<&BlitzController::Show>(this, what)});
}

void BlitzController::Show(Follows what) const {
    if (RemainingTime() > 0) OpenDialog<BlitzInitData>(Id(), what == Follows::ANOTHER);
}

bool BlitzController::OnBuy(bool isMultiple) {
    if (IsDisposed() || mServerDone) return false;
    Comms()->BuyBlitz(Id(), isMultiple ? 1 : 0);
    return true;
}

// The server has sent the result of an attack. Later lines may say what the attack has brought, so only `TellResult`
// raises the event.
void BlitzController::ResponseOnHits(int hits) { mHasResult |= hits >= 0; }

void BlitzController::TellResult() {
    if (!std::exchange(mHasResult, false)) return;
    OnGetBuyResult.Raise();
    const Ref<Call> tell = std::exchange(mOnLateResult, nullptr);
    if (!tell) return;
    tell->Process();
    if (mHasEnough || RemainingTime() <= 0) OnClose();
    // the player closed the dialog to do something else, and may want further attacks
    else Announce(Follows::ANOTHER);
}

// When the time is over, the result of the last attack may still be on its way. If a dialog waits for that result, the
// blitz goes on until it comes.
void BlitzController::OnTimerComplete() {
    constexpr double ANSWER = 15;  // seconds; if no answer comes until then, the attack was refused
    OnTimerCompleted.Raise();
    mHasEnough = true;
    if (mOnLateResult) mCurrentTimer.Start(ANSWER, 0, Call::Make<&BlitzController::OnNoAnswer>(this));
}

void BlitzController::OnNoAnswer() {
    mOnLateResult = nullptr;
    OnClose();
}

void BlitzController::OnClose() {
    mHasEnough = true;
    if (IsDisposed() || mOnLateResult) return;
    if (!mServerDone) Comms()->ExitBlitz(Id());
    Dispose();
}

}  // namespace qd
