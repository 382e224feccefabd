#include "Game/Entity/Combat/ShipWeapons.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Fittings.h"
#include "Game/Controllers/Combat/Weapons/CombatBeamWeaponController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Controllers/Combat/Weapons/CombatStrickerController.h"
#include "Game/Entity/ControlledEntity.h"
#include "Game/Utils/ICombatEntity.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

void ShipWeapons::Fire(const ObjectController& weapon) const {
    const auto* component = dynamic_cast<const CombatComponentController*>(&weapon);
    if (!component || component->Beam || component->IsHangar()) return;         // these are seen and heard otherwise
    const Vector3 place = mOwner.GetWeaponSlotPosition(component->SlotName());
    FxManager::Inst().CreateFxObject("weapons/flash", Vector2(place), FxObject::UseViewport1);
    AudioEngine::PlayBank("weaponfire", component, place);
}
void ShipWeapons::WarmUp(const ObjectController& weapon) const {
    const auto* component = dynamic_cast<const CombatComponentController*>(&weapon);
    if (!component || component->IsHangar()) return;
    AudioEngine::PlayBank(component->Beam ? "beamwarmup" : "weaponwarmup", component, mOwner.DrawnPlace());
}

void ShipWeapons::Update(float dt, float depth) {
    const Fittings* fitted = mController.Fitted();
    if (!fitted) return;
    const auto side = mController.IsFriendlySide() ? BeamWeaponVisual::Side::FRIEND : BeamWeaponVisual::Side::ENEMY;
    while (mBeams.size() < fitted->BeamWeapons().size()) {
        CombatBeamWeaponController* beam = fitted->BeamWeapons()[mBeams.size()].Get();
        mBeams.push_back(beam ? New<BeamWeaponVisual>(*beam, mOwner, side) : nullptr);
    }
    for (const Ref<BeamWeaponVisual>& beam : mBeams)
        if (beam) beam->Update(dt);
    const auto& squadrons = fitted->Strikers();
    for (size_t i = 0; i < squadrons.size(); ++i) {
        const CombatStrickerController* craft = squadrons[i].Get();
        const Vector2 place(mOwner.DrawnPlace());
        if (i == mSquadrons.size()) mSquadrons.push_back({craft ? New<Striker>(craft->Node().GetValueOrElse("type.type", ""), place, craft) : nullptr, place});
        if (craft && mSquadrons[i].Shown) UpdateSquadron(*craft, mSquadrons[i], dt, depth);
    }
}

void ShipWeapons::UpdateSquadron(const CombatStrickerController& craft, Squadron& squadron, float dt, float depth) const {
    const IsoCartXForms* iso = FxManager::Inst().Iso();
    const ControllerEntities* entities = ControllerEntities::Current();
    const Ref<CombatController> battle = mController.Controller();
    if (!iso || !entities || !battle) return;
    constexpr float BETWEEN_STATES = 0.2f;              // seconds
    squadron.Place = mix(squadron.Place, iso->serverToIsoCoords(craft.Position()), std::min(dt / BETWEEN_STATES, 1.f));
    StrikerState state{.Status = craft.Status(), .Position = squadron.Place, .Slot = mOwner.GetWeaponSlotPosition(craft.SlotName()),
        .Health = craft.Health(), .Fuel = craft.Fuel(), .IsActive = craft.IsActive(), .IsLanded = craft.IsLanded(),
        .IsConditionalWeapon = craft.IsConditionalWeapon(), .CanDeploy = craft.CanDeploy(),
        .IsCarrierDead = craft.ParentDeath() || mOwner.IsDead(), .HasCarrierEscaped = mOwner.HasEscaped()};
    const CombatObjectController* target = battle->FindByServerIndex(craft.AttackingId());
    const auto* attacked = target ? dynamic_cast<const ICombatEntity*>(entities->GetEntityFromController(*target)) : nullptr;
    if (attacked) state.Attacked = {Vector2(attacked->DrawnPlace()), dynamic_cast<const CombatWorldPositionable*>(target) != nullptr};
    squadron.Shown->Update(state, dt, depth);
    if (craft.IsOnCarrier() || craft.IsLanded() || craft.Health() <= 0) return SafeDispose(squadron.Bars);
    constexpr float ABOVE = 30;
    const CombatEntityType type = mController.IsFriendlySide() ? CombatEntityType::Player : CombatEntityType::Enemy;
    if (!squadron.Bars) squadron.Bars = New<CombatEntityUI>(type, CombatEntityUI::Rows::SHIELD_AND_HULL);
    squadron.Bars->Update(squadron.Place - Vector2(0, ABOVE), craft.Health(), craft.Fuel());
}

void ShipWeapons::End() {
    SafeDispose(mBeams);
    for (Squadron& squadron : mSquadrons) SafeDispose(squadron.Shown), SafeDispose(squadron.Bars);
    mSquadrons.clear();
}

}  // namespace qd
