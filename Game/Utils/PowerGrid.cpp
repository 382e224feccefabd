#include "Game/Utils/PowerGrid.h"
#include "Lib/Core/Logger.h"
#include <cmath>
#include <compare>

namespace qd {

namespace {

constexpr float EPSILON = 0.00001f;

// Describes the lines through which power reaches a module. The fields are compared in their order, and the smallest
// value is the best connection.
struct PowerPathCost {
    int Blocked = 0;               // number of lines that can't be drawn, as something is in the way
    int Air = 0, DiagonalAir = 0;  // number of cells that the lines cross, straight and diagonally
    int Direct = 0;                // number of connections between modules that touch each other
    auto operator<=>(const PowerPathCost&) const = default;
};

struct PowerLineSegment {
    Vector2 Start, End;  // in cells
    bool IsFree = true;
};

struct PowerNode {
    Rect Area;
    PowerPathCost Path;
    const PowerNode* Parent = nullptr;
    PowerLineSegment Way;
    int Distance = 0;
};

// Compares two points by their direction from the middle of the base, clockwise. If several lines have the same length,
// this decides which one is used.
bool QuadrantLessThan(const Vector2& left, const Vector2& right, const Vector2& centre) {
    const auto quadrantOf = [&](const Vector2& point) {
        const Vector2 from = point - centre;
        if (from.x >= -EPSILON && from.y > EPSILON) return 0;
        if (from.x > EPSILON && from.y <= EPSILON) return 1;
        return from.y < -EPSILON && from.x <= EPSILON ? 2 : 3;
    };
    const int quadrant = quadrantOf(left), other = quadrantOf(right);
    if (quadrant != other) {  // the quadrants form a circle, in which 3 comes just before 0
        if (quadrant == 0) return other != 3;
        return quadrant == 3 ? other == 0 : quadrant < other;
    }
    Vector2 ahead(left.y - right.y, left.x - right.x);
    for (int i = 0; i < quadrant; ++i) ahead = {ahead.y, -ahead.x};
    return ahead.x > EPSILON || (ahead.x > -EPSILON && ahead.y > EPSILON);
}

Vector2 GapBetween(const Rect& one, const Rect& other) {
    return max(max(one.Min() - other.Max(), other.Min() - one.Max()) + 1.f, Vector2(0));
}

struct PowerGridSearch {
    std::span<const Vector2> Obstacles;
    int PoweredDistance;
    Vector2 Centre{0};

    bool IsFree(const Rect& cells) const {
        return std::ranges::none_of(Obstacles, [&](const Vector2& obstacle) { return cells.Contains(obstacle); });
    }

    void Consider(PowerLineSegment& best, bool& hasBest, const PowerLineSegment& way) const {
        const bool isBetter = !hasBest
            || (way.IsFree != best.IsFree ? way.IsFree : QuadrantLessThan(way.Start, best.Start, Centre));
        hasBest = true;
        if (isBetter) best = way;
    }

    PowerLineSegment FindWay(const Rect& source, const Rect& target) const {
        PowerLineSegment best;
        bool hasBest = false;
        const auto ahead = [&](int axis) { return target.Min()[axis] > source.Min()[axis] ? 1.f : -1.f; };
        for (const int along : {1, 0}) {  // straight lines are tried first, if the modules face each other
            const int across = 1 - along;
            const float end = std::min(source.Max()[across], target.Max()[across]);
            for (float at = std::max(source.Min()[across], target.Min()[across]) + 0.5f; at < end; ++at) {
                PowerLineSegment way;
                way.Start[across] = way.End[across] = at;
                way.Start[along] = ahead(along) > 0 ? source.Max()[along] : source.Min()[along];
                way.End[along] = ahead(along) > 0 ? target.Min()[along] : target.Max()[along];
                Vector2 low = min(way.Start, way.End), high = max(way.Start, way.End);
                low[across] -= 0.5f;
                high[across] += 0.5f;
                way.IsFree = IsFree(Rect::Between(low, high));
                Consider(best, hasBest, way);
            }
            if (hasBest) return best;
        }
        // If no straight line is possible, a diagonal one connects the nearest corners of the two modules. It can begin
        // at either of the two sides that meet in the source's corner. A side is blocked if something is in the cell
        // next to it.
        const Vector2 direction(ahead(0), ahead(1));
        const auto cornerCell = [](const Rect& area, const Vector2& towards) {
            return area.Center() + towards * (area.Size() - 1.f) * 0.5f;
        };
        for (const int along : {0, 1}) {
            PowerLineSegment way{cornerCell(source, direction), cornerCell(target, -direction)};
            Vector2 beside = way.Start;
            beside[along] += direction[along];
            way.IsFree = IsFree(Rect::Between(beside - 0.5f, beside + 0.5f));
            way.Start[along] += direction[along] / 2;
            way.End[1 - along] -= direction[1 - along] / 2;
            Consider(best, hasBest, way);
        }
        return best;
    }

    // Connects the target to this source if that is better than the target's present connection.
    void Offer(const PowerNode& source, PowerNode& target) const {
        const Vector2 gap = GapBetween(source.Area, target.Area);
        const int distance = PowerGrid::StepsBetween(source.Area, target.Area);
        if (distance > PoweredDistance) return;
        const PowerLineSegment way = FindWay(source.Area, target.Area);
        const int air = std::max(distance - 1, 0);
        const bool isDiagonal = gap.x > EPSILON && gap.y > EPSILON;
        const PowerPathCost path{source.Path.Blocked + !way.IsFree, source.Path.Air + air,
            source.Path.DiagonalAir + (isDiagonal ? air : 0), source.Path.Direct + (distance == 1)};
        if (target.Parent
            && (path > target.Path
                || (path == target.Path
                    && QuadrantLessThan(target.Parent->Area.Center(), source.Area.Center(), Centre))))
            return;
        target.Path = path;
        target.Parent = &source;
        target.Way = way;
        target.Distance = distance;
    }
};

PowerGrid::Line MakePowerLine(const PowerNode& node, const IsoCartXForms& iso) {
    const auto place = [&](const Vector2& cells) { return iso.cartToIso(cells * iso.TileSize()); };
    const Vector2 start = place(node.Way.Start), end = place(node.Way.End), source = place(node.Parent->Area.Center()),
                  target = place(node.Area.Center());
    constexpr float LEVEL = 0.001f;
    const float rise = Normalized(end - start).y;
    if (std::abs(rise) >= LEVEL) return {start, end, rise < 0, rise > 0};
    if (std::abs(end.y - target.y) < LEVEL || std::abs(start.y - source.y) < LEVEL)
        return {start, end, start.x<source.x, end.x> target.x};
    return {start, end, start.y <= source.y, end.y <= target.y};
}

}  // namespace

std::vector<PowerGrid::Line> PowerGrid::FindLines(std::span<const Module> modules, std::span<const Vector2> obstacles,
    int poweredDistance, const IsoCartXForms& iso) {
    static constexpr Logger log(std::string_view("PowerGrid"));
    PowerGridSearch search{obstacles, poweredDistance};
    std::vector<PowerNode> nodes;
    nodes.reserve(modules.size());  // nodes hold pointers to each other, so the vector must not reallocate
    std::vector<PowerNode*> sources, waiting;
    for (const Module& module : modules) {
        nodes.push_back({module.Area, {}, nullptr, {}, 0});
        (module.Is == Role::CONSUMER ? waiting : sources).push_back(&nodes.back());
        if (module.Is == Role::CENTRE) search.Centre = module.Area.Center();
    }
    if (sources.empty() && !waiting.empty())
        log.Error("Error: Failed to power some buildings that should be connected");

    std::vector<Line> lines;
    while (!sources.empty()) {  // each round starts from the modules that have got power in the last round
        for (PowerNode* node : waiting)
            for (const PowerNode* source : sources) search.Offer(*source, *node);
        sources.clear();
        const PowerNode* nearest = nullptr;
        for (const PowerNode* node : waiting)
            if (node->Parent && (!nearest || node->Path < nearest->Path)) nearest = node;
        if (!nearest) break;
        const PowerPathCost best = nearest->Path;
        std::erase_if(waiting, [&](PowerNode* node) {
            if (!node->Parent || node->Path != best) return false;
            sources.push_back(node);
            if (node->Distance > 1 && node->Way.IsFree) lines.push_back(MakePowerLine(*node, iso));
            return true;
        });
    }
    return lines;
}

int PowerGrid::StepsBetween(const Rect& one, const Rect& other) {
    const Vector2 gap = GapBetween(one, other);
    return static_cast<int>(gap.x + gap.y + 0.5f);
}

std::vector<Vector2> PowerGrid::FindPoweredCells(std::span<const Module> modules, int gridSize, int poweredDistance) {
    std::vector<Rect> reached, waiting;
    for (const Module& module : modules) (module.Is == Role::CONSUMER ? waiting : reached).push_back(module.Area);
    for (size_t i = 0; i < reached.size(); ++i) {  // the loop adds elements to `reached`
        const Rect source = reached[i];
        std::erase_if(waiting, [&](const Rect& area) {
            return StepsBetween(source, area) <= poweredDistance && (reached.push_back(area), true);
        });
    }
    std::vector<Vector2> cells;
    for (int x = 0; x < gridSize; ++x)
        for (int y = 0; y < gridSize; ++y) {
            const Rect cell{static_cast<float>(x), static_cast<float>(y), 1, 1};
            if (std::ranges::any_of(
                    reached, [&](const Rect& source) { return StepsBetween(source, cell) <= poweredDistance; }))
                cells.emplace_back(x, y);
        }
    return cells;
}

}  // namespace qd
