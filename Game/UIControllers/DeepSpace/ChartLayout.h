#pragma once
#include "Platform/Math/Shapes.h"
#include <map>
#include <utility>

namespace qd {

// Places the sectors on the star chart: the player's home in the middle, the others on rings by their distance from it.
// A branch spreads as far as its neighbours let it. The same tree always gives the same places.
class ChartLayout {
public:
    static constexpr int HOME = 0;
    // Places by the sectors' ids, with the home. Sectors without a way to the home have none.
    using Places = std::map<int, Vector2>;
    // `parents` has each sector's neighbour on its way home. On a ring, smaller ids come first.
    static Places Of(const std::map<int, int>& parents);
    // The same, but turned and stretched, so that the chart fills a room of this size and few lines cross names.
    static Places Fill(const std::map<int, int>& parents, Vector2 room);
    struct Named {
        Vector2 Place;
        Rect Names;  // where the sector's names are, or empty if they aren't seen
    };
    // The visible part of the line between two sectors. It ends before their names.
    static std::pair<Vector2, Vector2> LinkBetween(const Named& from, const Named& to);
};

}  // namespace qd
