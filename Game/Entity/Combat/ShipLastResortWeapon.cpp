#include "Game/Entity/Combat/ShipLastResortWeapon.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

// The server may report the same shot several times in a row; only the first report counts.
void ShipLastResortWeapon::Begin(std::string_view weapon, float seconds) {
    if (mLeft > 0 && weapon == mWeapon) return;
    End();
    const Context* type = weapon.empty() || seconds <= 0 ? nullptr
                                                         : Context::Root().Exists("objects." + std::string(weapon));
    if (!type) return;
    constexpr float DEFAULT_RANGE = 180;
    constexpr std::string_view GROUND = "shipsbot";
    mWeapon = weapon;
    mDuration = mLeft = seconds;
    mRange = type->GetValueOrElse("aoeSize", 0.f);
    if (mRange <= 0) mRange = DEFAULT_RANGE;
    mDisc = GameFactory::Inst().CreateShape("shipenemycombatui/circle", GROUND);
    mEdge = GameFactory::Inst().CreateShape("shipenemycombatui/arccap", GROUND);
    mFx = FxManager::Inst().CreateFxObject("ships/warmup", {}, FxObject::UseViewport1 | FxObject::Matters);
    mSound = AudioEngine::Inst().GetSoundFromBankName(
        "weaponwarmuploop", "category", type->GetValueOrElse("soundLookup", ""));
    if (!mSound->IsValid) mSound = AudioEngine::Inst().GetSoundFromBankName("weaponwarmuploop");
    mSound->CanRepeat = true;
    mWarning = type->GetValueOrElse("firingWarningString", "");
    if (!mWarning.empty()) {
        sWarning.push_back(this);
        ShowWarnings();
    }
}

void ShipLastResortWeapon::ShowWarnings() {
    Context* battle = Context::Root().Exists("instances.combat");
    if (!battle) return;
    std::ranges::sort(sWarning, std::greater(), &ShipLastResortWeapon::mLeft);
    std::string lines;
    for (const ShipLastResortWeapon* weapon : sWarning) {
        battle->SetItem("weapChargeRem", static_cast<int>(std::ceil(weapon->mLeft)));
        lines = battle->Process(weapon->mWarning) + (lines.empty() ? "" : "\n") + lines;
    }
    battle->SetPlainText("warning", lines);
}

void ShipLastResortWeapon::End() {
    mLeft = 0;
    if (std::erase(sWarning, this)) ShowWarnings();
    SafeDispose(mDisc);
    SafeDispose(mEdge);
    mFx.End();
    if (const Ref<SoundInitParams> sound = std::exchange(mSound, nullptr)) sound->FadeOut();
}

void ShipLastResortWeapon::Dispose() {
    End();
    Disposable::Dispose();
}

float ShipLastResortWeapon::Update(const Vector2& place, float size, const IsoCartXForms& iso, float dt) {
    if (mLeft <= 0) return 0;
    if (mLeft == mDuration && mSound) {
        mSound->SetPos({place, 0});
        AudioEngine::Inst().Play(mSound);
    }
    const float before = std::exchange(mLeft, mLeft - dt);
    if (mLeft <= 0) return End(), 0;
    if (!mWarning.empty() && std::ceil(mLeft) != std::ceil(before)) ShowWarnings();
    constexpr float EDGE = 5, MADE_FOR = 60;
    const float part = 1 - mLeft / mDuration;
    const Vector2 radius(iso.serverToIsoLength({1, 0}, mRange), iso.serverToIsoLength({0, 1}, mRange)),
        filled = radius * std::sqrt(part);
    for (GfxShape* shape : {mDisc.Get(), mEdge.Get()})
        if (shape) {
            shape->SetArcPosition(place.x, place.y);
            shape->SetArcAngles(0, 2 * std::numbers::pi_v<float>);
        }
    if (mDisc) mDisc->SetArcRadiuses(0, 0, filled.x, filled.y);
    if (mEdge) mEdge->SetArcRadiuses(radius.x - EDGE, radius.y - EDGE, radius.x + EDGE, radius.y + EDGE);
    if (FxObject* fx = mFx.Get()) {
        fx->SetPosition(place);
        fx->Intensity = size / MADE_FOR * std::lerp(0.5f, 1.4f, part);
    }
    return part;
}

}  // namespace qd
