#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"

namespace qd {
class ObjectController;
}

// The chat, which slides over the views. `ChatTray` is its panel, and provides most of these functions. Those about
// ignored players also work while there is no panel.
namespace qd::doors::Chat {

inline Slot<bool()> IsOpen;
inline Slot<void()> Close;
// Opens the chat and offers predefined messages about an object. If `target` is null, the messages are about an empty
// place on a map: `place` is the number of the map and two coordinates, such as "101,25,30".
inline Slot<void(const ObjectController* target, std::string_view place)> ShareObject;
inline Slot<void(std::string_view text)> Write;  // puts the text into the input field, where the player can send it
// Asks the player whether to share the replay of a battle in the chat, and shares it. `battle` is the name of the
// replay. `fighter` is the player who fought; empty for this player.
inline Slot<void(std::string_view opponent, std::string_view battle, std::string_view fighter)> ShareReplay;

// `player` is the id of another player. Messages from ignored players appear neither in the chat nor in private.
inline Slot<void(std::string_view player, bool isIgnored)> SetIgnored;
inline Slot<bool(std::string_view player)> IsIgnored;
inline Slot<void(std::string_view player, std::string_view name)> AskToIgnore;
// The player's id, and whether they are ignored now. If the id is empty, the server has sent the whole list.
inline Event<std::string_view, bool> OnIgnoredChanged;

}  // namespace qd::doors::Chat
