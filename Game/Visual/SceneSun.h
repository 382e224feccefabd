#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"

namespace qd {

class Camera;
class GfxRenderAction;

// The far star that lights a scene, and its lens flares: spots of light in front of the game.
class SceneSun : public Disposable {
public:
    // `star` is the effect that shows the star, `compare` says whether nearer objects hide it.
    SceneSun(GfxRenderAction& pass, int cullingLayer, std::string_view star, DepthCompare compare);
    void Dispose() override;
    // `place` is in the coordinates of the background's camera.
    void Update(float dt, const Vector2& place, const Camera& camera, const Camera& gameCamera);
private:
    FxHandle mStar, mFlare;
    float mSeen = 0;  // the opacity of the flare, which is 0 while the base hides the star
};

}  // namespace qd
