#pragma once
#include "Game/Data/ShieldParams.h"
#include "Game/Visual/DamageVolume.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include <memory>

namespace qd {

class CombatShipController;
class FittedParts;
class ShipHull;
class ShipParams;

// Draws the state of a ship's hull: its damage, its shield, the light of shots and explosions nearby, and the light
// that passes over a highlighted ship.
class ShipShading {
public:
    explicit ShipShading(const ShipParams& look);
    // `place` is the hit's position on the display, and `onHull` its position relative to the ship's model.
    void AddHit(const Vector2& place, const Vector3& onHull);
    void Flash(float strength) { mFlash = std::max(mFlash, strength); }
    void SetHighlighted(bool value) { mIsHighlighted = value; }
    void Update(ShipHull& hull, CombatShipController& ship, float darkening, float dt);
private:
    void TakeColors(const FittedParts& fitted);
    // Returns the colour that is shown now. The ship changes smoothly from each colour in `colors` to the next.
    Color ColorOf(const std::vector<Color>& colors, const Color& usual) const;
    void TakeLight(ShipHull& hull) const;
    void ShowShield(ShipHull& hull, const CombatShipController& ship, float dt);
    std::unique_ptr<DamageVolume> mDamage;  // which parts of the ship look damaged; null: all of them
    void ShowPhase(ShipHull& hull, const CombatShipController& ship, float dt);
    float mFlash = 0, mHighlight = 0;
    bool mIsHighlighted = false;
    // The name of the hull's special look while a phase screen (a second shield) protects the ship, or while a prime
    // shift makes it stronger. Empty at other times.
    std::string_view mPhase;
    // `mPhasePart`: how visible the special look is, from 0 to 1. `mPhaseTime`: how far the animation of its pattern
    // is, from 0 to 1.
    float mPhasePart = 0, mPhaseTime = 0;
    // The last hit on the shield: its position on the hull, and its brightness, which decreases
    Vector4 mShieldHit{0};
    // `mShield`: how visible the shield is, from 0 to 1. `mShieldTime`: how far the animation of its pattern is, from 0
    // to 1.
    float mShield = 0, mShieldTime = 0;
    const RealtimeParameters<GlobalParams> mGlobal{GlobalParams::URL};
    // the colours of the shield and of the special look, which depend on the ship's parts
    std::vector<Color> mShieldColors, mPhaseColors;
    size_t mNumFitted = 0;
    float mColorIndex = 0;  // the index of the shown colour. Between whole numbers, two colours are mixed.
};

}  // namespace qd
