#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"

namespace qd {

// Events and functions by which connections reach the session, which belongs to a higher folder. Main thread.
struct CommsEvents {
    // The gateway is lost, or was never reached. Raised once for each connection. The code names the text for the
    // player.
    inline static Event<std::string_view /*message*/, std::string_view /*code*/> OnCommsDisconnection;
    inline static Event<float> OnItemFinishedLoading;  // so many more steps of the loading screen are done
    // Raised each time the player has been inactive for too long.
    inline static Event<> OnUserInputGameTimeout;

    inline static Slot<bool()> IsDisconnecting;       // whether the session itself is ending its connections
    inline static Slot<double()> GameTimeoutSeconds;  // how long a player may be away
    inline static Slot<double()> SecondsSinceInput;
};

}  // namespace qd
