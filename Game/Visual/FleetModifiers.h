#pragma once
#include "Game/Data/MapObjectParams.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"

namespace qd {

// Visual effects that move with a fleet. Each lasts for some seconds, or until this object is disposed. Main thread.
class FleetModifiers : public Disposable {
public:
    explicit FleetModifiers(std::vector<FxPlacementParams> placements) : mStatusFxPlacements(std::move(placements)) {}
    void Dispose() override;
    enum class Start { NOW, LATER };  // whether the effect's time runs from now on or from `StartModifiers`
    // `seconds` is 0 for an effect without a time limit.
    void EffectsStart(std::string_view modifier, uint32_t seconds, Start start);
    void StartModifiers();
    bool IsActive(std::string_view modifier) const;
    // Once a frame. With a `depth` of -1, the effects keep their own depths.
    void RenderFX(const Vector2& position, float depth, float intensity = 1);
private:
    struct Instance {
        FxHandle Fx;
        std::string Modifier;
        Vector2 Offset;
        bool IsInfinite, IsStarted;
        float Duration;  // seconds left
    };
    std::vector<FxPlacementParams> mStatusFxPlacements;
    std::vector<Instance> mEffects;
};

}  // namespace qd
