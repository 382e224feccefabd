/*
 * Moves a circle towards its target radius and position, a part of the remaining way in each
 * Update, and draws it as an ellipse in the "Game" pass while visible.
 */
#include "Game/Visual/DebugCircle.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxRenderActionDebug.h"

namespace qd {

void DebugCircle::SetRadius(float radius, uint32_t animTime) {
    if (radius == mTargetRadius) return;
    mTargetRadius = radius;
    mRadiusAnimTime = animTime;
}

void DebugCircle::SetPosition(const Vector2& position, uint32_t targetTime) {
    if (position == mTargetPos) return;
    mTargetPos = position;
    mTargetPosTime = targetTime;
}

// The part of the way that this step takes.
static float Step(uint32_t dt, uint32_t left) {
    // 20 of 100 ms left gives 0.2. The last step takes the whole rest, which also avoids dividing
    // by zero.
    return left > dt ? static_cast<float>(dt) / static_cast<float>(left) : 1;
}

void DebugCircle::Update(uint32_t currTime, uint32_t dt, const IsoCartXForms& iso) {
    mRadiusAnimTime -= std::min(mRadiusAnimTime, dt);
    // A negative radius means none was shown yet, so the first one is taken without gliding.
    if (mRadius < 0) mRadius = mTargetRadius;
    mRadius += (mTargetRadius - mRadius) * Step(dt, mRadiusAnimTime);
    // The times are unsigned, so a target time in the past must be caught before the subtraction.
    mPos += (mTargetPos - mPos) * (mTargetPosTime < currTime ? 1 : Step(dt, mTargetPosTime - currTime));
    GfxRenderAction* pass = mVisible ? Gfx::Inst().GetRenderAction("Game") : nullptr;
    if (pass)
        pass->Debug().AddEllipse(
            mPos, {iso.serverToIsoLength({1, 0}, mRadius), iso.serverToIsoLength({0, 1}, mRadius)}, 16, mColor);
}

}  // namespace qd
