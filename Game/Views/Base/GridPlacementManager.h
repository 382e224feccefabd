#pragma once
#include "Game/Entity/Footprint.h"
#include <optional>
#include <vector>

namespace qd {

class IGridPositionableController;
class ModuleController;

// Chooses the cells for a building that the player has just bought: beside other buildings that suit it, or else where
// there is power. Create a new object for each choice, as later changes of the base aren't noticed.
class GridPlacementManager {
public:
    static constexpr int GRID_SIZE = Footprint::GRID_SIZE;
    explicit GridPlacementManager(const ModuleController& module);
    // Finds a free place beside one of these buildings. Buildings at the beginning of the list are preferred.
    std::optional<Vector2> TryFindPositionNear(const std::vector<ModuleController*>& near) const;
    // Tries the most useful cells first. Returns nothing if the base is full.
    std::optional<Vector2> RandomallyDetermineCell() const;
    // Two free places next to each other, for a lesson about power. A building at `Cell` has no power, and one at
    // `Powered` has power. If there are several such pairs, the one nearest to `target` is chosen.
    struct Unpowered {
        Vector2 Cell, Powered;
    };
    Unpowered SelectTutorialUnpoweredLocation(std::optional<Vector2> target = {}) const;
    bool IsValidEmptyPosition(const Vector2& cell) const;  // the whole building has room there
    bool HasPowerAt(const Vector2& cell) const;            // a building has power if one of its cells has
private:
    struct GridCell {
        bool IsTaken = false, IsPowered = false, HasAsteroidNeighbour = false, HasUnpoweredModuleNeighbour = false;
    };
    GridCell* At(const Vector2& cell);  // null outside of the grid
    void MarkPower(const Vector2& cell, bool GridCell::* mark);
    const Vector2 mSize;
    const bool mIsResourceModule;
    const int mReach;  // how many cells power reaches from a building
    GridCell mPowerMap[GRID_SIZE][GRID_SIZE];
};

}  // namespace qd
