#pragma once
#include "Platform/Base/Slot.h"

namespace qd {

// The interface, which a higher room draws over the cameras' pictures, gets ready here once a frame, before anything is
// drawn. True when it looks as it did in the last frame.
inline Slot<bool()> IsOverlayStill;

}  // namespace qd
