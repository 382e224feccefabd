/*
 * Keeps effects at a moving fleet and ends them when their time is up. `EffectsStart` makes one
 * for each placement whose state is the modifier; `RenderFX` then moves them, counts down their
 * time and removes those that have run out.
 */
#include "Game/Visual/FleetModifiers.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

void FleetModifiers::Dispose() {
    for (Instance& effect : mEffects) effect.Fx.End();
    mEffects.clear();
    Disposable::Dispose();
}

bool FleetModifiers::IsActive(std::string_view modifier) const {
    return std::ranges::find(mEffects, modifier, &Instance::Modifier) != mEffects.end();
}

void FleetModifiers::EffectsStart(std::string_view modifier, uint32_t seconds, Start start) {
    // Starting a modifier again while it is active doesn't prolong it.
    if (IsActive(modifier)) return;
    for (const FxPlacementParams& placement : mStatusFxPlacements) {
        if (placement.State != modifier) continue;
        const FxHandle fx = FxManager::Inst().CreateFxObject(placement.Fx, placement.Offset);
        if (fx)
            mEffects.push_back({fx, std::string(modifier), placement.Offset, seconds == 0, start == Start::NOW,
                static_cast<float>(seconds)});
    }
}

void FleetModifiers::StartModifiers() {
    for (Instance& effect : mEffects) effect.IsStarted = true;
}

void FleetModifiers::RenderFX(const Vector2& position, float depth, float intensity) {
    std::erase_if(mEffects, [&](Instance& effect) {
        if (FxObject* fx = effect.Fx.Get()) {
            fx->SetPosition(position - effect.Offset * intensity);
            fx->Intensity = intensity;
            if (depth != -1) fx->PosZ = depth;
        }
        // The order of these tests matters: time is only taken from an effect that has started and
        // has a limit. Others are still moved above.
        if (!effect.IsStarted || effect.IsInfinite || (effect.Duration -= TimeManager::GetDtScaled()) >= 0)
            return false;
        effect.Fx.End();
        return true;
    });
}

}  // namespace qd
