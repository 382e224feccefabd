#pragma once

namespace qd {

// While it is on, the graphics driver answers at once and draws nothing: what is left is our own work.
struct QuietDriver {
    static inline bool sIsOn = false;
};

}  // namespace qd
