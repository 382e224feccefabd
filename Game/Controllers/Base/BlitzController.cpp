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

// Writes the price of a further attack: the one that the server has sent, or what the fleet's repair would cost, up to
// a limit.
void BlitzController::WritePrices() {
    const float repair = Node().GetValueOrElse("repairCost", -1.f),
                most = Node().GetValueOrElse("maxCost", std::numeric_limits<float>::max());
    const int price = Node().GetValueOrElse("cost", static_cast<int>(std::ceil(std::min(repair, most))));
    if (price < 0) return;  // neither value has come yet, and without them the price would read as free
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

// The result of an attack has come, also if it had no hits. What it has brought may come in later lines, so
// `TellResult` waits for those.
void BlitzController::ResponseOnHits(int hits) { mHasResult |= hits >= 0; }

void BlitzController::TellResult() {
    if (!std::exchange(mHasResult, false)) return;
    OnGetBuyResult.Raise();
    const Ref<Call> tell = std::exchange(mOnLateResult, nullptr);
    if (!tell) return;
    tell->Process();
    if (mHasEnough || RemainingTime() <= 0) OnClose();
    else Announce(Follows::ANOTHER);  // the player had closed the dialog for something else, and may go on
}

// The result of an attack that was bought in the last moment is still on its way.
void BlitzController::OnTimerComplete() {
    constexpr double ANSWER = 15;  // seconds; without an answer until then, the attack was refused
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
