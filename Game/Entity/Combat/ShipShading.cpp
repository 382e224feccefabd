#include "Game/Entity/Combat/ShipShading.h"
#include "Game/Controllers/Combat/FittedParts.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Data/ShipParams.h"
#include "Game/Entity/Combat/IBattleForEntities.h"
#include "Game/Visual/SceneBackground.h"
#include "Game/Visual/ShipHull.h"

namespace qd {

ShipShading::ShipShading(const ShipParams& look) {
    if (!look.Damage.EnableDamageVolumes) return;
    static constexpr std::pair<std::string_view, Color32> ZONES[] = {
        {"DamageRed", {255, 0, 0}}, {"DamageGreen", {0, 255, 0}}, {"DamageBlue", {0, 0, 255}}};
    std::vector<DamageVolume::Volume> volumes;
    for (const auto& [name, color] : ZONES) {
        const auto dummy = std::ranges::find(look.Dummies, name, &Dummy::Name);
        if (dummy != look.Dummies.end())
            volumes.push_back({.Center = dummy->Position, .Radius = dummy->Radius, .Color = color});
    }
    if (volumes.size() == std::size(ZONES)) mDamage = std::make_unique<DamageVolume>(std::move(volumes));
}

void ShipShading::AddHit(const Vector2& place, const Vector3& onHull) {
    if (mDamage) mDamage->AddHit(place);
    mShieldHit = Vector4(onHull, 1);
}

void ShipShading::Update(ShipHull& hull, CombatShipController& ship, float darkening, float dt) {
    static const Property HEALTH = "_Health", DARKNESS = "_Darkenning", GLOW = "_Glow", HIGHLIGHT = "_HighlightFade";
    // `FADING`: by how much the strength of a flash decreases in a second. `COLORS`: how many of its colours the shield
    // shows in a second.
    constexpr float FADING = 4, COLORS = 0.65f;
    const float health = std::clamp(ship.Vitals.Health(), 0.f, 1.f);
    if (mDamage && hull.Root()) mDamage->Update(*hull.Root(), health);
    hull.SetMaterialValue(
        HEALTH, mDamage ? Vector4(Vector3(mDamage->GetHealth4()), health) : Vector4(health, 1, 1, health));
    hull.SetMaterialValue(DARKNESS, darkening);
    hull.SetMaterialValue(GLOW, mFlash);
    mHighlight = std::clamp(mHighlight + (mIsHighlighted ? FADING : -FADING) * dt, 0.f, 1.f);
    hull.SetMaterialValue(HIGHLIGHT, mHighlight * 0.35f);
    mFlash = std::max(mFlash - FADING * dt, 0.f);
    TakeColors(*ship.Fitted());
    mColorIndex += COLORS * dt;
    ShowShield(hull, ship, dt);
    ShowPhase(hull, ship, dt);
    TakeLight(hull);
}

// The background around the ship lights the hull and is reflected by it. A phase screen or prime shift gives the hull a
// light of its own instead.
void ShipShading::TakeLight(ShipHull& hull) const {
    static const Property TINT = "_MainTint";
    const IBattleForEntities* view = IBattleForEntities::Current();
    const BackgroundParams* space = view ? view->Space().Look() : nullptr;
    if (space) hull.SetMaterialValue(TINT, Vector4(space->TintOfShips()));
    if (mPhase.empty())
        hull.ReceiveLight(space ? space->LightAround() : nullptr, view ? view->Space().Mirrored() : nullptr);
}

void ShipShading::TakeColors(const FittedParts& fitted) {
    if (!mGlobal.Data()) return;
    for (; mNumFitted < fitted.Components().size(); ++mNumFitted) {
        const CombatComponentController& part = *fitted.Components()[mNumFitted];
        const std::string name = part.IsShield() ? part.Node().GetValueOrElse("type.visual", "") : std::string();
        if (const ShieldTypeParams* type = mGlobal.Data()->Shields.FindType(name))
            for (const ShieldDisplayParams& shown : type->display) mShieldColors.push_back(shown.Color);
        if (const PhaseScreenTypeParams* type = mGlobal.Data()->PhaseScreens.FindType(name))
            mPhaseColors.insert(mPhaseColors.end(), type->Colors.begin(), type->Colors.end());
    }
}

Color ShipShading::ColorOf(const std::vector<Color>& colors, const Color& usual) const {
    if (colors.empty()) return usual;
    const auto now = static_cast<size_t>(mColorIndex);
    return Mix(colors[now % colors.size()], colors[(now + 1) % colors.size()],
        glm::smoothstep(0.f, 1.f, glm::fract(mColorIndex)));
}

void ShipShading::ShowShield(ShipHull& hull, const CombatShipController& ship, float dt) {
    static const Property TINT = "_ShieldTint", PATTERN = "_ShieldParam", HIT = "_ShieldHit";
    static constexpr Color DEFAULT_COLOR{0.35f, 0.77f, 1}, STRENGTH{0.35f, 0.35f, 0.35f};
    constexpr float SPEED = 3, SCROLL = 0.1f, HITS_FADE = 2.5f;
    const float left = ship.Vitals.IsDead() || ship.Vitals.ShieldsOverloaded()
        ? 0
        : std::clamp(ship.Vitals.ShieldHealth(), 0.f, 1.f);
    mShield += ((left > 0 ? 0.3f + 0.7f * left : 0) - mShield) * std::min(SPEED * dt, 1.f);
    mShieldTime = std::fmod(mShieldTime + SCROLL * dt, 1.f);
    hull.SetMaterialValue(TINT, Vector4(ColorOf(mShieldColors, DEFAULT_COLOR) * STRENGTH * mShield));
    if (mShield > 0.01f) hull.SetMaterialValue(PATTERN, Vector4(mShieldTime, 1, 0, 0));
    if (mShieldHit.w <= 0) return;
    mShieldHit.w = std::max(mShieldHit.w - HITS_FADE * dt, 0.f);
    hull.SetMaterialValue(HIT, mShieldHit);
}

// A phase screen hides the ship behind a glassy light. During a prime shift, bands of light run over the ship.
void ShipShading::ShowPhase(ShipHull& hull, const CombatShipController& ship, float dt) {
    static const Property RIM = "_RimColor", ALPHA = "_Alpha", SHIFT = "_PrimeShiftParam";
    static constexpr Color DEFAULT_COLOR{0.42f, 0.55f, 1};
    static const PhaseScreenParams PLAIN;
    constexpr float SCROLL = 0.4f;
    std::string_view wanted;
    if (ship.Vitals.IsDead()) wanted = "";
    else if (ship.PhaseScreen.IsPhaseScreenEnabled()) wanted = "phase_player";
    else if (ship.PrimeShift.IsPrimeShiftEnable()) wanted = "primeshift_player";
    if (!wanted.empty() && wanted != mPhase) {
        mPhase = wanted;
        hull.SetPhase(mPhase);
    }
    if (mPhase.empty()) return;
    const PhaseScreenParams& params = mGlobal.Data() ? mGlobal.Data()->PhaseScreens : PLAIN;
    mPhaseTime = std::fmod(mPhaseTime + SCROLL * dt, 1.f);
    mPhasePart = std::clamp(mPhasePart + (wanted.empty() ? -dt : dt) / params.TransitionTime, 0.f, 1.f);
    hull.SetMaterialValue(RIM, Vector4(ColorOf(mPhaseColors, DEFAULT_COLOR).WithAlpha(mPhasePart)));
    hull.SetMaterialValue(ALPHA, std::lerp(1.f, params.PlayerBaseAlpha, mPhasePart));
    hull.SetMaterialValue(SHIFT, Vector4(mPhaseTime, 1, 0, mPhase.starts_with("prime") ? mPhasePart : 0));
    if (mPhasePart > 0) return;
    mPhase = {};
    hull.SetPhase(mPhase);
}

}  // namespace qd
