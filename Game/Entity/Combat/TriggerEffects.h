#pragma once
#include "Game/Controllers/Combat/Ships/ShipTriggeredEffects.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"
#include <map>

namespace qd {

class CombatComponentController;
class CombatShipController;

// Shows visual effects around a ship while a component, a weapon or the prime shift (a charge that grows while the ship
// fights) makes it stronger.
class TriggerEffects : public Disposable {
public:
    explicit TriggerEffects(CombatShipController& ship);
    void Dispose() override;
    void Update(const Vector2& place, float scale);
private:
    void OnTrigger(const ShipTriggeredEffects::ConditionalTriggerEffect& effect);
    void OnEquip(CombatComponentController& component);
    void OnConditionalWeapon(std::string_view effect, float seconds);
    void ShowPrimeShift(bool isOn);
    void Begin(std::string_view key, std::string_view effect);
    void End(std::string_view key);
    CombatShipController& mShip;
    std::map<std::string, FxHandle, std::less<>> mEffects;
    double mWeaponEnds = 0;  // game time in seconds
    bool mIsShifted = false;
};

}  // namespace qd
