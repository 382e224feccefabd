#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"

namespace qd {

// What stands on the grid of a base: the player's own, or one in a battle. Its scope tells it its size.
class IGridPositionableController {
public:
    int GridRot() const { return mGridRot; }  // index of its size in the definition
    void SetGridRot(int rotation) { mGridRot = rotation; }
    const Vector2& GridSize() const { return mGridSize; }  // in cells, turned already
    void SetGridSize(const Vector2& size) { OnGridSizeUpdated.Raise(mGridSize = size); }
    const Vector2& GridPos() const { return mGridPos; }
    void SetGridPos(const Vector2& position) { OnPositionUpdated.Raise(mGridPos = position); }
    virtual bool HasOneCell() const { return false; }  // whatever its definition says

    Event<const Vector2&> OnPositionUpdated, OnGridSizeUpdated;
protected:
    virtual ~IGridPositionableController() = default;
private:
    int mGridRot = 0;
    Vector2 mGridSize{0}, mGridPos{0};
};

}  // namespace qd
