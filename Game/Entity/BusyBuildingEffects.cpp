#include "Game/Entity/BusyBuildingEffects.h"
#include "Game/Data/StatusFxParams.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

void BusyBuildingEffects::Change(Effect& effect, std::string_view name, int flags, const Vector2& place) {
    if (name != effect.Name) {
        effect.Fx.End();
        effect.Name = name;
        effect.Fx = name.empty() ? FxHandle() : FxManager::Inst().CreateFxObject(name, place, flags);
    }
    if (FxObject* fx = effect.Fx.Get()) fx->SetPosition(place);
}

void BusyBuildingEffects::Show(
    const ModuleStatusFxParams& params, const Context& building, float progress, const Vector2& place) {
    const auto& all = params.ProgressFxConditions();
    const auto next = std::ranges::find_if(all, [&](const auto& fx) { return fx.Condition.Holds(building); });
    if (next != all.end()) mSeconds = next->AnimationTime;  // if none fits, the last effect's time is kept
    Change(mProgress, next != all.end() ? std::string_view(next->FxName) : mProgress.Name,
        FxObject::SpriteUseObjectTime | FxObject::UserSequencerTime, place);
    if (FxObject* fx = mProgress.Fx.Get()) fx->SequencerTime = progress * mSeconds;
    Change(mBeside, params.GetAdditionalProgressFx(building), FxObject::None, place);
}

void BusyBuildingEffects::End() {
    for (Effect* effect : {&mProgress, &mBeside}) Change(*effect, "", FxObject::None, {});
}

}  // namespace qd
