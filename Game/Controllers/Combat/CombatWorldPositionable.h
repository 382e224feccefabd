#pragma once
#include "Game/Controllers/Combat/CombatObjectController.h"

namespace qd {

// An object that moves freely, such as a ship. The server says where the object will be at a later time of the battle,
// and each frame moves it so that it arrives in time. Positions are in the server's units, and angles in radians,
// except `Direction`: degrees from 0 to below 360.
class CombatWorldPositionable : public CombatObjectController {
public:
    const Vector2& Position() const { return mPosition; }
    void SetPosition(const Vector2& position);
    const Vector2& Rotation() const { return mRotation; }  // a unit vector
    float CurrRot() const { return mCurrRot; }
    float Direction() const { return mDirection; }
    const Vector2& InitPosition() const { return mInitPos; }
    Vector2 MovementVector() const { return mTarget.Position - mPosition; }

    void SnapToInterpolationTarget();

    Event<const Vector2&> OnPositionUpdated;
protected:
    struct Target {
        Vector2 Position{0};
        float Rotation = 0;
        // The battle's times at which the object reaches `Position` and `Rotation`.
        uint32_t PositionTime = 0, RotationTime = 0;
    };
    void Place(const Vector2& position, float rotation);  // sets the first position and rotation, without moving there
    void Interpolate(const BattleFrame& frame);
    void Face(float rotation);
    Target mTarget;
private:
    void SetRotation(const Vector2& rotation);
    Vector2 mPosition{0}, mRotation{0}, mInitPos{0};
    float mCurrRot = 0, mDirection = 0;
};

}  // namespace qd
