#include "Game/Controllers/Meta/Fleets/ShipTransfers.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/Event/AnswerTimeout.h"

namespace qd {

Ref<BaseFleetController> ShipTransfers::FleetOf(const BaseShipController& ship) {
    return ship.IsInFleet() ? FindInBase<BaseFleetController>(ToText(ship.Fleet())) : nullptr;
}

int ShipTransfers::SlotOf(const BaseFleetController& fleet, const BaseShipController& ship) {
    for (const auto& [slot, one] : fleet.GetFleetShips())
        if (one.Get() == &ship) return slot;
    return -1;
}

bool ShipTransfers::IsTaken(const BaseFleetController& fleet, int slot) {
    const auto ships = fleet.GetFleetShips();
    const auto found = ships.find(slot);
    return found != ships.end() && found->second->IsAvailableShip();
}

bool ShipTransfers::CanChange(const BaseFleetController* fleet) {
    using enum FleetStatus;
    constexpr std::array NEVER{GONE, AWAY, DOCKING, FIGHTING, IN_REPAIR};
    return std::ranges::find(NEVER, StatusNow(fleet)) == NEVER.end();
}

bool ShipTransfers::CanMove(const BaseShipController* ship) {
    if (!IsAlive(ship) || !ship->IsAvailableShip() || ship->IsInFactory()) return false;
    const Ref<BaseFleetController> fleet = FleetOf(*ship);
    return !fleet || CanChange(fleet.Get());
}

// ---- Orders ----

bool ShipTransfers::Put(const BaseShipController& ship, const BaseFleetController& fleet, int slot) {
    if (IsAwaited() || IsDisposed() || !CanMove(&ship) || !CanChange(&fleet) || slot < 0
        || slot >= BaseFleetController::MAX_SHIPS)
        return false;
    const auto ships = fleet.GetFleetShips();
    const auto found = ships.find(slot);
    const Ref<BaseShipController> other = found == ships.end() || !found->second->IsAvailableShip() ? nullptr
                                                                                                    : found->second;
    if (other.Get() == &ship || (other && !CanMove(other.Get()))) return false;
    if (IsUnderWay()) End(false);
    const Ref<BaseFleetController> home = FleetOf(ship);
    const int from = home ? SlotOf(*home, ship) : -1;
    mOldSlots.clear();
    if (from >= 0) mSteps.push_back({home->Id(), {}, from});
    mSteps.push_back({fleet.Id(), ship.Id(), slot});
    if (from >= 0 && other) {
        mSteps.push_back({home->Id(), other->Id(), from});
        mOldSlots.push_back({fleet.Id(), other->Id(), slot});
    }
    if (from >= 0) mOldSlots.push_back({home->Id(), ship.Id(), from});
    Begin();
    return true;
}

bool ShipTransfers::TakeOut(const BaseShipController& ship) {
    const Ref<BaseFleetController> fleet = FleetOf(ship);
    const int slot = fleet ? SlotOf(*fleet, ship) : -1;
    if (IsAwaited() || IsDisposed() || slot < 0 || !CanMove(&ship)) return false;
    if (IsUnderWay()) End(false);
    mOldSlots.clear();
    mSteps.push_back({fleet->Id(), {}, slot});
    Begin();
    return true;
}

bool ShipTransfers::IsChanging(std::string_view fleetId, int slot) const {
    return std::ranges::any_of(mSteps, [&](const Step& step) { return step.Fleet == fleetId && step.Slot == slot; });
}

void ShipTransfers::Begin() {
    mIsRefused = false;
    doors::RootView::Base()->OnFleetConfigurationChanged.Add<&ShipTransfers::OnFleetChanged>(this);
    doors::RootView::OnActionDenied.Add<&ShipTransfers::OnDenied>(this);
    doors::RootView::OnFullBaseDataLoaded.Add<&ShipTransfers::OnNewSession>(this);
    Order();
}

// Sends the next order. To take a ship out of its slot, the order puts the placeholder `nobody` there instead.
void ShipTransfers::Order() {
    // `Wait` replaces the timer, which may have the last reference to this object
    const Ref<ShipTransfers> self = this;
    const Ref<BaseObjectController> yard = MainInBase(BaseNames::TAG_REPAIRYARD);
    const Ref<BaseObjectController> nobody = MainInBase(BaseNames::TAG_EMPTYHULL);
    const Ref<BaseFleetController> fleet = FindInBase<BaseFleetController>(mSteps.front().Fleet);
    if (!yard || !nobody || !fleet) return End(false);
    Step& step = mSteps.front();
    if (step.Ship.empty()) step.Ship = nobody->Id();
    Wait(PendingOrder::TIMEOUT);
    fleet->AddShipToFleet(yard->Id(), step.Slot, step.Ship);
}

void ShipTransfers::Wait(double seconds) {
    mTimer = New<AnswerTimeout>(Call::Make<&ShipTransfers::OnTimeout>(this), seconds);
}

// ---- Answers ----

void ShipTransfers::OnFleetChanged() {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!IsUnderWay() || !base) return;
    const Ref<BaseFleetController> fleet = base->FindObj<BaseFleetController>(mSteps.front().Fleet);
    if (!fleet) return End(false);
    const auto ships = fleet->GetFleetShips();
    const auto found = ships.find(mSteps.front().Slot);
    // the ship isn't in its new slot yet, so something else in the fleet has changed
    if (found == ships.end() || found->second->Id() != mSteps.front().Ship) return;
    mSteps.pop_front();
    HideNoAnswer();
    if (mSteps.empty()) End(!mIsRefused);
    else Order();
}

void ShipTransfers::OnDenied(std::string_view id, std::string_view /*reason*/) {
    const Ref<BaseObjectController> yard = MainInBase(BaseNames::TAG_REPAIRYARD);
    if (!IsUnderWay() || !yard || yard->Id() != id) return;
    HideNoAnswer();
    if (!ReturnToOldSlots()) End(false);
}

// Moves the ships back to their old slots after the server has refused a step. Returns false if nothing is moved back.
bool ShipTransfers::ReturnToOldSlots() {
    std::deque<Step> oldSlots = std::exchange(mOldSlots, {});
    // The ships move one after the other. Those after the refused ship haven't moved yet, so they needn't return.
    while (!oldSlots.empty() && oldSlots.front().Ship != mSteps.front().Ship) oldSlots.pop_front();
    for (const Step& home : oldSlots) {
        const Ref<BaseFleetController> fleet = FindInBase<BaseFleetController>(home.Fleet);
        if (!fleet || !CanChange(fleet.Get())) return false;
        const Ref<BaseShipController> last = FindInBase<BaseShipController>(oldSlots.back().Ship);
        const bool isLeft = last && SlotOf(*fleet, *last) == home.Slot;
        if (IsTaken(*fleet, home.Slot) && !isLeft) return false;
    }
    if (oldSlots.empty()) return false;
    mIsRefused = true;
    mSteps = std::move(oldSlots);
    Order();
    return true;
}

// Called when the server hasn't answered in time. Tells the player, and waits a little longer. If there is still no
// answer, gives up.
void ShipTransfers::OnTimeout() {
    if (std::exchange(mIsNoAnswerShown, true)) return End(false);
    Wait(PendingOrder::MAX_WAIT - PendingOrder::TIMEOUT);
    if (doors::RootView::BaseComms()) PendingOrder::ShowNoAnswer();
    OnNoAnswerShown.Raise();
}

void ShipTransfers::HideNoAnswer() {
    if (std::exchange(mIsNoAnswerShown, false)) PendingOrder::HideNoAnswer();
}

void ShipTransfers::End(bool isDone) {
    mIsNoAnswerShown = false;
    mSteps.clear();
    mTimer = nullptr;
    doors::RootView::OnActionDenied.Remove<&ShipTransfers::OnDenied>(this);
    doors::RootView::OnFullBaseDataLoaded.Remove<&ShipTransfers::OnNewSession>(this);
    if (const Ref<BaseController> base = doors::RootView::Base())
        base->OnFleetConfigurationChanged.Remove<&ShipTransfers::OnFleetChanged>(this);
    OnEnded.Raise(isDone);
    if (mIsInBackground) Dispose();
}

void ShipTransfers::FinishInBackground() {
    mIsInBackground = true;
    if (!IsUnderWay()) Dispose();
}

void ShipTransfers::Dispose() {
    mSteps.clear();
    Disposable::Dispose();
}

}  // namespace qd
