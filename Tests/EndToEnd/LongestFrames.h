#pragma once

namespace qd {

class GameRun;

// Prints a table: the longest frame of each change of view and of each large dialog, the first time and the second, and
// of so many minutes of hasty play. With LOOK=window the driver's part is in it.
void TellLongestFrames(GameRun& game, float minutes);

}  // namespace qd
