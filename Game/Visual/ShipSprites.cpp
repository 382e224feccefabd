/*
 * Draws the ships that share a picture atlas as quads in one mesh per viewport. Ships are
 * registered from outside, and their owners change them in place; `Update` then writes a quad for
 * each one that is visible and in view.
 */
#include "Game/Visual/ShipSprites.h"
#include "Game/Data/ShipPictureRules.h"
#include "Lib/Engine/Graphics/GfxViewFrustum.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Graphics/QuadWriter.h"

namespace qd {

using namespace ShipPictureRules;

ShipSprites& ShipSprites::Of(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas) {
    return viewport.FindOrMake<ShipSprites>(
        GfxBatchKind::Mesh, atlas->Name(), [&] { return New<ShipSprites>(viewport, atlas); });
}

ShipSprites::ShipSprites(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas)
    : GfxMeshAtlasInstance(viewport, atlas->Name(), New<Material>("ShipSprite"), atlas) {}

// A ship has pictures for several headings. This function draws the nearest one and turns it by the remaining angle, so
// that the ship turns smoothly.
static void Write(const ShipSprite& ship, SpriteVertex* corner) {
    constexpr float STEP = 360.0f / HEADINGS;
    // If there were 16 headings, 350 degrees would give 16, which wraps to frame 0, and -30
    // degrees would give -1, which wraps to frame 15. `Headings` must be set, as it is read
    // without a check.
    const int nearest = ToInt(std::round(ship.Degrees / STEP));
    const SpriteInfoParams& frame =
        ship.Headings->Frames[static_cast<size_t>((nearest % HEADINGS + HEADINGS) % HEADINGS)];
    // Uses `nearest` before wrapping, so the angle stays within half a step: 360 - 350 = 10
    // degrees in that example.
    const float rest = glm::radians(static_cast<float>(nearest) * STEP - ship.Degrees),
                unit = ship.Scale / PIXELS_A_UNIT;
    // The ship turns on a slanted plane, so `FLATNESS` squeezes the vertical part of the turn and
    // stretches the horizontal one.
    const Vector2 right = Vector2(std::cos(rest), std::sin(rest) * FLATNESS) * unit,
                  down = Vector2(-std::sin(rest) / FLATNESS, std::cos(rest)) * unit;
    const Rect uv = frame.Uv();
    for (int i = 0; i < 4; ++i) {
        const auto x = static_cast<float>(i % 2), y = static_cast<float>(i / 2);
        // The point (`X`, `Y`) of the frame lands exactly on `Place`, and the picture turns around
        // it.
        const Vector2 offset = right * (x * frame.Width - frame.X) + down * (y * frame.Height - frame.Y);
        corner[i] = {ship.Place + Vector3(offset, 0), {uv.x + x * uv.width, uv.y + y * uv.height}, ship.Tint};
    }
}

void ShipSprites::Update(const GfxFrameInfo& frame) {
    GfxMeshAtlasInstance::Update(frame);
    SpriteWriter writer(GetMesh());
    for (const ShipSprite* ship : mPictures)
        if (ship->IsVisible && frame.Frustum.IsCircleVisible(Vector2(ship->Place), ship->Scale * 12))
            Write(*ship, writer.QuadWriter::Add());
}

}  // namespace qd
