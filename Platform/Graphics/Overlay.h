#pragma once
#include "Platform/Base/Slot.h"

namespace qd {

// Called before the cameras draw a frame, so that the interface can prepare. Returns true if the interface looks the
// same as in the last frame. The interface itself sets this slot, since the code in this folder must not depend on the
// interface.
inline Slot<bool()> IsOverlayStill;

}  // namespace qd
