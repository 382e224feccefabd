#pragma once

namespace qd {

// Whether the view is changing or the session is ending. A dialog that closes meanwhile wasn't closed by the player,
// who may not have read it.
bool IsViewClosing();

}  // namespace qd
