#pragma once
#include <string_view>

namespace qd {

class FrameworkGatewayConnection;

// The language of the interface, and the way in which numbers are written in it. Texts and definitions are loaded for
// one language, so a change starts a new session. Main thread.
namespace InterfaceLanguage {

// Sets the language of the next session: the one that the player has chosen, else the device's.
void Choose();
bool IsLanguageValid(std::string_view code);  // `code` is such as "de_DE"

// The server tells the language of the account, or "unset" if it has none yet.
void ResponseOnSetLanguage(std::string_view code, FrameworkGatewayConnection& comms);
void SaveLanguageToServer(std::string_view code, FrameworkGatewayConnection& comms);

}  // namespace InterfaceLanguage
}  // namespace qd
