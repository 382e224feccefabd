#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Math/Vector.h"
#include <string>

namespace qd {

// What a script of the server allows the player to do in the battle of a lesson. In other battles everything is
// allowed.
struct TutorialBattleRestrictions {
    // `RotateStart`: the player begins to draw the arrow that turns the ships
    enum class MovementType { None, Any, Move, Strafe, Rotate, RotateStart };
    // the tag of the only ship that can be selected, or empty for all
    std::string LimitedShipSelectionTag;
    bool CanDeselect = true, CanSelectAll = true, CanSelectGroups = true, CanDragSelect = true;
    bool CanMove = true, CanRotate = true, CanDragShips = true, TakesEmptySpace = true;
    bool CanClearTarget = true, CanToggleAI = true;
    // `ShowsButtonsForAll`: whether there are buttons that give orders to all ships
    bool ShowsSelection = true, ShowsArcs = true, ShowsButtonsForAll = true;
    Slot<bool(MovementType type, const Vector2& place)> CheckCanMoveShip;  // `place` is a position on the display
    Slot<bool(float angle)> CheckCanRotateShip;                            // radians

    bool AllowsSelection(std::string_view tag, bool select) const {
        return select ? LimitedShipSelectionTag.empty() || LimitedShipSelectionTag == tag : CanDeselect;
    }
    bool AllowsMove(MovementType type, const Vector2& place) const {
        return CanMove && (!CheckCanMoveShip || CheckCanMoveShip(type, place));
    }
    bool AllowsRotation(float angle) const { return CanRotate && (!CheckCanRotateShip || CheckCanRotateShip(angle)); }
};

}  // namespace qd
