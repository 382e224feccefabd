/*
 * Keeps the abilities of a ship in step with the server and sends the player's orders to start or
 * end one. `UpdateFrom` creates an ability when its slot first appears, and `Update` runs the
 * timers down between messages. Both then pass the results to the fitted parts in the same slots.
 * Orders concern only the first ability in the list, and they change no state here: that happens
 * when the server's next values arrive.
 */
#include "Game/Controllers/Combat/Ships/ShipAbilities.h"
#include "Game/Comms/Combat/BattleSocketConnection.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "QDProto/BattleCommands.h"

namespace qd {

static std::string KeyOf(std::string_view slot, std::string_view key) {
    return fmt::format("abilities.{}.{}", slot, key);
}

ShipAbility::ShipAbility(
    CombatShipController& ship, std::string_view slot, const comms::AbilityState& first, uint32_t due)
    : SlotId(slot), IsHullAbility(first.isHullAbility), mStatus(ship, KeyOf(slot, "status")),
      mNumCharges(ship, KeyOf(slot, "numCharges"), -1), mTimer(ship, KeyOf(slot, "timer")),
      mMaxTimer(ship, KeyOf(slot, "maxTimer")), mCountdown(0, -1, static_cast<float>(due), 0) {
    const Ref<Context> node = ship.Node().Get("abilities." + SlotId);
    node->SetItem("slotId", SlotId);
    node->SetItem("status", 0);
    node->SetItem("numCharges", -1);
    node->SetItem("timer", 0.f);
    node->SetItem("maxTimer", 0.f);
    // An ability without a component name is linked to `EmptyHullComponent` instead.
    node->SetItem(
        "slotType", ">!/objects." + (first.componentName->empty() ? "EmptyHullComponent" : *first.componentName));
}

void ShipAbility::UpdateFrom(const comms::AbilityState& state, uint32_t due) {
    const bool hasChanged = state.status.Specified() && mStatus.Set(static_cast<int>(state.status));
    if (state.numCharges.Specified()) mNumCharges.Set(state.numCharges);
    if (state.maxTimer.Specified()) mMaxTimer.Set(state.maxTimer);
    if (state.timer.Specified()) {
        mRealTimer = state.timer;
        // A new status starts the countdown afresh from the server's value. With an unchanged
        // status, the running countdown is only brought into line with it.
        if (hasChanged) mCountdown.Init(mRealTimer, -1, static_cast<float>(due), 0);
        else mCountdown.SyncValue(mRealTimer, static_cast<float>(due));
    }
    ShowTimer();
}

void ShipAbility::Update(uint32_t step) {
    mCountdown.UpdateTime(static_cast<float>(step));
    ShowTimer();
}

void ShipAbility::ShowTimer() {
    // The shown time never exceeds the server's last value: with 5 from the server and 5.4 in the
    // countdown, it is 5. While the ability is active, the last shown time stays.
    if (!Is(ACTIVE)) mTimer.Set(std::min(mRealTimer, mCountdown.GetValue()));
}

// ---- All abilities of a ship ----

const ShipAbility* ShipAbilities::Find(std::string_view slot) const {
    const auto found = std::ranges::find(
        mAbilities, slot, [](const auto& ability) -> std::string_view { return ability->SlotId; });
    return found == mAbilities.end() ? nullptr : found->get();
}

void ShipAbilities::UpdateFrom(const comms::CombatEntityState& entity, uint32_t due) {
    for (const comms::AbilityState& state : entity.abilityStates) {
        if (!state.slotID.Specified()) continue;
        // An empty slot name is replaced by `XX`, which then serves for the search and for the
        // paths in the ship's node.
        const std::string_view slot = state.slotID->empty() ? std::string_view("XX") : state.slotID;
        // The cast is valid because this method isn't const and the abilities themselves aren't
        // either; `Find` only returns them as const.
        auto* ability = const_cast<ShipAbility*>(Find(slot));
        if (!ability) {
            // Each ability is allocated separately, so the pointer stays valid when the list
            // grows.
            ability = mAbilities.emplace_back(std::make_unique<ShipAbility>(mShip, slot, state, due)).get();
            // The first ability becomes the default for the view. It is also the one that `Order`
            // uses, as abilities are only added at the end.
            if (mAbilities.size() == 1)
                mShip.Write({{"hasAbility", 1},
                    {"defaultAbility", ">!/" + mShip.FullContextStr() + ".abilities." + ability->SlotId}});
        }
        ability->UpdateFrom(state, due);
    }
    TellParts();
}

void ShipAbilities::Update(uint32_t step) {
    for (const auto& ability : mAbilities) ability->Update(step);
    TellParts();
}

// Each item in the ship's slots shows how far its ability has charged.
void ShipAbilities::TellParts() {
    // Parts are matched by slot name, so an ability whose slot holds no part is passed over.
    for (const auto& ability : mAbilities)
        for (const auto& part : mShip.Fitted()->Components())
            if (part->SlotName() == ability->SlotId)
                part->SetAbility({.IsCharging = ability->Is(ShipAbility::CHARGING),
                    .IsActive = ability->Is(ShipAbility::ACTIVE),
                    .NumCharges = ability->NumCharges(),
                    .Progress = ability->GetProgress()});
}

// The result tells whether the ship has an ability, not whether an order was sent: if the ability
// can't start yet, this returns true and sends nothing.
bool ShipAbilities::StartAbilityCharge() {
    if (HasAbility() && mAbilities.front()->CanStart()) Order(true);
    return HasAbility();
}

bool ShipAbilities::EndAbilityCharge() {
    if (HasAbility()) Order(false);
    return HasAbility();
}

// The list must not be empty here, as `front` needs an element. Both callers ask `HasAbility`
// first.
void ShipAbilities::Order(bool isActive) {
    comms::client::Command command;
    BattleCommandExtentions::AddAbilityCommand(
        command, static_cast<int>(mShip.ServerIndex()), mAbilities.front()->SlotId, isActive);
    mShip.Comms()->SendCommand(command);
}

}  // namespace qd
