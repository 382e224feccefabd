#pragma once
#include "Platform/Math/Shapes.h"
#include <map>
#include <utility>

namespace qd {

// Where the sectors stand on the star chart: the player's home in the middle, and on the ring of its distance from
// there each other one. A branch spreads as far as its neighbours let it. The same tree always gives the same places.
class ChartLayout {
public:
    static constexpr int HOME = 0;
    // The places of sectors by their ids, with the home; those that hang on nothing have none.
    using Places = std::map<int, Vector2>;
    static Places Of(const std::map<int, int>& parents);  // of each sector; a smaller id comes first on its ring
    // The same, turned and stretched: it fills a room of this size, and ways keep clear of names.
    static Places Fill(const std::map<int, int>& parents, Vector2 room);
    struct Named {
        Vector2 Place;
        Rect Names;  // empty while none are seen
    };
    // What is seen of the way between two of them. It ends before their names.
    static std::pair<Vector2, Vector2> LinkBetween(const Named& from, const Named& to);
};

}  // namespace qd
