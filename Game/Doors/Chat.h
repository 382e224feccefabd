#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"

namespace qd {
class ObjectController;
}

// The chat, a tray over the views. `ChatTray` opens the first half of this door. `ChatChannels` opens the second half,
// which also works without the tray.
namespace qd::doors::Chat {

inline Slot<bool()> IsOpen;
inline Slot<void()> Close;
// Opens the tray with ready-made lines about the object, or about an empty place if it is null. The place is "MAP,X,Y"
// as players read it.
inline Slot<void(const ObjectController* target, std::string_view place)> ShareObject;
inline Slot<void(std::string_view text)> Write;  // writes the text into the input line, for the player to send
// Asks the player, then shares the replay of a battle in the chat. `battle` is the name of the replay, `fighter` is
// empty if it is the player.
inline Slot<void(std::string_view opponent, std::string_view battle, std::string_view fighter)> ShareReplay;

// Players are named by their ids. A player who is ignored can neither write in the chat nor send private messages to
// this player.
inline Slot<void(std::string_view player, bool isIgnored)> SetIgnored;
inline Slot<bool(std::string_view player)> IsIgnored;
// asks the player before it ignores the other one
inline Slot<void(std::string_view player, std::string_view name)> AskToIgnore;
inline Event<std::string_view, bool> OnIgnoredChanged;  // an empty id: the server has sent the whole list

}  // namespace qd::doors::Chat
