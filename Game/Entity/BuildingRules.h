#pragma once
#include "Platform/Math/Shapes.h"
#include <optional>

namespace qd {

// What a script of the server leaves the player to do with the buildings of their base. Without one, all is allowed.
// Main thread.
struct BuildingRules {
    bool CanSelect = true, CanMove = true, CanPlace = true;
    bool DragMovesCamera = true;    // when a building is held at the border of the screen
    std::optional<Rect> OnlyPlace;  // in cells: nowhere else
    static BuildingRules& Current() {
        static BuildingRules sCurrent;
        return sCurrent;
    }
};

}  // namespace qd
