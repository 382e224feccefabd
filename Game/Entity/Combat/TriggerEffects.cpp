#include "Game/Entity/Combat/TriggerEffects.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

static constexpr std::string_view WEAPON = "weapon", SHIFTS = "shifts", SHIFTED = "shifted", RETURNS = "returns";

TriggerEffects::TriggerEffects(CombatShipController& ship) : mShip(ship) {
    ship.Triggers.OnConditionalTriggerEffectUpdated.Add<&TriggerEffects::OnTrigger>(this);
    ship.Fitted()->OnEquip.Add<&TriggerEffects::OnEquip>(this);
    for (const Ref<CombatComponentController>& component : ship.Fitted()->Components()) OnEquip(*component);
}

void TriggerEffects::Dispose() {
    for (auto& [key, effect] : mEffects) effect.End();
    mEffects.clear();
    Disposable::Dispose();
}

void TriggerEffects::OnEquip(CombatComponentController& component) {
    component.OnConditionalWeaponFiringStateChanged.Add<&TriggerEffects::OnConditionalWeapon>(this);
}

void TriggerEffects::Begin(std::string_view key, std::string_view effect) {
    constexpr std::string_view SOUND = "cometdespawn";
    if (mEffects.contains(key)) return;
    mEffects.emplace(key, FxManager::Inst().CreateFxObject(effect, {}, FxObject::UseViewport1));
    AudioEngine::PlayBank(SOUND);
}

void TriggerEffects::End(std::string_view key) {
    const auto found = mEffects.find(key);
    if (found == mEffects.end()) return;
    found->second.End();
    mEffects.erase(found);
}

// The definition of the ship's part may name a visible effect that replaces the usual one, or "none".
void TriggerEffects::OnTrigger(const ShipTriggeredEffects::ConditionalTriggerEffect& effect) {
    constexpr std::string_view DEFAULT_EFFECT = "shipfx/ship_con_trigger_01", NO_EFFECT = "none";
    if (effect.IsBuildingUp() || effect.Progress() <= 0) return End(effect.ComponentID);
    if (mEffects.contains(effect.ComponentID)) return;
    std::string look = Context::Root().GetValueOrElse(
        "objects." + effect.ComponentID + ".conditionalTriggerRedirect.conditionalTriggerActiveEffect", "");
    if (look.empty()) look = DEFAULT_EFFECT;
    if (look != NO_EFFECT) Begin(effect.ComponentID, look);
}

void TriggerEffects::OnConditionalWeapon(std::string_view effect, float seconds) {
    if (effect.empty()) return;
    mWeaponEnds = TimeManager::GetGameTimeSeconds() + seconds;
    Begin(WEAPON, effect);
}

void TriggerEffects::ShowPrimeShift(bool isOn) {
    if (std::exchange(mIsShifted, isOn) == isOn) return;
    End(isOn ? RETURNS : SHIFTED);
    if (!isOn) return End(SHIFTS), Begin(RETURNS, "shipfx/primeshift_deactivate_01");
    Begin(SHIFTS, "shipfx/primeshift_activate_01");
    Begin(SHIFTED, "shipfx/primeshift_active_01");
}

void TriggerEffects::Update(const Vector2& place, float scale) {
    ShowPrimeShift(mShip.PrimeShift.IsPrimeShiftEnable());
    if (TimeManager::GetGameTimeSeconds() >= mWeaponEnds) End(WEAPON);
    for (const auto& [key, effect] : mEffects)
        if (FxObject* fx = effect.Get()) {
            fx->SetPosition(place);
            fx->Intensity = scale;
        }
}

}  // namespace qd
