#pragma once
#include "Platform/Base/Event.h"
#include <string_view>

namespace qd::doors::Wars {

// A battle has counted in a war. The values are the battle's id, a text that says what the battle has brought or why it
// has brought nothing, the number of war points, and their icon. Raised before or after the battle's report.
inline Event<std::string_view, std::string_view, int, std::string_view> OnBattleCounted;

// Points in a war have changed, so rankings that are shown should be loaded again.
inline Event<> OnRankingsOutdated;

}  // namespace qd::doors::Wars
