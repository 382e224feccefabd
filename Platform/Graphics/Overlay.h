#pragma once
#include "Platform/Base/Slot.h"

namespace qd {

// What a higher room draws over the cameras' pictures, the interface, gets ready here, once a frame and before anything
// is drawn. True when it looks as it did in the last frame.
inline Slot<bool()> IsOverlayStill;

}  // namespace qd
