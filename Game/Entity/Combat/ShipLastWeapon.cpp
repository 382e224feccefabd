#include "Game/Entity/Combat/ShipLastWeapon.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

static constexpr std::string_view BATTLE = "instances.combat";

void ShipLastWeapon::Begin(std::string_view weapon, float seconds) {
    End();
    const Context* type = weapon.empty() || seconds <= 0 ? nullptr : Context::Root().Exists("objects." + std::string(weapon));
    if (!type) return;
    constexpr float USUAL = 180;
    constexpr std::string_view GROUND = "shipsbot";
    mDuration = mLeft = seconds;
    mRange = type->GetValueOrElse("aoeSize", 0.f);
    if (mRange <= 0) mRange = USUAL;
    mDisc = GameFactory::Inst().CreateShape("shipenemycombatui/circle", GROUND);
    mEdge = GameFactory::Inst().CreateShape("shipenemycombatui/arccap", GROUND);
    mFx = FxManager::Inst().CreateFxObject("ships/warmup", {}, FxObject::UseViewport1 | FxObject::Matters);
    mSound = AudioEngine::Inst().GetSoundFromBankName("weaponwarmuploop", "category", type->GetValueOrElse("soundLookup", ""));
    mSound->CanRepeat = true;
    if (const std::string text = type->GetValueOrElse("firingWarningString", ""); !text.empty()) Warn(text);
}
void ShipLastWeapon::Warn(std::string_view text) {
    Context* battle = Context::Root().Exists(BATTLE);
    if (!battle) return;
    battle->SetItem("weapChargeRem", static_cast<int>(std::ceil(mLeft)));       // the text may name it
    battle->SetItem("warning", text);
    mHasWarned = !text.empty();
}
void ShipLastWeapon::End() {
    mLeft = 0;
    if (mHasWarned) Warn("");
    SafeDispose(mDisc);
    SafeDispose(mEdge);
    mFx.End();
    if (const Ref<SoundInitParams> sound = std::exchange(mSound, nullptr)) sound->FadeOut();
}
void ShipLastWeapon::Dispose() {
    End();
    Disposable::Dispose();
}

float ShipLastWeapon::Update(const Vector2& place, float size, const IsoCartXForms& iso, float dt) {
    if (mLeft <= 0) return 0;
    if (mLeft == mDuration && mSound) mSound->SetPos({place, 0}), AudioEngine::Inst().Play(mSound);
    if ((mLeft -= dt) <= 0) return End(), 0;
    constexpr float EDGE = 5, MADE_FOR = 60;
    const float part = 1 - mLeft / mDuration;
    const Vector2 radius(iso.serverToIsoLength({1, 0}, mRange), iso.serverToIsoLength({0, 1}, mRange)), filled = radius * std::sqrt(part);
    for (GfxShape* shape : {mDisc.Get(), mEdge.Get()})
        if (shape) shape->SetArcPosition(place.x, place.y), shape->SetArcAngles(0, 2 * std::numbers::pi_v<float>);
    if (mDisc) mDisc->SetArcRadiuses(0, 0, filled.x, filled.y);
    if (mEdge) mEdge->SetArcRadiuses(radius.x - EDGE, radius.y - EDGE, radius.x + EDGE, radius.y + EDGE);
    if (FxObject* fx = mFx.Get()) fx->SetPosition(place), fx->Intensity = size / MADE_FOR * std::lerp(0.5f, 1.4f, part);
    if (Context* battle = mHasWarned ? Context::Root().Exists(BATTLE) : nullptr) battle->SetItem("weapChargeRem", static_cast<int>(std::ceil(mLeft)));
    return part;
}

}  // namespace qd
