// Parts of messages that both ends of a battle connection send.
#pragma once
#include "QDProto/Message.h"

namespace qd::comms {

struct Coord {
    MESSAGE(Coord)
    WIRE(1, Required, wire::sint32, x);
    WIRE(2, Required, wire::sint32, y);
    MESSAGE_END
};
struct MapMarker {
    MESSAGE(MapMarker)
    WIRE(1, Optional, uint32_t, targetId);
    WIRE(2, Optional, float, x);
    WIRE(3, Optional, float, y);
    WIRE(4, Optional, uint32_t, duration);
    MESSAGE_END
};
struct PingPong {
    MESSAGE(PingPong)
    WIRE(1, Optional, uint32_t, id);
    MESSAGE_END
};

}  // namespace qd::comms
