#pragma once
#include "Game/Data/ShieldParams.h"
#include "Game/Visual/DamageVolume.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include <memory>

namespace qd {

class CombatShipController;
class Fittings;
class ShipHull;
class ShipParams;

// What a ship's hull shows: where it is burnt, its shield while that is up, the light of what happens around it, and
// the light that passes over a highlighted ship.
class ShipLook {
public:
    explicit ShipLook(const ShipParams& look);
    void AddHit(const Vector2& place, const Vector3& onHull);  // on the display, and in the ship's space
    void Flash(float strength) { mFlash = std::max(mFlash, strength); }
    void SetHighlighted(bool value) { mIsHighlighted = value; }
    void Update(ShipHull& hull, CombatShipController& ship, float darkening, float dt);
private:
    void TakeColors(const Fittings& fitted);
    Color ColorOf(const std::vector<Color>& colors, const Color& usual) const;  // fades from one to the next
    void TakeLight(ShipHull& hull) const;
    void ShowShield(ShipHull& hull, const CombatShipController& ship, float dt);
    std::unique_ptr<DamageVolume> mDamage;  // null: the model has no zones, and burns all over
    void ShowPhase(ShipHull& hull, const CombatShipController& ship, float dt);
    float mFlash = 0, mHighlight = 0;
    bool mIsHighlighted = false;
    std::string_view mPhase;               // the look of its present phase; empty: the usual one
    float mPhasePart = 0, mPhaseTime = 0;  // how far it has slipped into it
    Vector4 mShieldHit{0};                 // the last one, fading
    float mShield = 0, mShieldTime = 0;    // how much of it is seen, from 0 to 1
    const RealtimeParameters<GlobalParams> mGlobal{GlobalParams::URL};
    std::vector<Color> mShieldColors, mPhaseColors;  // of what it has fitted
    size_t mNumFitted = 0;
    float mTurn = 0;  // which colour is shown; between whole numbers two are mixed
};

}  // namespace qd
