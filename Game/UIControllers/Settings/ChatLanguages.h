#pragma once

// The language settings of the chat: the language in which the player writes, and the languages from which messages are
// translated.
namespace qd::ChatLanguages {

// Writes what the settings dialog shows about these languages to "dialog.chatLanguages".
void Show();

}  // namespace qd::ChatLanguages
