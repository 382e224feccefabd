#pragma once

namespace qd {

class GameRun;

// Prints the longest frame of each change of view and of each large dialog, for the first and the second time. Then
// plays at random for some minutes and prints the longest frame of that. With LOOK=window, the graphics driver's work
// is included.
void TellLongestFrames(GameRun& game, float minutes);

}  // namespace qd
