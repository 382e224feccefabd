#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Platform/Math/Vector.h"

namespace qd {

class CombatShipController;

// The sounds of a ship, apart from its weapons: its engines and its shield, and for the player's own ships what the
// crew says.
class ShipSounds {
public:
    void OnMessage(CombatShipController& ship, ObjectController::MessageForView message, const Vector2& place);
    // Plays a line of the crew, for the player's own ships alone.
    void Say(const CombatShipController& ship, std::string_view line, const Vector2& place) const;
    // Call this once a frame. Plays a sound when the ship's phase screen (a second shield) or prime shift is switched
    // on or off.
    void FollowPhase(const CombatShipController& ship, const Vector2& place);
private:
    bool IsTurnAudible(const CombatShipController& ship, const Vector2& place);
    bool mHasMoved = true;
    bool mIsInPhase = false;
    int mTurns = 0;
    Vector2 mTurnedAt{0};
};

}  // namespace qd
