// Tells what a battle has counted in a war.
#pragma once
#include "Platform/Base/Event.h"
#include <string_view>

namespace qd::doors::Wars {

// The battle's id, a text that says what it has brought or why it has brought nothing, the number of war points, and
// their icon. Raised before or after the battle's report.
inline Event<std::string_view, std::string_view, int, std::string_view> OnBattleCounted;

// points have changed or were counted, so whoever shows a ranking should ask for it again
inline Event<> OnBoardsOld;

}  // namespace qd::doors::Wars
