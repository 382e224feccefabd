#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"

namespace qd {
class ObjectController;
}

// What people say to each other, in a tray over the views. `ChatTray` opens the first half of this door, `ChatChannels`
// the second, which is there without the tray.
namespace qd::doors::Chat {

inline Slot<bool()> IsOpen;
inline Slot<void()> Close;
// Opens the tray with what can be said about the object; null: about an empty place. The place is "MAP,X,Y" as players
// read it.
inline Slot<void(const ObjectController* target, std::string_view place)> ShareObject;
inline Slot<void(std::string_view text)> Write;  // puts it into the line that the player types; they send it
// Asks the player, then sends it. The battle is the replay's name; the fighter is empty where it is the player.
inline Slot<void(std::string_view opponent, std::string_view battle, std::string_view fighter)> ShareReplay;

// Ids of players. Whoever is ignored neither talks nor writes letters to the player.
inline Slot<void(std::string_view player, bool isIgnored)> SetIgnored;
inline Slot<bool(std::string_view player)> IsIgnored;
inline Slot<void(std::string_view player, std::string_view name)> AskToIgnore;  // asks first
inline Event<std::string_view, bool> OnIgnoredChanged;  // an empty id: the server has sent the whole list

}  // namespace qd::doors::Chat
