#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"

namespace qd {

// An object on the grid of a base, at peace or in battle. `GameController` reads the object's size from its definition.
class IGridPositionableController {
public:
    // The number of the rotation. The object's definition has a size for each rotation.
    int GridRot() const { return mGridRot; }
    void SetGridRot(int rotation) { mGridRot = rotation; }
    const Vector2& GridSize() const { return mGridSize; }  // in cells, for the current rotation
    void SetGridSize(const Vector2& size) { OnGridSizeUpdated.Raise(mGridSize = Limited(size)); }
    const Vector2& GridPos() const { return mGridPos; }
    void SetGridPos(const Vector2& position) { OnPositionUpdated.Raise(mGridPos = Limited(position)); }
    // true: the object takes one cell, even if its definition has a larger size
    virtual bool HasOneCell() const { return false; }

    Event<const Vector2&> OnPositionUpdated, OnGridSizeUpdated;
protected:
    virtual ~IGridPositionableController() = default;
private:
    // Bases are much smaller than this. If a server tells a larger number, loops over an object's cells still end.
    static constexpr float MOST_CELLS = 1000;
    static Vector2 Limited(const Vector2& cells) { return clamp(cells, -MOST_CELLS, MOST_CELLS); }

    int mGridRot = 0;
    Vector2 mGridSize{0}, mGridPos{0};
};

}  // namespace qd
