#pragma once
#include "Platform/Base/Slot.h"

namespace qd {

// Called before the cameras draw a frame. Returns true if the interface looks the same as in the last frame. The
// interface sets this slot, since the code in this folder must not depend on it.
inline Slot<bool()> IsOverlayStill;

}  // namespace qd
