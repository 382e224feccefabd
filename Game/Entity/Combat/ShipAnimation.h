#pragma once
#include "Game/Data/ShipParams.h"

namespace qd {

class CombatShipController;
class GfxDisplay3D;

// What a ship's model does by itself, if it has animations: it opens while somebody to fight is near, while it flies,
// or while it makes another ship, and closes after that.
class ShipAnimation {
public:
    explicit ShipAnimation(const ShipParams::AnimParams& look) : mLook(look) {}
    void OpenFor(float seconds) { mTimeLeft = mDuration = seconds; }  // it makes another ship
    // Once a frame. Answers which group of effects to begin with an animation, "activate" or "deactivate", or none.
    std::string_view Update(GfxDisplay3D& model, const CombatShipController& ship, float thrust, float dt);
private:
    bool HasTarget(const CombatShipController& ship) const;
    const ShipParams::AnimParams& mLook;
    float mTimeLeft = 0, mDuration = 0;  // of the last ship that it has made; seconds
    float mDelay = 0, mSpeed = 1;
    bool mIsTargetNear = false, mShallOpen = false, mIsOpen = false;
};

}  // namespace qd
