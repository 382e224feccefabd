/*
 * Places a distant star in the background's coordinates and its lens flare at the matching point
 * of the game's view. The constructor starts both effects, `Update` moves them and fades the
 * flare, and `Dispose` ends them.
 */
#include "Game/Visual/SceneSun.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

SceneSun::SceneSun(GfxRenderAction& pass, int cullingLayer, std::string_view star, DepthCompare compare) {
    pass.CreateViewport({.Name = "backgroundSunadd", .CullingLayer = cullingLayer}).FxDepthCompare = compare;
    mStar = FxManager::Inst().CreateFxObject(star, {});
    mFlare = FxManager::Inst().CreateFxObject("lensflares/spots", {});
}

void SceneSun::Dispose() {
    mStar.End();
    mFlare.End();
    Disposable::Dispose();
}

static bool IsBehindBase(const Vector2& point) {
    constexpr float CELLS = 20, BORDER = 0.7f;
    const IsoCartXForms* iso = FxManager::Inst().Iso();
    // Without a grid there is no base to hide the star, so the flare stays lit.
    if (!iso) return false;
    const Vector2 cell = iso->isoToCart(point) / iso->TileSize();
    // Both coordinates must lie between -0.7 and 20.7 cells, so the base reaches a little beyond
    // its outer tiles.
    return std::min(cell.x, cell.y) > -BORDER && std::max(cell.x, cell.y) < CELLS + BORDER;
}

void SceneSun::Update(float dt, const Vector2& place, const Camera& camera, const Camera& gameCamera) {
    if (FxObject* star = mStar.Get()) star->SetPosition(place);
    FxObject* flare = mFlare.Get();
    if (!flare) return;
    constexpr float SPEED = 4;  // the flare appears or disappears within a quarter of a second
    const Vector2 inGame(gameCamera.ViewportToWorld(camera.WorldToViewport({place, 0})));
    // With `dt` 0.05 the opacity moves by 0.2, so a full change takes five frames; the clamp stops
    // it at 0 and 1.
    mSeen = std::clamp(mSeen + (IsBehindBase(inGame) ? -dt : dt) * SPEED, 0.0f, 1.0f);
    flare->SetPosition(inGame);
    flare->AlphaMultiplier = mSeen;
    // keeps the flare equally large on the screen at each zoom
    FxManager::Inst().LensFlareSpriteScale = gameCamera.Size() / camera.Size();
}

}  // namespace qd
