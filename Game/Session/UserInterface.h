#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

class LoadingScreen;

// Creates the interface for the whole run of the program: its layers, its input, and the functions that lower folders
// call.
struct UserInterface {
    static UserInterface Open(SceneObject& game);
    WeakRef<SceneObject> Backdrop;  // shown behind messages while there is no view
    WeakRef<LoadingScreen> Waiting;
};

}  // namespace qd
