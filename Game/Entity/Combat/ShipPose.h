#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

class CombatShipController;
class IsoCartXForms;
class ShipParams;

// The position and rotation of a ship's model. The ship turns to its controller's heading and leans over in turns. When
// it is lost, it drifts and rolls. This class also calculates the thrust of its engines.
class ShipPose {
public:
    void Update(const CombatShipController& ship, const ShipParams& look, const IsoCartXForms& iso, float dt);
    void Die(const CombatShipController& ship, const ShipParams& look, const IsoCartXForms& iso);
    void Jump();  // the ship escapes from the battle

    Quaternion Rotation() const;
    const Vector2& Ahead() const { return mAhead; }  // on the display; a unit vector
    const Vector2& Drift() const { return mDrift; }  // how far the ship has moved since it was lost or began to escape
    float Thrust() const { return mThrust; }         // from 0 to 1
    float Darkening() const { return mDarkening; }   // from 0 to 1, for wrecks
    bool IsGone() const { return (mIsDying || mIsJumping) && mTimeLeft <= 0; }
private:
    float mDegrees = 0, mRoll = 0, mRollTarget = 0;
    Vector2 mAhead{1, 0};
    float mThrust = 0;
    bool mIsFirst = true, mIsDying = false, mIsJumping = false;
    float mTimeLeft = 0, mDarkening = 0;
    Vector2 mDriftSpeed{0}, mDrift{0};
};

}  // namespace qd
