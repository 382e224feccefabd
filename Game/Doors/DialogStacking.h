#pragma once
#include "Platform/Base/Object.h"
#include <string_view>

namespace qd {

class DialogController;
class DialogInitProperties;

// Makes a large dialog open in front of all other large dialogs. Call this before you queue a dialog that the player
// has asked for. If the same dialog is already open behind others, it is closed there. `place` is the dialog's usual
// place in the queue.
void PutInFrontOfLarge(DialogInitProperties& record, int place, std::string_view tag);

// Closes smaller dialogs that lead to the store, except `kept`. Call this before you open a large dialog from the
// store, since they would cover the large one.
void CloseDialogsBeforeStore(const DialogController* kept = nullptr);

// Closes the dialogs that `PutInFront` has put in front of all others. Call it before you open a dialog that they would
// cover.
void CloseFrontDialogs();

// Opens a large dialog from a smaller one, or from a link outside the game. Closes all smaller dialogs that would cover
// it. Other large dialogs stay open behind it.
void OpenLargeDialog(const Ref<DialogInitProperties>& record, int place, std::string_view tag);

}  // namespace qd
