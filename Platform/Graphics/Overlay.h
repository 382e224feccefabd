#pragma once
#include "Platform/Base/Slot.h"

namespace qd {

// Called once a frame, before anything is drawn, so that the interface can get ready: a higher room draws it over the
// cameras' pictures. Returns true when it looks as it did in the last frame.
inline Slot<bool()> IsOverlayStill;

}  // namespace qd
