#pragma once
#include "Platform/Base/Object.h"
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

// A large dialog that a smaller one leads to, or a link from outside: what lies in front of the large ones goes, and
// the one behind that, such as the workshop, is there again afterwards.
void OpenOverLarge(const Ref<DialogInitProperties>& record, int place, std::string_view tag);

}  // namespace qd
