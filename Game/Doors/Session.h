#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Slot.h"
#include <string_view>

namespace qd {
class FrameworkGatewayConnection;
}

// Functions of the game's session. Other folders call these slots instead of including the headers of `Game/Session`.
namespace qd::doors::Session {

// Called when the connection to a battle's server fails, or the server refuses the player. Shows a message and leaves
// the battle. `code` chooses the text of the message.
inline Slot<void(std::string_view message, std::string_view code)> OnCombatServerFail;

inline Slot<void()> OnPVPBattle;

// Ends the session and starts a new one, without a message.
inline Slot<void(std::string_view reason)> ReloadGame;
// Called when a server asks the client to reload. If it asks at each start, the delay gets longer each time, and at
// last a message is shown.
inline Slot<void(std::string_view reason)> ReloadForServer;
inline Slot<void()> Logout;                         // ends the session; then the player chooses how to sign in
inline Slot<void(Ref<Call> call)> CallAfterReload;  // calls `call` once the next session shows its first view
// The connection to the account services, or null if there is no session.
inline Slot<FrameworkGatewayConnection*()> FrameworkComms;
// Ends the session, then calls `afterwards`. No new session starts.
inline Slot<void(std::string_view reason, Ref<Call> afterwards)> EndSession;
// Whether the last login was refused, so that a new credential is needed now.
inline Slot<bool()> IsTokenReconnect;
inline Slot<void()> DelayedGameQuit;
inline Slot<void()> SpawnQuitGamePopup;

// Without input, the session ends after ten minutes. While a lock from this function exists, it ends only after an
// hour. Create a lock while the player does something outside the game, such as paying.
inline Slot<Ref<Disposable>()> CreateTimeoutLock;
inline Slot<bool()> IsTimeoutLocked;

}  // namespace qd::doors::Session
