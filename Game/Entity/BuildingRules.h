#pragma once
#include "Platform/Math/Shapes.h"
#include <optional>

namespace qd {

// What the player may do with the buildings of their base. Scripts of the server, such as lessons, restrict it. Main
// thread.
struct BuildingRules {
    bool CanSelect = true, CanMove = true, CanPlace = true;
    bool DragMovesCamera = true;    // when the player holds a building at the border of the screen
    std::optional<Rect> OnlyPlace;  // if set, buildings can only be placed in this area, in cells
    static BuildingRules& Current() {
        static BuildingRules sCurrent;
        return sCurrent;
    }
};

}  // namespace qd
