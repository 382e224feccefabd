#pragma once
#include "Platform/Base/Slot.h"

namespace qd {

// Called before the cameras draw a frame, so that the interface can prepare. Returns true if the interface looks the
// same as in the last frame. The folder `Widgets` sets this slot, since this folder may not include it.
inline Slot<bool()> IsOverlayStill;

}  // namespace qd
