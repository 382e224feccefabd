#pragma once

// The settings for languages in the chat: the one that the player writes, and those that are translated for them.
namespace qd::ChatLanguages {

// Writes both settings as text for the settings dialog, to "written" and "translated" at "dialog.chatLanguages".
void Show();

}  // namespace qd::ChatLanguages
