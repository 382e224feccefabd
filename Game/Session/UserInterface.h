#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

class LoadingScreen;

// Creates the interface when the program starts: its layers and its input.
struct UserInterface {
    static UserInterface Open(SceneObject& game);
    WeakRef<SceneObject> Backdrop;  // shown behind messages while there is no view
    WeakRef<LoadingScreen> Waiting;
};

}  // namespace qd
