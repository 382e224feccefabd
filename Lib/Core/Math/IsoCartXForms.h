#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

// Converts between the flat grid of a base or battle and the places where it is drawn. Each view has one, made from its
// tile size and view angle; it never changes. There are four kinds of coordinates:
// - server: as the servers send them, 100 units to a cell
// - cartesian: the same in units of the view
// - iso: as drawn, with the grid turned by 45 degrees and flattened by the view angle
// - grid: cells, whole or in part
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
    // server to cartesian
    Vector2 scaledCoord(const Vector2& server) const { return server * mCartPerServer; }

    enum class CellLock { ON, OFF };
    // The cell at a place on the display; `CellLock::ON` rounds to whole cells. Exact at a view angle of 45 degrees.
    Vector2 getCartesianGridCoordinatesAt(const Vector2& iso, CellLock cellLock = CellLock::ON) const;
    // The middle of an area of `size` cells, on the display.
    Vector2 cartGridToIsoCellCenter(const Vector2& grid, const Vector2& size = {1, 1}) const;
    // the way from the middle of an area's first cell to the middle of the area
    Vector2 getIsoOffsetFromSize(const Vector2& size) const;

    // How long a distance in server units is on the display, along `isoDirection`, which has the length 1.
    float serverToIsoLength(const Vector2& isoDirection, float serverLength) const;
    // converts a raised point to the place on the ground that it covers on the display
    Vector2 convertToServerPos2D(const Vector3& point) const;
    Matrix4 getIsoMatrix() const;  // turns a circle in server space into the ellipse that the player sees
private:
    static constexpr float GLOBAL_TILE_SIZE = 100, SQRT2 = 1.4142135f;
    float mTileSize, mViewAngleRad, mViewAngleSin, mCartPerServer;
};

}  // namespace qd
