// What a battle counts in a war.
#pragma once
#include "Platform/Base/Event.h"
#include <string_view>

namespace qd::doors::Wars {

// The battle's id, what it brought or why it brought nothing, how many war points and their icon: before or after its
// report.
inline Event<std::string_view, std::string_view, int, std::string_view> OnBattleCounted;

inline Event<> OnBoardsOld;  // points have changed, or have been counted: whoever shows a ranking asks again

}  // namespace qd::doors::Wars
