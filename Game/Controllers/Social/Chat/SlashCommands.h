#pragma once
#include <string_view>

namespace qd {

class ChatChannels;

// Runs commands of the chat, such as "/join Lamps". `typed` is the line as it would be sent, and `plain` the line as
// the player has typed it.
namespace SlashCommands {
void Run(ChatChannels& chat, std::string_view typed, std::string_view plain);
}

}  // namespace qd
