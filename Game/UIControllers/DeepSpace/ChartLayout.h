#pragma once
#include "Platform/Math/Vector.h"
#include <map>

namespace qd {

// Where the sectors stand on the star chart: the player's home in the middle, and on the ring of its distance from
// there each other one. A branch spreads as far as its neighbours let it. The same tree always gives the same places.
class ChartLayout {
public:
    static constexpr int HOME = 0;
    // The places of sectors by their ids, with the home; those that hang on nothing have none.
    using Places = std::map<int, Vector2>;
    static Places Of(const std::map<int, int>& parents);  // of each sector; a smaller id comes first on its ring
};

}  // namespace qd
