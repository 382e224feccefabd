#include "Game/Utils/BuildingConnections.h"
#include <algorithm>
#include <limits>

namespace qd {
namespace {

using Building = BuildingConnections::Building;
using Group = std::vector<const Building*>;

float SquareOf(const Vector2& way) { return dot(way, way); }

bool AreNeighbours(const Building& one, const Building& other) {
    const Vector2 apart = abs(one.Center() - other.Center()), reach = (one.Size + other.Size) / 2.f;
    return (apart.x < 0.01f && apart.y <= reach.y) || (apart.y < 0.01f && apart.x <= reach.x);
}

std::vector<Group> GroupsOf(const std::vector<Building>& buildings) {
    std::vector<Group> groups;
    std::vector<const Building*> left;
    for (const Building& building : buildings) left.push_back(&building);
    while (!left.empty()) {
        Group group{left.front()};
        left.erase(left.begin());
        for (size_t i = 0; i < group.size(); ++i)
            for (size_t j = 0; j < left.size();)
                if (AreNeighbours(*group[i], *left[j])) {
                    group.push_back(left[j]);
                    left.erase(left.begin() + static_cast<ptrdiff_t>(j));
                } else ++j;
        groups.push_back(std::move(group));
    }
    return groups;
}

}  // namespace

std::vector<BuildingConnections::Pair> BuildingConnections::Find(const std::vector<Building>& buildings, Kind kind) {
    // Both numbers are squares of distances, in cells:
    // - `FARTHEST`: two groups of buildings are only joined if they aren't farther apart
    // - `ALWAYS_LINKED`: a wire that is longer than this must run along a row or a column of the grid
    constexpr float FARTHEST = 16, ALWAYS_LINKED = 2;
    std::vector<Pair> pairs;
    const auto add = [&](const Building& one, const Building& other) {
        const bool isFirst = SquareOf(one.Center()) >= SquareOf(other.Center());
        const Pair pair = isFirst ? Pair(one.Id, other.Id) : Pair(other.Id, one.Id);
        if (std::ranges::find(pairs, pair) == pairs.end()
            && std::ranges::find(pairs, Pair(pair.second, pair.first)) == pairs.end())
            pairs.push_back(pair);
    };
    const std::vector<Group> groups = GroupsOf(buildings);
    if (kind == Kind::GROWN)
        for (const Group& group : groups)
            for (const Building* one : group)
                for (const Building* other : group)
                    if (one != other && AreNeighbours(*one, *other)) add(*one, *other);
    for (const Group& first : groups)
        for (const Group& second : groups) {
            if (&first >= &second) continue;
            float nearest = std::numeric_limits<float>::max();
            std::vector<std::pair<const Building*, const Building*>> ends;
            for (const Building* one : first)
                for (const Building* other : second) {
                    const float apart = SquareOf(one->Center() - other->Center());
                    const bool isStraight = one->Cell.x == other->Cell.x || one->Cell.y == other->Cell.y;
                    if (apart > nearest || (kind == Kind::WIRED && apart > ALWAYS_LINKED && !isStraight)) continue;
                    if (apart < nearest) ends.clear();
                    nearest = apart;
                    ends.emplace_back(one, other);
                }
            if (nearest <= FARTHEST)
                for (const auto& [one, other] : ends) add(*one, *other);
        }
    return pairs;
}

}  // namespace qd
