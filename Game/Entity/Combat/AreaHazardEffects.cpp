#include "Game/Entity/Combat/AreaHazardEffects.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

void AreaHazardEffects::Dispose() {
    mCloud.End();
    mMines.End();
    if (const Ref<SoundInitParams> sound = std::exchange(mSound, nullptr)) sound->FadeOut();
    Disposable::Dispose();
}

void AreaHazardEffects::FollowMines(const Vector2& middle) {
    static constexpr struct {
        std::string_view Sound, Effect;
    } STATES[] = {{"", ""}, {"minewarning", "mines/warning"}, {"minedamage", "mines/burst"}};

    const int state = mModule.Node().GetValueOrElse("minestate", 0);
    if (std::exchange(mMineState, state) == state) return;
    if (const Ref<SoundInitParams> sound = std::exchange(mSound, nullptr)) sound->FadeOut();
    mMines.End();
    if (state <= 0 || state >= static_cast<int>(std::size(STATES))) return;
    mMines = FxManager::Inst().CreateFxObject(STATES[state].Effect, middle, FxObject::UseViewport1);
    mSound = AudioEngine::Inst().GetSoundFromBankName(STATES[state].Sound, &mModule);
    mSound->SetPos({middle, 0});
    AudioEngine::Inst().Play(mSound);
}

std::string AreaHazardEffects::OwnEffect(const CombatModuleController& module) {
    const std::string ofKind = module.Node().GetValueOrElse("type.fxvisualdescriptor", "");
    return ofKind.empty() ? module.Field.DynamicFxDescriptor() : ofKind;
}

void AreaHazardEffects::Update(const Vector2& middle, float dt) {
    constexpr float MADE_FOR = 100;
    constexpr std::string_view DEFAULT_EFFECT = "fields/cloud";
    FollowMines(middle);
    const IsoCartXForms* iso = FxManager::Inst().Iso();
    const bool isCloud = mModule.Field.IsDynamicNebula();
    if (!iso) return;
    using enum comms::ModuleState::NebulafieldStatus;
    const auto status = mModule.Field.CloudStatus();
    mShown += std::clamp(dt, 0.f, 1.f) * ((status == NS_DEAD ? 0 : mModule.Field.WarmUp()) - mShown);
    if (!mCloud.IsSet()) {
        const std::string own = OwnEffect(mModule);
        if (own.empty() && !isCloud) return;
        mCloud = FxManager::Inst().CreateFxObject(own.empty() ? DEFAULT_EFFECT : std::string_view(own), middle);
    }
    FxObject* cloud = mCloud.Get();
    if (!cloud || !isCloud) return;
    cloud->SetPosition(middle);
    if (status <= NS_DAMAGE) cloud->PendingTriggerNumber = static_cast<int>(status);
    cloud->Intensity = iso->serverToIsoLength({1, 0}, mModule.Field.DynamicAoeSize()) / MADE_FOR;
    cloud->AlphaMultiplier = mShown;
}

}  // namespace qd
