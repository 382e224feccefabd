#pragma once
#include "Game/Data/ShieldParams.h"
#include "Game/Visual/DamageVolume.h"
#include <memory>

namespace qd {

class CombatShipController;
class ShipHull;
class ShipParams;

// What a ship's hull shows: where it is burnt, its shield while that is up, the light of what happens around it, and the light that passes over it
// when something concerns it.
class ShipLook {
public:
    explicit ShipLook(const ShipParams& look);
    void AddHit(const Vector2& place);                  // on the display
    void Flash(float strength) { mFlash = std::max(mFlash, strength); }
    void Update(ShipHull& hull, const CombatShipController& ship, float darkening, float dt);
private:
    void ShowShield(ShipHull& hull, const CombatShipController& ship, float dt);
    std::unique_ptr<DamageVolume> mDamage;              // none: it is burnt all over
    float mFlash = 0;
    float mShield = 0, mShieldTime = 0;                 // how much of it is seen, from 0 to 1
};

}  // namespace qd
