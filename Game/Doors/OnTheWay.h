#pragma once

namespace qd {

// To another view, or out of a session that has ended: what closes now hasn't been read.
bool IsPlayerOnTheWay();

}  // namespace qd
