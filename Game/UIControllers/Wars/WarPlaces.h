#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the dialog that lists the prize for each place of a war's board: "p" is the board of players.
struct WarPlacesInitData : DialogInitProperties {
    WarPlacesInitData(std::string_view warId, std::string_view board) : WarId(warId), Board(board) {}
    const std::string WarId, Board;
};

class DialogController;
class WarController;

// For the dialogs of both kinds of wars: binds the dialog to this war, and asks the server for its present points.
void ShowWar(DialogController& dialog, WarController& war);
// Opens a popup that explains the war, with the texts of the theme that the server names, or else of the war itself.
void ShowWarInfo(const WarController& war);
// Shows the map of the sector that the war is fought for. A war without one is fought on the player's planet.
void GoToWar(DialogController& dialog, const WarController& war);

// Opens the dialog with all rows of a board. The war's own dialog shows only the first ones.
void OpenWarRanking(WarController& war, std::string_view board);

}  // namespace qd
