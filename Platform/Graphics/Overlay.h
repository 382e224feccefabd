#pragma once
#include "Platform/Base/Slot.h"

namespace qd {

// Called once a frame, before anything is drawn, so that the interface can prepare. The interface is drawn over the
// cameras' pictures by a folder above this one, which also sets this slot. Returns true if the interface looks the same
// as in the last frame.
inline Slot<bool()> IsOverlayStill;

}  // namespace qd
