#pragma once
#include <string_view>

namespace qd {

class FrameworkGatewayConnection;

// The language of the interface, and its format of numbers. Texts and definitions are loaded for one language, so a
// change starts a new session. Main thread.
namespace InterfaceLanguage {

// Sets the language of the next session: the one that the player has chosen, or the device's language.
void Choose();
bool IsLanguageValid(std::string_view code);  // `code` looks like "de_DE"
bool IsChoice();                              // whether there are several languages

// The server has sent the language of the account, which is "unset" if there is none yet.
void ResponseOnSetLanguage(std::string_view code, FrameworkGatewayConnection& comms);
void SaveLanguageToServer(std::string_view code, FrameworkGatewayConnection& comms);

}  // namespace InterfaceLanguage
}  // namespace qd
