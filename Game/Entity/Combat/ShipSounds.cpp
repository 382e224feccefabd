#include "Game/Entity/Combat/ShipSounds.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/VoiceActor.h"

namespace qd {

void ShipSounds::Say(const CombatShipController& ship, std::string_view line, const Vector2& place) const {
    if (ship.Owner.IsPlayerOwnShip && !ship.IsPlayerSpawnShip.Get())
        VoiceActor::Inst().Play(ship.Owner.VoiceActor, line, &ship, {place, 0});
}

// The server reports each small turn, but only a few of them shall have a sound.
bool ShipSounds::IsTurnAudible(const CombatShipController& ship, const Vector2& place) {
    constexpr int MANY_TURNS = 10;
    constexpr float FAR_FROM_LAST_TURN = 400;
    const bool isOften = ++mTurns > MANY_TURNS;
    if (isOften) mTurns = 0;
    if (!mHasMoved && !(isOften && (!ship.Owner.IsPlayerOwnShip || distance(place, mTurnedAt) > FAR_FROM_LAST_TURN)))
        return false;
    mTurnedAt = place;
    mTurns = 0;
    mHasMoved = false;
    return true;
}

void ShipSounds::FollowPhase(const CombatShipController& ship, const Vector2& place) {
    const bool isInPhase = ship.PhaseScreen.IsPhaseScreenEnabled() || ship.PrimeShift.IsPrimeShiftEnable();
    if (std::exchange(mIsInPhase, isInPhase) != isInPhase)
        AudioEngine::PlayBank(isInPhase ? "phasemodestart" : "phasemodeend", &ship, {place, 0});
}

void ShipSounds::OnMessage(CombatShipController& ship, ObjectController::MessageForView message, const Vector2& place) {
    using enum ObjectController::MessageForView;
    static constexpr std::pair<ObjectController::MessageForView, std::string_view> SOUNDS[] = {
        {MoveStart, "shipmovestart"}, {MoveTurn, "shipmoveturn"}, {MoveStop, "shipmovestop"},
        {ShieldDestroyed, "shielddestroyed"}, {ShieldRecharged, "shieldonline"}, {StasisDebuff, "stasis"}};
    if (message == MoveTurn && !IsTurnAudible(ship, place)) return;
    if (message == MoveStart || message == MoveStop) {
        mHasMoved = true;
        mTurns = 0;
    }
    // `None` means that the server hasn't sent the shield's type yet
    const ShieldState shield = ship.Vitals.CurrentShieldType();
    if (message == ShieldDestroyed && shield != ShieldState::Shield && shield != ShieldState::None) return;
    for (const auto& [what, bank] : SOUNDS)
        if (message == what) AudioEngine::PlayBank(bank, &ship, {place, 0});
    if (message == ShieldDestroyed) Say(ship, "voshielddestroyed", place);
}

}  // namespace qd
