#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Slot.h"
#include <string_view>

namespace qd {
class FrameworkGatewayConnection;
}

// What the session does for the folders below it. The root object of the game opens this door.
namespace qd::doors::Session {

// Called when a battle's server can't be reached, or refuses the player. Tells the player and leaves the battle. `code`
// names the text that is shown. For the gateway there is `CommsEvents`.
inline Slot<void(std::string_view message, std::string_view code)> OnCombatServerFail;

inline Slot<void()> OnPVPBattle;  // called when the player fights another player

// Ends the session and begins anew, without a message.
inline Slot<void(std::string_view reason)> ReloadGame;
// The same, when a server asks for it. If a server does so at each start, the player waits longer each time, and in the
// end a message tells them.
inline Slot<void(std::string_view reason)> ReloadForServer;
inline Slot<void()> Logout;                         // ends the session, and then the player chooses how to sign in
inline Slot<void(Ref<Call> call)> CallAfterReload;  // processes the call once the next session shows its first view
// The account services of the present session; null when there is none.
inline Slot<FrameworkGatewayConnection*()> FrameworkComms;
// Ends the session, and then processes the call instead of starting a new one.
inline Slot<void(std::string_view reason, Ref<Call> afterwards)> EndSession;
// Whether the last sign-in was refused, so that this start needs a new credential.
inline Slot<bool()> IsTokenReconnect;
// Quits the game at the end of the frame.
inline Slot<void()> DelayedGameQuit;
// Quits the game if the player agrees.
inline Slot<void()> SpawnQuitGamePopup;

// Gives the player an hour instead of ten minutes without input, until the lock is disposed: for what they do outside
// of the game.
inline Slot<Ref<Disposable>()> CreateTimeoutLock;
inline Slot<bool()> IsTimeoutLocked;

}  // namespace qd::doors::Session
