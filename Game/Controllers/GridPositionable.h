#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"

namespace qd {

// An object that stands on the grid of a base: the player's own, or one in a battle. Its scope sets the size.
class IGridPositionableController {
public:
    int GridRot() const { return mGridRot; }  // the rotation, an index into the sizes in its definition
    void SetGridRot(int rotation) { mGridRot = rotation; }
    const Vector2& GridSize() const { return mGridSize; }  // in cells, as it is turned now
    void SetGridSize(const Vector2& size) { OnGridSizeUpdated.Raise(mGridSize = size); }
    const Vector2& GridPos() const { return mGridPos; }
    void SetGridPos(const Vector2& position) { OnPositionUpdated.Raise(mGridPos = position); }
    virtual bool HasOneCell() const { return false; }  // true: it takes one cell, whatever its definition says

    Event<const Vector2&> OnPositionUpdated, OnGridSizeUpdated;
protected:
    virtual ~IGridPositionableController() = default;
private:
    int mGridRot = 0;
    Vector2 mGridSize{0}, mGridPos{0};
};

}  // namespace qd
