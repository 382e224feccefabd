#pragma once
#include "Platform/Math/Shapes.h"
#include <optional>

namespace qd {

// What the player may do with the buildings of their base. Scripts of the server restrict this, for example in lessons.
// Main thread.
struct TutorialBuildingRestrictions {
    bool CanSelect = true, CanMove = true, CanPlace = true;
    // whether the camera moves when the player drags a building to the border of the screen
    bool DragMovesCamera = true;
    std::optional<Rect> OnlyPlace;  // if set, buildings can only be placed in this area, in cells
    static TutorialBuildingRestrictions& Current() {
        static TutorialBuildingRestrictions sCurrent;
        return sCurrent;
    }
};

}  // namespace qd
