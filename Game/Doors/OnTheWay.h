#pragma once

namespace qd {

// Whether a change of view is under way, or the session has ended. If a dialog closes then, the player has perhaps not
// read it.
bool IsPlayerOnTheWay();

}  // namespace qd
