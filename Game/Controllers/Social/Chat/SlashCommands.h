#pragma once
#include <string_view>

namespace qd {

class ChatChannels;

// The commands of the chat, such as "/join Lamps". `typed` is the line as it would be sent, `plain` as it was written.
namespace SlashCommands {
void Run(ChatChannels& chat, std::string_view typed, std::string_view plain);
}

}  // namespace qd
