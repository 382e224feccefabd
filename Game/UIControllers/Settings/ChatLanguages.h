#pragma once

// The language settings for the chat: the language in which the player writes, and those that are translated for them.
namespace qd::ChatLanguages {

// Writes both settings as texts for the settings dialog, to "written" and "translated" in "dialog.chatLanguages".
void Show();

}  // namespace qd::ChatLanguages
