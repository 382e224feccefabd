#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

class CombatShipController;
class IsoCartXForms;
class ShipParams;

// How a ship lies in space: it faces where its controller says, banks into its turns, and drifts and rolls once it is
// lost. Also how hard its engines work.
class ShipPose {
public:
    void Update(const CombatShipController& ship, const ShipParams& look, const IsoCartXForms& iso, float dt);
    void Die(const CombatShipController& ship, const ShipParams& look, const IsoCartXForms& iso);
    void Jump();  // out of the battle

    Quaternion Rotation() const;                                                // of its model
    const Vector2& Ahead() const { return mAhead; }                             // on the display; a unit vector
    const Vector2& Drift() const { return mDrift; }                             // from where it died or jumped
    float Thrust() const { return mThrust; }                                    // from 0 to 1
    float Darkening() const { return mDarkening; }                              // the same
    bool IsGone() const { return (mIsDying || mIsJumping) && mTimeLeft <= 0; }  // nothing is left to be seen
private:
    float mDegrees = 0, mRoll = 0, mRollTarget = 0;
    Vector2 mAhead{1, 0};
    float mThrust = 0;
    bool mIsFirst = true, mIsDying = false, mIsJumping = false;
    float mTimeLeft = 0, mDarkening = 0;
    Vector2 mDriftSpeed{0}, mDrift{0};
};

}  // namespace qd
