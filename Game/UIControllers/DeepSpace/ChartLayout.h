#pragma once
#include "Platform/Math/Shapes.h"
#include <map>
#include <utility>

namespace qd {

// Calculates where the sectors are on the star chart. The player's home is in the middle, and the other sectors are on
// rings, by their distance from it. A branch takes up as much space as its neighbours leave. The same sectors always
// get the same places.
class ChartLayout {
public:
    static constexpr int HOME = 0;
    // The places by the sectors' ids, including the home. Sectors without a connection to the home are left out.
    using Places = std::map<int, Vector2>;
    // `parents` has for each sector the next one on the way to the home. On a ring, smaller ids come first.
    static Places Of(const std::map<int, int>& parents);
    // Like `Of`, but the chart is turned and stretched so that it fills an area of this size and few lines cross names.
    static Places Fill(const std::map<int, int>& parents, Vector2 room);
    struct Named {
        Vector2 Place;
        Rect Names;  // the area of the sector's names, or empty if they are hidden
    };
    // The visible part of the line between two sectors. It ends before their names.
    static std::pair<Vector2, Vector2> LinkBetween(const Named& from, const Named& to);
};

}  // namespace qd
