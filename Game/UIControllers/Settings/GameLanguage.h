#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the list of languages for the game's texts. It is available only if the service offers several.
struct GameLanguageInitData : DialogInitProperties {
    // writes the name of the present language to "dialog.gameLanguage.name", for the settings dialog
    static void Show();
};

}  // namespace qd
