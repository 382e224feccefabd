#include "Game/Entity/Combat/ShipWeapons.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/FittedParts.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatBeamWeaponController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Controllers/Combat/Weapons/CombatStrickerController.h"
#include "Game/Entity/ControlledEntity.h"
#include "Game/Utils/ICombatEntity.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/Fx/FxGang.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

// Weapons of the same kind share a sound, so those that fire together are heard as one shot.
Ref<SoundInitParams>& ShipWeapons::SoundOf(std::string_view bank, const CombatComponentController& weapon) {
    const std::string key = std::string(bank) + weapon.Node().GetValueOrElse("type.soundLookup", "");
    Ref<SoundInitParams>& sound = mSounds[key];
    if (!sound) sound = AudioEngine::Inst().GetSoundFromBankName(bank, &weapon);
    sound->SetPos(mOwner.DrawnPlace());
    return sound;
}

// The server only names a weapon's beam once the first shot has begun, so the weapon's type is also checked.
static bool IsBeam(const CombatComponentController& weapon) {
    return weapon.Beam || weapon.Node().GetValueOrElse("type.weaponType", "") == "beam";
}

void ShipWeapons::Fire(const ObjectController& weapon) {
    const auto* component = dynamic_cast<const CombatComponentController*>(&weapon);
    // beams and hangars have effects of their own
    if (!component || IsBeam(*component) || component->IsHangar()) return;
    const Vector3 place = mOwner.GetWeaponSlotPosition(component->SlotName());
    FxManager::Inst().CreateFxObject("weapons/flash", Vector2(place), FxObject::UseViewport1);
    if (const Ref<SoundInitParams> warmup = std::exchange(mWarmup, nullptr)) warmup->FadeOut();
    if (const auto& sound = SoundOf("weaponfire", *component); !sound->IsPending()) AudioEngine::Inst().Play(sound);
}

static ShooterSide SideOf(CombatObjectController& controller) {
    if (!controller.IsFriendlySide()) return ShooterSide::ENEMY;
    const auto* ship = dynamic_cast<const CombatShipController*>(&controller);
    const Ref<CombatController> battle = controller.Controller();
    const bool isOwn = ship ? ship->Owner.IsPlayerOwnShip
                            : battle && battle->Facts().BaseOwner == Config::Inst().USER_ID_INT;
    return isOwn ? ShooterSide::OWN : ShooterSide::ALLY;
}

// Makes the light that shows that a weapon charges. A beam weapon may have an effect of its own, which stays until the
// beam fires.
ShipWeapons::Charge ShipWeapons::MakeCharge(const CombatComponentController& weapon) const {
    std::string effect = "weapons/charge";
    float seconds = 0;
    const Context& node = weapon.Beam ? weapon.Beam->Node() : weapon.Node();
    if (const auto look = IsBeam(weapon) ? BeamWeaponVisual::LookOf(node, SideOf(mController)) : nullptr) {
        const std::string own = node.GetNonEmptyStringOrElse("type.charging", look->ChargeFx);
        if (!own.empty()) {
            effect = own;
            seconds = node.GetValueOrElse("type.delayBeforeFire", look->ChargeUpDuration);
        }
    }
    const Vector2 place(mOwner.GetWeaponSlotPosition(weapon.SlotName()));
    const FxHandle made = FxManager::Inst().CreateFxObject(effect, place, FxObject::UseViewport1);
    if (FxObject* light = seconds > 0 ? made.Get() : nullptr) light->SetLiveTime(seconds);
    return {made, weapon.SlotName(), seconds};
}

void ShipWeapons::WarmUp(const ObjectController& weapon) {
    const auto* component = dynamic_cast<const CombatComponentController*>(&weapon);
    if (!component || component->IsHangar()) return;
    mCharges.push_back(MakeCharge(*component));
    mWarmup = SoundOf(IsBeam(*component) ? "beamwarmup" : "weaponwarmup", *component);
    if (!mWarmup->IsPending()) AudioEngine::Inst().Play(mWarmup);
}

void ShipWeapons::FollowCharges() {
    std::erase_if(mCharges, [](const Charge& charge) { return !charge.Light; });
    for (const Charge& charge : mCharges) {
        FxObject& light = *charge.Light.Get();
        light.SetPosition(Vector2(mOwner.GetWeaponSlotPosition(charge.Slot)));
        if (charge.Seconds > 0)  // the animation of the light takes one second
            for (FxSprite& sprite : light.Sprites) sprite.LifeTimeMultiplier = 1 / charge.Seconds;
    }
}

// An effect ends by itself, and is started again while the ability is still active.
void ShipWeapons::ShowAbilities(const FittedParts& fitted) {
    mAbilities.resize(std::max(mAbilities.size(), fitted.Components().size()));
    for (size_t i = 0; i < fitted.Components().size(); ++i) {
        const CombatComponentController& part = *fitted.Components()[i];
        const std::string effect = mAbilities[i] ? "" : part.AbilityTriggerEffect();
        if (!mAbilities[i] && effect.empty()) continue;
        const Vector2 place(mOwner.GetWeaponSlotPosition(part.SlotName()));
        if (FxObject* fx = mAbilities[i].Get()) fx->SetPosition(place);
        else mAbilities[i] = FxManager::Inst().CreateFxObject(effect, place, FxObject::UseViewport1);
    }
}

void ShipWeapons::Update(float dt, float depth) {
    const FittedParts* fitted = mController.Fitted();
    if (!fitted) return;
    while (mBeams.size() < fitted->BeamWeapons().size()) {
        CombatBeamWeaponController* beam = fitted->BeamWeapons()[mBeams.size()].Get();
        mBeams.push_back(beam ? New<BeamWeaponVisual>(*beam, mOwner, SideOf(mController)) : nullptr);
    }
    for (const Ref<BeamWeaponVisual>& beam : mBeams)
        if (beam) beam->Update(dt);
    FollowCharges();
    ShowAbilities(*fitted);
    const auto& squadrons = fitted->Strikers();
    for (size_t i = 0; i < squadrons.size(); ++i) {
        const CombatStrickerController* craft = squadrons[i].Get();
        const Vector2 place(mOwner.DrawnPlace());
        if (i == mSquadrons.size())
            mSquadrons.push_back(
                {craft ? New<Striker>(craft->Node().GetValueOrElse("type.type", ""), SideOf(mController), place, craft)
                       : nullptr,
                    place});
        if (craft && mSquadrons[i].Shown) UpdateSquadron(*craft, mSquadrons[i], dt, depth);
    }
}

void ShipWeapons::UpdateSquadron(
    const CombatStrickerController& craft, Squadron& squadron, float dt, float depth) const {
    const IsoCartXForms* iso = FxManager::Inst().Iso();
    const ControllerEntities* entities = ControllerEntities::Current();
    const Ref<CombatController> battle = mController.Controller();
    if (!iso || !entities || !battle) return;
    constexpr float BETWEEN_STATES = 0.2f;  // seconds between two messages from the server
    squadron.Place = mix(squadron.Place, iso->serverToIsoCoords(craft.Position()), std::min(dt / BETWEEN_STATES, 1.f));
    StrikerState state{.Status = craft.Status(),
        .Position = squadron.Place,
        .Slot = mOwner.GetWeaponSlotPosition(craft.SlotName()),
        .Health = craft.Health(),
        .Fuel = craft.Fuel(),
        .IsActive = craft.IsActive(),
        .IsLanded = craft.IsLanded(),
        .IsConditionalWeapon = craft.IsConditionalWeapon(),
        .CanDeploy = craft.CanDeploy(),
        .IsCarrierDead = craft.ParentDeath() || mOwner.IsDead(),
        .HasCarrierEscaped = mOwner.HasEscaped()};
    const CombatObjectController* target = battle->FindByServerIndex(craft.AttackingId());
    const auto* attacked = target ? dynamic_cast<const ICombatEntity*>(entities->GetEntityFromController(*target))
                                  : nullptr;
    if (attacked)
        state.Attacked = {
            Vector2(attacked->DrawnPlace()), dynamic_cast<const CombatWorldPositionable*>(target) != nullptr};
    squadron.Shown->Update(state, dt, depth);
    if (craft.IsOnCarrier() || craft.IsLanding() || craft.Health() <= 0) return EndMarks(squadron);
    constexpr float BARS_ABOVE_SHIP = 30;
    const ShooterSide side = SideOf(mController);
    const CombatEntityType own = side == ShooterSide::ALLY ? CombatEntityType::Friend : CombatEntityType::Player,
                           type = side == ShooterSide::ENEMY ? CombatEntityType::Enemy : own;
    ShowDarts(squadron, type);
    if (!squadron.Bars) squadron.Bars = New<CombatEntityUI>(type, CombatEntityUI::Rows::SHIELD_AND_HULL);
    squadron.Bars->Update(squadron.Shown->SeenAt() - Vector2(0, BARS_ABOVE_SHIP), craft.Health(), craft.Fuel());
}

std::optional<Vector3> ShipWeapons::BurnSquadron(const CombatStrickerController& craft) const {
    const FittedParts* fitted = mController.Fitted();
    for (size_t i = 0; fitted && i < mSquadrons.size(); ++i)
        if (fitted->Strikers()[i].Get() == &craft && mSquadrons[i].Shown)
            return mSquadrons[i].Shown->ExplodeLostMembers(craft.Health());
    return {};
}

void ShipWeapons::LoseSquadrons() {
    const FittedParts* fitted = mController.Fitted();
    for (size_t i = 0; fitted && i < mSquadrons.size(); ++i) {
        const CombatStrickerController* craft = fitted->Strikers()[i].Get();
        if (craft && !craft->IsOnCarrier() && mSquadrons[i].Shown)
            mSquadrons[i].Shown->SetGangMemberIntensityFromIndex(0, 0, Striker::Dying::EXPLODING);
    }
}

void ShipWeapons::EndMarks(Squadron& squadron) {
    SafeDispose(squadron.Bars);
    for (auto& dart : std::exchange(squadron.Darts, {})) SafeDispose(dart);
}

// When the camera is far away, each craft is shown as a dart in the colour of its side.
void ShipWeapons::ShowDarts(Squadron& squadron, CombatEntityType side) {
    // The sizes are in pixels. `COLOURED_PART` is the part of a dart that is coloured. Darts are shown if the camera's
    // zoom is above `DART_ZOOM`.
    constexpr float DART_ZOOM = 0.4f, HALF_LENGTH = 9, WIDTH = 13, COLOURED_PART = 0.6f;
    const ScrollCamera* camera = ISceneView::Current() ? ISceneView::Current()->GetScrollCamera() : nullptr;
    const FxGang* gang = squadron.Shown->GetGang();
    const float pixel = camera && gang && camera->GetZoom() > DART_ZOOM ? camera->CurrentZoomSizeMultiplier() : 0;
    size_t count = 0;
    for (size_t i = 0; pixel > 0 && i < gang->Members().size(); ++i) {
        const FxGang::Member& craft = gang->Members()[i];
        if (!craft.IsAlive()) continue;
        if (count == squadron.Darts.size())
            squadron.Darts.push_back({GameFactory::Inst().CreateShape("striker/dart", "ui"),
                GameFactory::Inst().CreateShape("striker/dart", "ui")});
        const Vector2 place(craft.Position), ahead = Normalized(Vector2(craft.Velocity)) * (HALF_LENGTH * pixel);
        float size = 1;
        for (const Ref<GfxShape>& shape : squadron.Darts[count]) {
            if (!shape) continue;
            shape->SetLine(place - ahead * size, place + ahead * size);
            shape->SetWidth(WIDTH * size * pixel);
            if (size < 1) shape->SetColor(ColorOf(side));
            size = COLOURED_PART;
        }
        ++count;
    }
    while (squadron.Darts.size() > count) {
        SafeDispose(squadron.Darts.back());
        squadron.Darts.pop_back();
    }
}

void ShipWeapons::End() {
    for (Charge& charge : mCharges) charge.Light.End();
    mCharges.clear();
    for (FxHandle& ability : mAbilities) ability.End();
    mAbilities.clear();
    if (const Ref<SoundInitParams> warmup = std::exchange(mWarmup, nullptr)) warmup->FadeOut();
    SafeDispose(mBeams);
    for (Squadron& squadron : mSquadrons) {
        SafeDispose(squadron.Shown);
        EndMarks(squadron);
    }
    mSquadrons.clear();
}

}  // namespace qd
