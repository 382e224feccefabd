#include "Game/Controllers/Combat/CombatWorldPositionable.h"
#include "Lib/Core/Math/MathUtils.h"

namespace qd {

// Whether two positions or directions are so close together that players can't see the difference.
static bool IsSame(const Vector2& a, const Vector2& b) { return dot(a - b, a - b) < 1e-10f; }

void CombatWorldPositionable::SetPosition(const Vector2& position) {
    if (!IsSame(position, mPosition)) OnPositionUpdated.Raise(mPosition = position);
}

void CombatWorldPositionable::SetRotation(const Vector2& rotation) {
    mRotation = rotation;
    mDirection = MathUtils::Heading(mCurrRot);
}

void CombatWorldPositionable::Face(float rotation) {
    mCurrRot = rotation;
    SetRotation(MathUtils::Vec2FromAngle(rotation));
}

void CombatWorldPositionable::Place(const Vector2& position, float rotation) {
    mInitPos = position;
    mTarget = {.Position = position, .Rotation = rotation};
    SnapToInterpolationTarget();
}

void CombatWorldPositionable::SnapToInterpolationTarget() {
    Face(mTarget.Rotation);
    SetPosition(mTarget.Position);
}

// The part of the remaining way that the object moves in this frame. 1: it arrives in this frame.
static float FractionDoneInFrame(uint32_t due, const BattleFrame& frame) {
    const uint32_t left = due > frame.Time ? due - frame.Time : 0;
    return left > frame.Step ? static_cast<float>(frame.Step) / static_cast<float>(left) : 1;
}

void CombatWorldPositionable::Interpolate(const BattleFrame& frame) {
    if (mCurrRot != mTarget.Rotation) {
        const float part = FractionDoneInFrame(mTarget.RotationTime, frame);
        if (part == 1) Face(mTarget.Rotation);
        else {
            const Vector2 rotation = MathUtils::Slerp(mRotation, MathUtils::Vec2FromAngle(mTarget.Rotation), part);
            mCurrRot = std::atan2(rotation.y, rotation.x);
            SetRotation(rotation);
        }
    }
    const float part = FractionDoneInFrame(mTarget.PositionTime, frame);
    SetPosition(part == 1 ? mTarget.Position : mPosition + MovementVector() * part);
}

}  // namespace qd
