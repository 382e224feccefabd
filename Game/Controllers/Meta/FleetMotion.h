#pragma once
#include "Game/Utils/MapGeometry.h"

namespace qd {

// Calculates a fleet's position and direction at any time. The server describes each flight only once. If a later
// position from the server differs a little, the fleet flies there instead of jumping. Times are seconds of one clock.
// Angles are degrees, from 0 to below 360.
class FleetMotion {
public:
    static constexpr float TURN_SPEED = 240, DRIFT_SPEED = 5;  // degrees per second

    void PlaceAt(Vector2 place);
    void Stop(double now) { PlaceAt(PosAt(now)); }
    // Ends the flight at `place`. If the fleet is shown near `place`, it flies the short distance. Otherwise it appears
    // there at once.
    void Arrive(Vector2 place, double now);
    // Starts a flight. On a planet's map, the fleet flies round the planet on the shorter side. `progress` is the part
    // of the way that is already behind the fleet, from 0 to 1.
    void Fly(const MapGeometry& geometry, Vector2 from, Vector2 to, double progress, double seconds, double now);
    Vector2 PosAt(double now) const;
    Vector2 End() const { return mGeometry.Wrapped(mTo); }
    bool IsOver(double now) const { return now >= mEnd && now >= mLagEnd; }

    void Face(float degrees) { Turn(degrees, degrees, 0); }  // without a visible turn
    // The fleet turns gradually. Only a new fleet has the direction at once.
    void TurnTo(float degrees, double now) { Turn(mIsPlaced ? FacingAt(now) : degrees, degrees, now); }
    void DriftForever(double now);  // a destroyed fleet turns slowly for ever
    bool IsDrifting() const { return mIsDrifting; }
    float FacingAt(double now) const;
    bool IsStill(double now) const {
        return IsOver(now) && !mIsDrifting && now >= mTurnStart + static_cast<double>(std::abs(mTurn) / TURN_SPEED);
    }
private:
    // A fleet that is shown slightly off its course returns to the course within this number of seconds.
    static constexpr double CATCH_UP = 0.5;
    Vector2 PosOnCourse(double now) const;
    void CatchUp(Vector2 shown, float speed, double now, double end);
    float Speed() const { return mEnd > mStart ? glm::length(mWay) / static_cast<float>(mEnd - mStart) : 0; }
    void Turn(float from, float to, double now);

    MapGeometry mGeometry;
    // `mTo` is where the flight ends, and `mWay` the way there. `mLag` is the distance from the fleet's real position
    // to the shown one. It shrinks to 0 until `mLagEnd`.
    Vector2 mTo{}, mWay{}, mLag{};
    double mStart = 0, mEnd = 0, mLagStart = 0, mLagEnd = 0, mTurnStart = 0;
    float mFacing = 0, mTurn = 0;  // the angle before the turn, and the size of the turn
    bool mIsPlaced = false, mIsDrifting = false;
};

}  // namespace qd
