#pragma once
#include "Platform/Base/Object.h"
#include <string_view>

namespace qd {

class DialogController;
class DialogInitProperties;

// Call it before you queue a large dialog that the player has asked for. The dialog then opens in front of the large
// dialogs that are open. If the same dialog is open behind them, it is closed. `place` is the dialog's usual place in
// the queue of large dialogs.
void PutInFrontOfLarge(DialogInitProperties& record, int place, std::string_view tag);

// Closes the dialogs that have led the player to the store, such as the one that offers ways to speed up work. Call it
// before you queue a large dialog that the player opens from the store, as these dialogs would cover it.
void CloseDialogsBeforeStore(const DialogController* kept = nullptr);

// Closes the dialogs that `PutInFront` has put in front of all others. Call it before you open a dialog that they would
// cover.
void CloseFrontDialogs();

// Opens a large dialog from a smaller one, or from a link outside the game. Closes the dialogs that would cover it. If
// a large dialog is open, such as the workshop, it is visible again afterwards.
void OpenLargeDialog(const Ref<DialogInitProperties>& record, int place, std::string_view tag);

}  // namespace qd
