#pragma once
#include <string_view>

namespace qd {

class ChatChannels;

// Runs commands of the chat, such as "/join Lamps". `sent` is the line in the form that is sent to the server, in
// which codes replace some characters. `plain` is the line as the player has typed it.
namespace SlashCommands {
void Run(ChatChannels& chat, std::string_view sent, std::string_view plain);
}

}  // namespace qd
