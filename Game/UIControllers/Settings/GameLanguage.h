#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the list of languages for the game's texts. Only possible if the server offers several.
struct GameLanguageInitData : DialogInitProperties {
    // writes the name of the present language to "dialog.gameLanguage.name", which the settings dialog shows
    static void Show();
};

}  // namespace qd
