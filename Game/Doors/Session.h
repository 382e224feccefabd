#pragma once
#include "Platform/Base/Slot.h"
#include <string_view>

// What the session does for those below it. The root object of the game opens this door.
namespace qd::doors::Session {

// The link to the servers is lost: ends the session and tells the player. `code` names the text that is shown, "dc" for
// the gateway.
inline Slot<void(std::string_view message, std::string_view code)> OnCommsDisconnection;
// The same for a battle; the rest of the session goes on.
inline Slot<void(std::string_view message, std::string_view code)> OnCombatServerFail;
// The player did nothing for too long; any thread may ask.
inline Slot<void()> UserInputGameTimeout;
// Ends the session and begins anew, without a message.
inline Slot<void(std::string_view reason)> ReloadGame;
// True while the session ends: what is lost now was meant to be.
inline Slot<bool()> IsDisconnecting;

}  // namespace qd::doors::Session
