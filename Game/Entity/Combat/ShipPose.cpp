#include "Game/Entity/Combat/ShipPose.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Data/ShipParams.h"
#include "Game/Visual/ShipHull.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Platform/Base/Random.h"

namespace qd {

static constexpr float FRAME = 1.0f / 60, FLIGHT = 0.35f;  // seconds

void ShipPose::Update(const CombatShipController& ship, const ShipParams& look, const IsoCartXForms& iso, float dt) {
    if (dt <= 0 && !mIsFirst) return;
    if (mIsJumping) {
        constexpr float SUDDEN = 9000;  // the ship's acceleration while it escapes, in units per second squared
        mTimeLeft -= dt;
        const float flown = std::max(FLIGHT - mTimeLeft, 0.f);
        mDrift = mAhead * (SUDDEN / 2 * flown * flown);
    } else if (mIsDying) {
        mTimeLeft -= dt;
        mDrift += mDriftSpeed * dt;
        mDarkening = look.Death.ExtraLifeTime > 0
            ? std::abs(look.Death.Darkening) * std::clamp(1 - mTimeLeft / look.Death.ExtraLifeTime, 0.f, 1.f)
            : 1;
    } else {
        // A ship that turns `FULL_TURN` degrees per second leans over as far as it can. Below the speed `SLOWEST`, it
        // leans over less.
        constexpr float FULL_TURN = 40, SLOWEST = 2, ON_THE_SPOT = 0.2f;
        // on the display, the server's x axis points to the upper right, at 45 degrees
        const float degrees = 45 - ship.Direction();
        const float turn = std::exchange(mIsFirst, false) ? 0 : std::remainder(degrees - mDegrees, 360.f) / dt;
        mDegrees = degrees;
        mAhead = Normalized(iso.serverToIsoCoords(ship.Rotation()));
        const Vector2 way = iso.serverToIsoCoords(ship.Velocity());
        float forward = 0;
        if (ship.Warp.IsFlying()) forward = 1;
        else if (length(ship.Velocity()) >= SLOWEST) forward = std::clamp(dot(Normalized(way), mAhead), 0.f, 1.f);
        mRollTarget = look.RollRange * std::clamp(turn / FULL_TURN, -1.f, 1.f) * std::max(forward, ON_THE_SPOT);
        mThrust += (forward - mThrust) * std::min(2 * dt, 1.f);
    }
    mRoll += (mRollTarget - mRoll) * (1 - std::pow(1 - std::clamp(look.RollSpeed, 0.f, 1.f), dt / FRAME));
}

void ShipPose::Die(const CombatShipController& ship, const ShipParams& look, const IsoCartXForms& iso) {
    mIsDying = true;
    mTimeLeft = look.Death.ExtraLifeTime;
    mDriftSpeed = iso.serverToIsoCoords(ship.Velocity());
    mRollTarget = Random::Shared().Range(-look.Death.RollRange, look.Death.RollRange);
    mThrust = 0;
}

void ShipPose::Jump() {
    constexpr float GATHERS = 0.7f;
    mIsJumping = true;
    mTimeLeft = GATHERS + FLIGHT;
    mThrust = 1;
}

Quaternion ShipPose::Rotation() const { return ShipHull::RotationFor(mDegrees) * FromEuler({0, mRoll, 0}); }

}  // namespace qd
