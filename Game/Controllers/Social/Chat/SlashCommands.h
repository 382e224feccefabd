#pragma once
#include <string_view>

namespace qd {

class ChatChannels;

// What the player can order in the chat by a line such as "/join Lamps".
namespace SlashCommands {
void Run(ChatChannels& chat, std::string_view typed);
}

}  // namespace qd
