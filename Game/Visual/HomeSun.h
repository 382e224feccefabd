#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"

namespace qd {

class Camera;
class GfxRenderAction;

// The star that lights a scene, far away, and what its light leaves in the lens: spots over the game,
// on the line from it through the middle of the picture.
class HomeSun : public Disposable {
public:
    // `star` is the effect that shows it, `compare` says whether nearer things hide it.
    HomeSun(GfxRenderAction& pass, int cullingLayer, std::string_view star, DepthCompare compare);
    void Dispose() override;
    // `place` is one of the background's camera.
    void Update(float dt, const Vector2& place, const Camera& camera, const Camera& gameCamera);
private:
    FxHandle mStar, mFlare;
    float mSeen = 0;  // how much of it is seen: 0 while the base hides it
};

}  // namespace qd
