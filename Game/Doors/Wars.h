#pragma once
#include "Platform/Base/Event.h"
#include <string_view>

namespace qd::doors::Wars {

// The server has said what a battle has brought for a war. The values are the battle's id, a text about the result, the
// number of war points, and the icon of these points. The report of the battle may come earlier or later.
inline Event<std::string_view, std::string_view, int, std::string_view> OnBattleCounted;

// Points in a war have changed, so rankings that are shown should be loaded again.
inline Event<> OnRankingsOutdated;

}  // namespace qd::doors::Wars
