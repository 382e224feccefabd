#pragma once

namespace qd {

// Whether the view changes or the session has ended: a dialog that closes now was perhaps not read.
bool IsPlayerOnTheWay();

}  // namespace qd
