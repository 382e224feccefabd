#pragma once

// Which language the player writes in the chat, and which ones they read translated.
namespace qd::ChatLanguages {

// Writes both choices down for the settings, at "dialog.chatLanguages": "written" and "translated".
void Show();

}  // namespace qd::ChatLanguages
