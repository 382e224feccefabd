#pragma once
#include <string_view>

namespace qd {

class FrameworkGatewayConnection;

// The language in which the player reads the game, and the way in which numbers are written in it. Texts and
// definitions are loaded for one language, so a change begins a new session. Main thread.
namespace InterfaceLanguage {

// The language of the next session: what the player chose, else the device's.
void Choose();
bool IsLanguageValid(std::string_view code);  // "de_DE"

// The server knows which language the account has; "unset" when it has none yet.
void ResponseOnSetLanguage(std::string_view code, FrameworkGatewayConnection& comms);
void SaveLanguageToServer(std::string_view code, FrameworkGatewayConnection& comms);

}  // namespace InterfaceLanguage
}  // namespace qd
