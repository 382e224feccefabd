#pragma once
#include "Game/Entity/Footprint.h"
#include <optional>
#include <vector>

namespace qd {

class IGridPositionableController;
class ModuleController;

// Chooses the cells for a building that the player has just bought: beside those that it prefers, else where there is
// power. It knows the base as it was when it was made. Cells are whole numbers.
class GridPlacementManager {
public:
    static constexpr int GRID_SIZE = Footprint::GRID_SIZE;
    // finds room for this building among the others of its base
    explicit GridPlacementManager(const ModuleController& module);
    // Finds a place beside the first of these buildings that has one free, at its side rather than at its corner.
    std::optional<Vector2> TryFindPositionNear(const std::vector<ModuleController*>& near) const;
    // Tries the most useful cells first. None when the base is full.
    std::optional<Vector2> RandomallyDetermineCell() const;
    // For a lesson about power: a free place where the building has none, and one beside it where it has. The pair
    // nearest to `target`, or without a target the first.
    struct Unpowered {
        Vector2 Cell, Powered;
    };
    Unpowered SelectTutorialUnpoweredLocation(std::optional<Vector2> target = {}) const;
    bool IsValidEmptyPosition(const Vector2& cell) const;  // all of the new building has room there
    bool HasPowerAt(const Vector2& cell) const;            // a building has power if one of its cells has
private:
    struct GridCell {
        bool IsTaken = false, IsPowered = false, HasAsteroidNeighbour = false, HasUnpoweredModuleNeighbour = false;
    };
    GridCell* At(const Vector2& cell);  // null outside of the grid
    void MarkPower(const Vector2& cell, bool GridCell::* mark);
    const Vector2 mSize;
    const bool mIsResourceModule;
    const int mReach;  // of power, in steps
    GridCell mPowerMap[GRID_SIZE][GRID_SIZE];
};

}  // namespace qd
