#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the choice of the language in which the player reads the game, where the service offers several.
struct GameLanguageInitData : DialogInitProperties {
    static void Show();  // writes the present one for the settings, to "dialog.gameLanguage.name"
};

}  // namespace qd
