#pragma once
#include "Game/Controllers/Mirrored.h"
#include "Lib/Core/Math/InterpolatedValue.h"
#include "QDProto/Forward.h"
#include <memory>

namespace qd {

class CombatShipController;

// An ability that the player can start. In the data tree, its values are below the ship's "abilities.SLOT". Times are
// in seconds.
class ShipAbility {
public:
    enum Phase { INACTIVE, CHARGING, ACTIVE };
    ShipAbility(CombatShipController& ship, std::string_view slot, const comms::AbilityState& first, uint32_t due);

    const std::string SlotId;
    const bool IsHullAbility;
    bool Is(Phase phase) const { return mStatus.Get() == phase; }
    bool CanStart() const { return mNumCharges.Get() > 0 && Is(INACTIVE) && mTimer.Get() <= 0; }
    int NumCharges() const { return mNumCharges.Get(); }  // -1: the server hasn't sent the number
    float Timer() const { return mTimer.Get(); }
    float GetProgress() const { return mMaxTimer.Get() > 0 ? std::max(1 - Timer() / mMaxTimer.Get(), 0.f) : 0; }
    float GetRuntime() const { return mMaxTimer.Get() - Timer(); }

    void UpdateFrom(const comms::AbilityState& state, uint32_t due);
    void Update(uint32_t step);
private:
    void ShowTimer();
    Mirrored<int> mStatus, mNumCharges;
    Mirrored<float> mTimer, mMaxTimer;
    float mRealTimer = 0;
    InterpolatedValue mCountdown;
};

class ShipAbilities {
public:
    explicit ShipAbilities(CombatShipController& ship) : mShip(ship) {}
    bool HasAbility() const { return !mAbilities.empty(); }
    // The ability that the ship's button in the battle starts; null if the ship has no ability.
    const ShipAbility* First() const { return mAbilities.empty() ? nullptr : mAbilities.front().get(); }
    const ShipAbility* Find(std::string_view slot) const;
    // Start and end the charging of the first ability. Return false if the ship has no ability.
    bool StartAbilityCharge();
    bool EndAbilityCharge();

    void UpdateFrom(const comms::CombatEntityState& entity, uint32_t due);
    void Update(uint32_t step);
private:
    void Order(bool isActive);
    void TellParts();
    CombatShipController& mShip;
    std::vector<std::unique_ptr<ShipAbility>> mAbilities;
};

}  // namespace qd
