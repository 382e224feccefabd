#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

class LoadingScreen;

// What the player sees and touches, there for a whole run: its layers, its input, and what the rooms below ask of the
// dialogs.
struct Interface {
    static Interface Open(SceneObject& game);
    WeakRef<SceneObject> Backdrop;  // behind messages, while there is nothing else
    WeakRef<LoadingScreen> Waiting;
};

}  // namespace qd
