#include "Game/Controllers/Meta/FleetMotion.h"
#include <algorithm>

namespace qd {

// ---- Position ----

Vector2 FleetMotion::PosOnCourse(double now) const {
    return now >= mEnd ? mTo : mTo - mWay * static_cast<float>((mEnd - std::max(now, mStart)) / (mEnd - mStart));
}

Vector2 FleetMotion::PosAt(double now) const {
    const Vector2 place = PosOnCourse(now);
    return mGeometry.Wrapped(
        now >= mLagEnd ? place : place + mLag * static_cast<float>((mLagEnd - now) / (mLagEnd - mLagStart)));
}

// Call it when the server has sent a position. If the fleet is shown slightly behind or ahead, it reaches the right
// place smoothly. If the difference is more than a second's flight, the server has moved the fleet elsewhere, and the
// fleet is shown there at once.
void FleetMotion::CatchUp(Vector2 shown, float speed, double now, double end) {
    mLag = mGeometry.ShortestWay(PosOnCourse(now), shown);
    mLagStart = now;
    mLagEnd = std::exchange(mIsPlaced, true) && glm::length(mLag) <= speed && mLag != Vector2() ? end : now;
}

void FleetMotion::PlaceAt(Vector2 place) {
    mTo = place;
    mWay = {};
    mStart = mEnd = mLagEnd = 0;
    mIsPlaced = true;
}

void FleetMotion::Arrive(Vector2 place, double now) {
    const Vector2 shown = PosAt(now);
    const float speed = Speed();
    mTo = place;
    mStart = mEnd = now;
    CatchUp(shown, speed, now, now + CATCH_UP);
}

void FleetMotion::Fly(
    const MapGeometry& geometry, Vector2 from, Vector2 to, double progress, double seconds, double now) {
    const Vector2 shown = PosAt(now);
    mGeometry = geometry;
    mWay = geometry.ShortestWay(from, to);
    mTo = from + mWay;
    mStart = now - std::clamp(progress, 0.0, 1.0) * std::max(seconds, 0.0);
    mEnd = mStart + std::max(seconds, 0.0);
    if (mWay != Vector2()) TurnTo(glm::degrees(std::atan2(mWay.y, mWay.x)), now);
    CatchUp(shown, Speed(), now, std::min(now + CATCH_UP, mEnd));
}

// ---- Heading ----

static float AsHeading(double degrees) {
    const double rest = std::fmod(degrees, 360);
    const auto heading = static_cast<float>(rest < 0 ? rest + 360 : rest);
    return heading < 360 ? heading : 0;
}

void FleetMotion::Turn(float from, float to, double now) {
    mFacing = from;
    mTurn = std::remainder(to - from, 360.f);
    mTurnStart = now;
    mIsDrifting = false;
}

void FleetMotion::DriftForever(double now) {
    Turn(FacingAt(now), FacingAt(now), now);
    mIsDrifting = true;
}

float FleetMotion::FacingAt(double now) const {
    const double seconds = std::max(0.0, now - mTurnStart);
    if (mIsDrifting) return AsHeading(mFacing + seconds * DRIFT_SPEED);
    return AsHeading(
        mFacing + std::copysign(std::min(seconds * TURN_SPEED, std::abs(static_cast<double>(mTurn))), mTurn));
}

}  // namespace qd
