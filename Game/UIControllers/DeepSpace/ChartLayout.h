#pragma once
#include "Platform/Math/Shapes.h"
#include <map>
#include <utility>

namespace qd {

// Calculates where the sectors are on the star chart. The player's home is in the middle. The other sectors are on
// rings around it, depending on how many jumps away they are.
class ChartLayout {
public:
    static constexpr int HOME = 0;
    // Places by the ids of the sectors, including the home. Sectors without a connection to the home are left out.
    using Places = std::map<int, Vector2>;
    // `parents` contains for each sector the next sector on the way to the home. On a ring, sectors with smaller ids
    // come first.
    static Places Of(const std::map<int, int>& parents);
    // Like `Of`, but turns and stretches the chart so that it fills an area of the size `room`, and few of its lines
    // cross names.
    static Places Fill(const std::map<int, int>& parents, Vector2 room);
    struct Named {
        Vector2 Place;
        Rect Names;  // the area of the sector's names, or empty if they are hidden
    };
    // The visible part of the line between two sectors. The line stops before their names.
    static std::pair<Vector2, Vector2> LinkBetween(const Named& from, const Named& to);
};

}  // namespace qd
