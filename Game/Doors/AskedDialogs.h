#pragma once
#include <string_view>

namespace qd {

class DialogController;
class DialogInitProperties;

// Before a large dialog is queued that the player has pressed for, with its usual place and tag: it opens in front of
// those that would come first, and hide it. One that lies behind them already goes.
void PutBeforeOpen(DialogInitProperties& record, int place, std::string_view tag);

// Before a large dialog is queued that the player has pressed for in the store: what has led there, such as the
// question of how to speed up work, lies in front of all large dialogs, and would be seen again in its place.
void CloseWhatLedToStore(const DialogController* kept = nullptr);

// Before something is shown that what `PutInFront` has opened would hide.
void CloseThoseInFront();

}  // namespace qd
