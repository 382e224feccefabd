#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// In which language the player reads the game, where the service offers several.
struct GameLanguageInitData : DialogInitProperties {
    static void Show();  // the present one, for the settings: "dialog.gameLanguage.name"
};

}  // namespace qd
