#pragma once
#include "Platform/Base/Object.h"
#include <string_view>

namespace qd {

class DialogController;
class DialogInitProperties;

// Call it before you queue a large dialog that the player has asked for, with its usual place and tag: the dialog then
// opens in front of the large ones that are open. If it is open behind them already, that one is closed.
void PutBeforeOpen(DialogInitProperties& record, int place, std::string_view tag);

// Call it before you queue a large dialog that the player has asked for in the store: closes the dialogs that have led
// to the store, such as the question of how to speed up work. They lie in front of all large ones and would hide it.
void CloseWhatLedToStore(const DialogController* kept = nullptr);

// Closes the dialogs that `PutInFront` has put in front of all others. Call it before you show what they would hide.
void CloseThoseInFront();

// Opens a large dialog to which a smaller one leads, or a link from outside. Closes what lies in front of large
// dialogs. A large one that is open, such as the workshop, is seen again afterwards.
void OpenOverLarge(const Ref<DialogInitProperties>& record, int place, std::string_view tag);

}  // namespace qd
