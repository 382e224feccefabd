#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Platform/Math/Vector.h"

namespace qd {

class CombatShipController;

// What is heard of a ship beyond its weapons: its engines, its shield, and its crew when something befalls the player's
// own.
class ShipVoice {
public:
    void Hear(CombatShipController& ship, ObjectController::MessageForView message, const Vector2& place);
    // Only the player's own ships speak.
    void Say(const CombatShipController& ship, std::string_view line, const Vector2& place) const;
    // Once a frame: says that the ship slips out of phase, or comes back.
    void FollowPhase(const CombatShipController& ship, const Vector2& place);
private:
    bool Turns(const CombatShipController& ship, const Vector2& place);
    bool mHasMoved = true;  // since it was last heard turning
    bool mIsInPhase = false;
    int mTurns = 0;
    Vector2 mTurnedAt{0};
};

}  // namespace qd
