#include "Game/Views/Base/GridPlacementManager.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BonusNodeController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Utils/PowerGrid.h"
#include "Platform/Base/Random.h"

namespace qd {

static void ForEachCell(const Vector2& from, const Vector2& to, auto call) {  // `to` isn't included
    for (float x = from.x; x < to.x; ++x)
        for (float y = from.y; y < to.y; ++y) call(Vector2(x, y));
}

static bool IsUsedByOtherMine(const BaseController& base, const ModuleController& except, const Vector2& asteroid) {
    return base.FindObj<ModuleController>([&](const ModuleController& mine) {
        if (&mine == &except || mine.Kind() != "Production" || mine.IsPlacement()) return false;
        const Vector2 from = trunc(mine.GridPos()), size = trunc(mine.GridSize());
        return PowerGrid::StepsBetween({from.x, from.y, size.x, size.y}, {asteroid.x, asteroid.y, 1, 1}) <= 1;
    });
}

GridPlacementManager::GridPlacementManager(const ModuleController& module)
    : mSize(trunc(module.GridSize())), mIsResourceModule(module.Kind() == "Production"),
      // the server sends a huge distance if power reaches everywhere
      mReach(std::min(module.Controller()->PowerDistance(), 2 * GRID_SIZE)) {
    const Ref<BaseController> base = module.Controller();
    for (const auto& other : base->FindAllObjectsOf<ModuleController>()) {
        if (other.Get() == &module) continue;
        const Vector2 from = trunc(other->GridPos());
        ForEachCell(from, from + trunc(other->GridSize()), [&](const Vector2& cell) {
            if (GridCell* covered = At(cell)) covered->IsTaken = true;
            if (!other->IsPowered()) MarkPower(cell, &GridCell::HasUnpoweredModuleNeighbour);
            else if (other->Kind() != "Minefield") MarkPower(cell, &GridCell::IsPowered);
        });
    }
    for (const auto& asteroid : base->FindAllObjectsOf<BonusNodeController>()) {
        const Vector2 place = trunc(asteroid->GridPos());
        if (GridCell* covered = At(place)) covered->IsTaken = true;
        if (IsUsedByOtherMine(*base, module, place)) continue;  // an asteroid can help only one mine
        for (const Vector2& side : {Vector2(1, 0), Vector2(-1, 0), Vector2(0, 1), Vector2(0, -1)})
            if (GridCell* cell = At(place + side)) cell->HasAsteroidNeighbour = true;
    }
}

GridPlacementManager::GridCell* GridPlacementManager::At(const Vector2& cell) {
    const bool isInside = cell.x >= 0 && cell.y >= 0 && cell.x < GRID_SIZE && cell.y < GRID_SIZE;
    return isInside ? &mPowerMap[static_cast<int>(cell.x)][static_cast<int>(cell.y)] : nullptr;
}

void GridPlacementManager::MarkPower(const Vector2& cell, bool GridCell::* mark) {
    const auto reach = static_cast<float>(mReach);
    ForEachCell(cell - reach, cell + reach + 1.f, [&](const Vector2& reached) {
        const Vector2 steps = abs(reached - cell);
        GridCell* found = steps.x + steps.y <= reach ? At(reached) : nullptr;
        if (found) found->*mark = true;
    });
}

bool GridPlacementManager::IsValidEmptyPosition(const Vector2& cell) const {
    bool isFree = true;
    ForEachCell(cell, cell + mSize, [&](const Vector2& covered) {
        const GridCell* found = const_cast<GridPlacementManager*>(this)->At(covered);
        isFree = isFree && found && !found->IsTaken;
    });
    return isFree;
}

std::optional<Vector2> GridPlacementManager::TryFindPositionNear(const std::vector<ModuleController*>& near) const {
    std::optional<Vector2> side, corner;
    for (const ModuleController* neighbour : near) {
        const Vector2 from = trunc(neighbour->GridPos()) - mSize,
                      to = trunc(neighbour->GridPos() + neighbour->GridSize());
        ForEachCell(from, to + 1.f, [&](const Vector2& cell) {
            const bool isAtCorner = (cell.x == from.x || cell.x == to.x) && (cell.y == from.y || cell.y == to.y);
            std::optional<Vector2>& found = isAtCorner ? corner : side;
            if (!found && IsValidEmptyPosition(cell)) found = cell;
        });
        if (side) return side;
    }
    return corner;
}

std::optional<Vector2> GridPlacementManager::RandomallyDetermineCell() const {
    std::vector<Vector2> best;
    int bestWorth = -1;
    ForEachCell({0, 0}, Vector2(GRID_SIZE), [&](const Vector2& place) {
        if (!IsValidEmptyPosition(place)) return;
        const GridCell& cell = mPowerMap[static_cast<int>(place.x)][static_cast<int>(place.y)];
        const bool isMine = mIsResourceModule && cell.HasAsteroidNeighbour;
        const int worth = cell.IsPowered ? 1 + cell.HasUnpoweredModuleNeighbour + 2 * isMine : 0;
        if (worth > bestWorth) best.clear();
        bestWorth = std::max(worth, bestWorth);
        if (worth == bestWorth) best.push_back(place);
    });
    if (best.empty()) return std::nullopt;
    return bestWorth == 0 ? best.front()
                          : best[static_cast<size_t>(Random::Shared().Range(0, static_cast<int>(best.size())))];
}

bool GridPlacementManager::HasPowerAt(const Vector2& cell) const {
    bool isPowered = false;
    ForEachCell(cell, cell + mSize, [&](const Vector2& covered) {
        const GridCell* found = const_cast<GridPlacementManager*>(this)->At(covered);
        isPowered = isPowered || (found && found->IsPowered);
    });
    return isPowered;
}

GridPlacementManager::Unpowered GridPlacementManager::SelectTutorialUnpoweredLocation(
    std::optional<Vector2> target) const {
    Unpowered best{{0, 0}, {1, 1}};
    float nearest = std::numeric_limits<float>::max();
    ForEachCell({0, 0}, Vector2(GRID_SIZE), [&](const Vector2& cell) {
        const float distance = target ? glm::distance(cell, *target) : 0;
        if (distance >= nearest || HasPowerAt(cell) || !IsValidEmptyPosition(cell)) return;
        for (const Vector2& side : {Vector2(1, 0), Vector2(-1, 0), Vector2(0, 1), Vector2(0, -1)})
            for (Vector2 way = side * mSize; way != Vector2(0); way -= side)
                if (HasPowerAt(cell + way) && IsValidEmptyPosition(cell + way)) {
                    best = {cell, cell + way};
                    nearest = distance;
                    return;
                }
    });
    return best;
}

}  // namespace qd
