#pragma once
#include <string_view>

namespace qd {

class ChatChannels;

// What the player can order in the chat by a line such as "/join Lamps": as it is sent, and as they have written it.
namespace SlashCommands {
void Run(ChatChannels& chat, std::string_view typed, std::string_view plain);
}

}  // namespace qd
