#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Slot.h"
#include <string_view>

namespace qd {
class FrameworkGatewayConnection;
}

// What the session does for the rooms below it. The root object of the game opens this door.
namespace qd::doors::Session {

// A battle's server can't be reached or wants nobody: tells the player and leaves the battle. `code` names the text
// that is shown. For the gateway there is `CommsEvents`.
inline Slot<void(std::string_view message, std::string_view code)> OnCombatServerFail;

inline Slot<void()> OnPVPBattle;  // the player fights another player

// Ends the session and begins anew, without a message.
inline Slot<void(std::string_view reason)> ReloadGame;
// The same because a server asks for it. One that does so at each start makes the player wait longer each time; in the
// end they are told.
inline Slot<void(std::string_view reason)> ReloadForServer;
inline Slot<void()> Logout;                         // the same, and the player chooses how to sign in
inline Slot<void(Ref<Call> call)> CallAfterReload;  // once the next session shows its first view
// The account services of the present session; null when there is none.
inline Slot<FrameworkGatewayConnection*()> FrameworkComms;
// Ends the session; then the call is processed in place of a new start.
inline Slot<void(std::string_view reason, Ref<Call> afterwards)> EndSession;
// The present start follows a credential that was refused: only a new one will do.
inline Slot<bool()> IsTokenReconnect;
// Quits in a moment, when the frame is done.
inline Slot<void()> DelayedGameQuit;
// Asks the player first.
inline Slot<void()> SpawnQuitGamePopup;

// Gives the player an hour instead of ten minutes without input, until the lock is disposed: for what they do outside
// of the game.
inline Slot<Ref<Disposable>()> CreateTimeoutLock;
inline Slot<bool()> IsTimeoutLocked;

}  // namespace qd::doors::Session
