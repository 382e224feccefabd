#include "Game/Controllers/Combat/Weapons/CombatStrickerController.h"
#include "Game/Controllers/Combat/CombatWorldPositionable.h"
#include "Game/Controllers/Combat/FittedParts.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Lib/Core/Logger.h"

namespace qd {

void CombatStrickerController::InitStriker(const comms::StrikersState& first, CombatObjectController* owner) {
    static constexpr Logger log = Log::GetLoggerForClass<CombatStrickerController>();
    constexpr float LEAST_RADIUS = 10, USUAL_RADIUS = 50;
    mOwner = owner;
    mRadius = std::max(Node().GetValueOrElse("type.aoeSize", USUAL_RADIUS), LEAST_RADIUS);
    mSlotName = first.slotName;
    FittedParts* fitted = owner ? owner->Fitted() : nullptr;
    CombatComponentController* hangar = fitted ? fitted->Find(first.slotInd) : nullptr;
    if (!first.slotName.Specified()) mComponent = hangar;
    if (mSlotName.empty() && hangar) mSlotName = hangar->SlotName();
    if (mSlotName.empty()) {
        log.Remote("Error. Cannot find slot name for striker", " Striker ", *first.strikerstype, " ownerId ",
            *first.ownerInd, " slot ind ", *first.slotInd);
        mSlotName = "unknown";
    }
    if (fitted) fitted->AddStricker(*this);
}

static Vector2 PlaceOf(const CombatObjectController& carrier) {
    constexpr float CELL = 100;
    if (const auto* ship = dynamic_cast<const CombatWorldPositionable*>(&carrier)) return ship->Position();
    const auto* building = dynamic_cast<const CombatGridPositionalController*>(&carrier);
    return building ? (building->GridPos() + building->GridSize() / 2.f) * CELL : Vector2(0);
}

void CombatStrickerController::ProcessState(const comms::StrikersState& state, uint32_t due) {
    constexpr auto DEAD = comms::StrikersState::StrikersHitState::HIT_DEAD;
    if (state.status.Specified()) mStatus = state.status;
    else if (const CombatComponentController* hangar = mComponent.Get()) mStatus = hangar->GetFireState();
    state.isActive.CopyTo(mIsActive);
    state.isLanded.CopyTo(mIsLanded);
    state.isConditionalWeapon.CopyTo(mIsConditionalWeapon);
    state.canDeploy.CopyTo(mCanDeploy);
    state.targetId.CopyTo(mAttackingId);
    state.health.CopyTo(mHealth);
    state.fuel.CopyTo(mFuel);
    mParentDeath |= state.hit == DEAD;
    if (!state.x.Specified() || !state.y.Specified()) return;
    const CombatObjectController* carrier = IsOnCarrier() ? Owner() : nullptr;
    mPosition = carrier ? PlaceOf(*carrier) : Vector2(float{state.x}, float{state.y});
    mEndStateTime = due;
}

bool CombatStrickerController::HasAudioProperty(Text key, Text value) const {
    if (value == "carrier" || key == "default") return true;
    if (key == "category") return HasSoundCategory(value);
    return CombatObjectController::HasAudioProperty(key, value);
}

}  // namespace qd
