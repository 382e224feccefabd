#pragma once

namespace qd {

// While `sIsOn`, the graphics driver's functions return at once and draw nothing, so that only our own work is
// measured.
struct NullDriver {
    static inline bool sIsOn = false;
};

}  // namespace qd
