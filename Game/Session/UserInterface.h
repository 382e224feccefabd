#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

class LoadingScreen;

// Sets up the interface for a whole run: its layers, its input, and the function slots through which lower folders ask
// the game.
struct UserInterface {
    static UserInterface Open(SceneObject& game);
    WeakRef<SceneObject> Backdrop;  // shown behind messages while there is no view
    WeakRef<LoadingScreen> Waiting;
};

}  // namespace qd
