#pragma once

namespace qd {

// Whether a change of view is under way, or the session ends. A dialog that closes then wasn't closed by the player,
// who has perhaps not read it.
bool IsViewClosing();

}  // namespace qd
