#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// What each place of a war's board brings, such as "p".
struct WarPlacesInitData : DialogInitProperties {
    WarPlacesInitData(std::string_view warId, std::string_view board) : WarId(warId), Board(board) {}
    const std::string WarId, Board;
};

class DialogController;
class WarController;

// For the dialogs of both kinds of wars: shows this one, and asks for what may have changed.
void ShowWar(DialogController& dialog, WarController& war);
// In the words of the theme that the server names for it, or of the war itself.
void ShowWarInfo(const WarController& war);
// To the sector that it is fought for; a war without one is fought on the player's planet.
void GoToWar(DialogController& dialog, const WarController& war);

// All of a board, of which the war's own dialog shows the first rows.
void OpenWarRanking(WarController& war, std::string_view board);

}  // namespace qd
