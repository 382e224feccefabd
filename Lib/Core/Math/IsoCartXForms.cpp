/*
 * Converts between the coordinate systems with two factors fixed in the constructor: the sine of
 * the view angle and the view's units per server unit. The angle must not be 0, since the way back
 * from the screen divides by its sine.
 */
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Core/Math/MathUtils.h"
#include <glm/ext/matrix_transform.hpp>

namespace qd {

IsoCartXForms::IsoCartXForms(float tileSize, float viewAngleDegrees)
    : mTileSize(tileSize), mViewAngleRad(MathUtils::ToRadians(viewAngleDegrees)),
      mViewAngleSin(std::sin(mViewAngleRad)), mCartPerServer(tileSize / GLOBAL_TILE_SIZE) {}

Vector2 IsoCartXForms::isoToCart(const Vector2& iso) const {
    // Undoes `cartToIso`: `iso.x` is x + y and `iso.y` divided by the sine is y - x, so half their
    // sum is y.
    const float y = (iso.y / mViewAngleSin + iso.x) * 0.5f;
    return {iso.x - y, y};
}

Vector2 IsoCartXForms::getCartesianGridCoordinatesAt(const Vector2& iso, CellLock cellLock) const {
    // The exact factor would be 1 / (2 * sine), which equals the sine at 45 degrees.
    const float half = iso.x * 0.5f, height = iso.y * mViewAngleSin;
    const Vector2 grid = Vector2(half - height, half + height) / mTileSize;
    return cellLock == CellLock::ON ? glm::floor(grid) : grid;
}

Vector2 IsoCartXForms::cartGridToIsoCellCenter(const Vector2& grid, const Vector2& size) const {
    return cartToIso((grid + size * 0.5f) * mTileSize);
}

Vector2 IsoCartXForms::getIsoOffsetFromSize(const Vector2& size) const {
    return cartToIso((size - 1.f) * 0.5f * mTileSize);
}

float IsoCartXForms::serverToIsoLength(const Vector2& isoDirection, float serverLength) const {
    // A circle of radius 1 is drawn as an ellipse. These are half its width and half its height.
    const float width = mCartPerServer * SQRT2, height = width * mViewAngleSin;
    // The ellipse's radius in this direction: (1, 0) gives `width`, (0, 1) gives `height`.
    return width * height / glm::length(Vector2(width * isoDirection.y, height * isoDirection.x)) * serverLength;
}

Vector2 IsoCartXForms::convertToServerPos2D(const Vector3& point) const {
    const float shift = point.z * 0.5f * mViewAngleSin / mCartPerServer;
    // Opposite shifts keep x + y, and with it the horizontal place on the screen.
    return {point.x + shift, point.y - shift};
}

Matrix4 IsoCartXForms::getIsoMatrix() const {
    return glm::scale(Matrix4(1), {mCartPerServer * SQRT2, mCartPerServer * SQRT2 * mViewAngleSin, 1});
}

}  // namespace qd
