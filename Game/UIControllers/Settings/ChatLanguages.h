#pragma once

// The language settings of the chat: the language in which the player writes, and the languages from which messages are
// translated.
namespace qd::ChatLanguages {

// Writes both settings as texts for the settings dialog, to "written" and "translated" in "dialog.chatLanguages".
void Show();

}  // namespace qd::ChatLanguages
