#pragma once
#include "Game/Data/ShipParams.h"

namespace qd {

class CombatShipController;
class GfxDisplay3D;

// Opens and closes a ship's model, if it has animations for that: the model is open while a target is near, while the
// ship flies, or while it makes another ship.
class ShipUnfoldAnimation {
public:
    explicit ShipUnfoldAnimation(const ShipParams::AnimParams& look) : mLook(look) {}
    // opens the model while the ship makes another one
    void OpenFor(float seconds) { mTimeLeft = mDuration = seconds; }
    // Call this once a frame. It returns "activate" or "deactivate" if the animation of this name begins now, and
    // otherwise nothing. The caller then starts the visual effects of the same name.
    std::string_view Update(GfxDisplay3D& model, const CombatShipController& ship, float thrust, float dt);
private:
    bool HasTarget(const CombatShipController& ship) const;
    const ShipParams::AnimParams& mLook;
    // for making another ship: the seconds that are left, and the seconds that it takes in all
    float mTimeLeft = 0, mDuration = 0;
    float mDelay = 0, mSpeed = 1;
    bool mIsTargetNear = false, mShallOpen = false, mIsOpen = false;
};

}  // namespace qd
