#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

// Converts positions between the flat grid of a base or battle and the screen. Each view has its own converter, made
// from the view's tile size and view angle. There are four kinds of coordinates:
// - server: as the servers send them; a cell is 100 units wide
// - cartesian: the same, in units of the view
// - iso: as drawn on the screen, turned by 45 degrees and flattened by the view angle
// - grid: in cells
class IsoCartXForms {
public:
    IsoCartXForms(float tileSize, float viewAngleDegrees);
    float TileSize() const { return mTileSize; }
    float GlobalTileSize() const { return GLOBAL_TILE_SIZE; }
    float ViewAngleSin() const { return mViewAngleSin; }
    float ViewAngleRad() const { return mViewAngleRad; }

    Vector2 cartToIso(const Vector2& cart) const { return {cart.x + cart.y, (cart.y - cart.x) * mViewAngleSin}; }
    Vector2 isoToCart(const Vector2& iso) const;
    Vector2 serverToIsoCoords(const Vector2& server) const { return cartToIso(scaledCoord(server)); }
    Vector2 isoToServerCoords(const Vector2& iso) const { return isoToCart(iso) / mCartPerServer; }
    // converts from server to cartesian coordinates
    Vector2 scaledCoord(const Vector2& server) const { return server * mCartPerServer; }

    enum class CellLock { ON, OFF };
    // Returns the cell at a position on the screen, which is only exact if the view angle is 45 degrees. `CellLock::ON`
    // rounds the result to whole cells.
    Vector2 getCartesianGridCoordinatesAt(const Vector2& iso, CellLock cellLock = CellLock::ON) const;
    // Where the middle of an area of `size` cells is drawn on the screen.
    Vector2 cartGridToIsoCellCenter(const Vector2& grid, const Vector2& size = {1, 1}) const;
    // How far the middle of an area is from the middle of its first cell, on the screen.
    Vector2 getIsoOffsetFromSize(const Vector2& size) const;

    // How long a distance is on the screen if it runs along `isoDirection`, a vector of length 1.
    float serverToIsoLength(const Vector2& isoDirection, float serverLength) const;
    // Returns the position on the ground that is drawn at the same place of the screen as `point`, which can be above
    // the ground.
    Vector2 convertToServerPos2D(const Vector3& point) const;
    Matrix4 getIsoMatrix() const;  // turns a circle in server coordinates into the ellipse that is drawn
private:
    static constexpr float GLOBAL_TILE_SIZE = 100, SQRT2 = 1.4142135f;
    float mTileSize, mViewAngleRad, mViewAngleSin, mCartPerServer;
};

}  // namespace qd
