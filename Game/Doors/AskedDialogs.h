#pragma once
#include <string_view>

namespace qd {

class DialogInitProperties;

// Before a large dialog is queued that the player has pressed for, with its usual place and tag: it opens in front of
// those that would come first, and hide it. One that lies behind them already goes.
void PutBeforeOpen(DialogInitProperties& record, int place, std::string_view tag);

}  // namespace qd
