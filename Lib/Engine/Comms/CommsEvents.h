#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"

namespace qd {

// Events and functions that connect the network classes with the game session, which is in `Game`. Main thread.
struct CommsEvents {
    // Raised once per connection, when the connection to the gateway has failed or was lost. `code` identifies the text
    // that the player is shown.
    inline static Event<std::string_view /*message*/, std::string_view /*code*/> OnCommsDisconnection;
    // by how many steps the progress bar of the loading screen advances
    inline static Event<float> OnItemFinishedLoading;
    // Raised once each time the player has been inactive for too long.
    inline static Event<> OnUserInputGameTimeout;

    inline static Slot<bool()> IsDisconnecting;       // true while the session closes its connections on purpose
    inline static Slot<double()> GameTimeoutSeconds;  // how long a player may be inactive
    inline static Slot<double()> SecondsSinceInput;
};

}  // namespace qd
