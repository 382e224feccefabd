#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the list of prizes for each place in a ranking of the war. `board` is the ranking, such as "p" for players.
struct WarRankPrizesInitData : DialogInitProperties {
    WarRankPrizesInitData(std::string_view warId, std::string_view board) : WarId(warId), Board(board) {}
    const std::string WarId, Board;
};

class DialogController;
class WarController;

// Prepares a dialog about a war: sets the dialog's path to the war, and requests the present points.
void ShowWar(DialogController& dialog, WarController& war);
// Opens a popup that explains the war. Its texts come from a theme that the server names, or from the war itself.
void ShowWarInfo(const WarController& war);
// Opens the map of the sector for which the war is fought. If there is none, opens the player's planet.
void GoToWar(DialogController& dialog, const WarController& war);

// Opens the dialog with all rows of a ranking. The war's own dialog shows only the first rows.
void OpenWarRanking(WarController& war, std::string_view board);

}  // namespace qd
